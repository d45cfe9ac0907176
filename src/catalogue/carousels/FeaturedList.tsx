import {StyleSheet, View} from 'react-native'
import {useIsPainted} from '#/core/hooks/useIsPainted'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {FeaturedContentCard} from '../featured/FeaturedContentCard'
import type {FeaturedRowProps} from './FeaturedCarousel'
import {PlaceholderContentCard} from './PlaceholderContentCard'

type FeaturedListProps = Omit<FeaturedRowProps, 'items'> & {
  /** Null while loading. */
  items: FeaturedRowProps['items'] | null
}

/** More than fit on a screen. */
const INITIAL_ITEMS = 10

/** A vertical list of featured cards. Renders only the first items before the first paint. */
export function FeaturedList({heading = '', items, rowIndex = 0, hasNumbers = false, containerStyle, ...origin}: FeaturedListProps) {
  const isPainted = useIsPainted()
  const lines = isPainted ? items : items?.slice(0, INITIAL_ITEMS)
  return (
    <View style={containerStyle}>
      <Text textStyle="heading20" style={styles.inset} accessibilityRole={AccessibilityRole.HEADER} testID="collection-carousel-title">
        {heading}
      </Text>
      <View style={styles.inset}>
        {lines?.map((item, index) => (
          <View key={item.id ?? index}>
            <View style={styles.line}>
              {hasNumbers && (
                <Text textStyle="heading24White" style={styles.rank} testID="collection-carousel-item-ranking">
                  {String(index + 1)}
                </Text>
              )}
              <View style={styles.card}>
                <FeaturedContentCard forList item={item} rowIndex={rowIndex} columnIndex={index} shelfName={heading} {...origin} />
              </View>
            </View>
            <View style={styles.divider} />
          </View>
        )) ?? <PlaceholderContentCard />}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  inset: {marginLeft: 20},
  line: {flexDirection: 'row', alignItems: 'center'},
  rank: {minWidth: 30},
  card: {flex: 1},
  divider: {width: '95%', height: 1, marginTop: 10, backgroundColor: colors.White15},
})
