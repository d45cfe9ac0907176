import {StyleSheet, TouchableOpacity, View} from 'react-native'
import {trackDiscoveryTile} from '#/core/analytics/track'
import {isAutomation} from '#/core/env'
import {memo} from '#/core/memo'
import type {DiscoveryScreen} from '#/data/content/records'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Image} from '#/design/primitives/Image'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {SCREEN_SEARCH_COLLECTION} from '#/navigation/screens'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'

type DiscoveryCollectionTileProps = {
  item: DiscoveryScreen
  /** In the grid, from 0. */
  index: number
  width?: number
}

const ASPECT_RATIO = 1.79

/** The way into one collection of the editors. */
export const DiscoveryCollectionTile = memo(function DiscoveryCollectionTile({item, index, width = 179}: DiscoveryCollectionTileProps) {
  const {navigate} = useBrimolaNavigation()
  const title = item.title ?? ''
  const size = {width, height: width / ASPECT_RATIO}
  const testID = `collection-tile-${index}`
  const open = () => {
    trackDiscoveryTile(title, index)
    navigate(SCREEN_SEARCH_COLLECTION, {id: item.id})
  }
  return (
    <TouchableOpacity
      onPress={open}
      style={[styles.tile, index % 2 === 1 && styles.right]}
      accessible={!isAutomation}
      accessibilityLabel={title}
      accessibilityRole={AccessibilityRole.BUTTON}
      testID={testID}
    >
      {item.coverImageUrl ? (
        <Image source={{uri: item.coverImageUrl}} style={[styles.cover, size]} testID={`${testID}-image`} />
      ) : (
        <View style={[styles.cover, styles.box, size]}>
          <Text textStyle="card16" style={styles.title} numberOfLines={3} testID={`${testID}-title`}>
            {title}
          </Text>
        </View>
      )}
    </TouchableOpacity>
  )
})

const styles = StyleSheet.create({
  tile: {flex: 1, alignItems: 'flex-start'},
  right: {alignItems: 'flex-end'},
  cover: {borderRadius: 4},
  box: {alignItems: 'center', justifyContent: 'center', padding: 8, backgroundColor: colors.SecondaryBackground},
  title: {textAlign: 'center'},
})
