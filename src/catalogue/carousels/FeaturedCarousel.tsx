import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {RANK_MARGIN} from '../cardSize'
import {FeaturedContentCard} from '../featured/FeaturedContentCard'
import type {FeaturedItem} from '../featured/selection'
import {Carousel} from './Carousel'

export type FeaturedRowProps = {
  heading?: string
  items: readonly FeaturedItem[]
  rowIndex?: number
  /** Source of the cards, for analytics. */
  shelfSource: string
  /** Only set on the screen of a discovery collection. */
  collectionScreenTitle?: string
  /** Numbers the cards. */
  hasNumbers?: boolean
  containerStyle?: StyleProp<ViewStyle>
}

/** A horizontal list of featured cards. */
export const FeaturedCarousel = ({shelfSource, collectionScreenTitle, hasNumbers = false, ...row}: FeaturedRowProps) => (
  <Carousel
    {...row}
    renderItem={({item, index, shelfName, itemRowIndex}) => (
      <View style={hasNumbers && styles.ranked}>
        <FeaturedContentCard
          item={item}
          rowIndex={itemRowIndex}
          columnIndex={index}
          shelfName={shelfName}
          shelfSource={shelfSource}
          collectionScreenTitle={collectionScreenTitle}
        />
        {hasNumbers && (
          <Text textStyle="heading36White" style={styles.rank} testID="collection-carousel-item-ranking">
            {String(index + 1)}
          </Text>
        )}
      </View>
    )}
  />
)

const styles = StyleSheet.create({
  ranked: {paddingTop: RANK_MARGIN},
  rank: {position: 'absolute', top: 0, left: 6, textShadowColor: colors.Black75, textShadowOffset: {width: 0, height: 2}, textShadowRadius: 6},
})
