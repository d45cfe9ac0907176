import {memo} from 'react'
import {StyleSheet, TouchableOpacity} from 'react-native'
import {ImageWithPlaceholder} from '#/catalogue/featured/ImageWithPlaceholder'
import {isAutomation} from '#/core/env'
import {decode} from '#/core/text'
import {trackDiscoveryTile} from '#/data/analytics/track'
import type {DiscoveryScreen} from '#/data/content/records'
import {SCREEN_SEARCH_COLLECTION} from '#/data/screens'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'

type DiscoveryCollectionTileProps = {
  item: DiscoveryScreen
  /** Index in the grid. */
  index: number
  width?: number
}

const ASPECT_RATIO = 1.79

/** Opens an editorial collection. */
export const DiscoveryCollectionTile = memo(function DiscoveryCollectionTile({item, index, width = 179}: DiscoveryCollectionTileProps) {
  const {navigate} = useBrimolaNavigation()
  const title = item.title ?? ''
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
      accessibilityLabel={decode(title)}
      accessibilityRole={AccessibilityRole.BUTTON}
      testID={testID}
    >
      <ImageWithPlaceholder
        placeholderText={title}
        textStyle="card16"
        numberOfLines={2}
        imageSource={{uri: item.coverImageUrl}}
        style={{width, height: width / ASPECT_RATIO}}
        testID={`${testID}-${item.coverImageUrl ? 'image' : 'title'}`}
      />
    </TouchableOpacity>
  )
})

const styles = StyleSheet.create({
  tile: {flex: 1, alignItems: 'flex-start'},
  right: {alignItems: 'flex-end'},
})
