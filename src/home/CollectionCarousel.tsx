import {memo} from 'react'
import type {StyleProp, ViewStyle} from 'react-native'
import {FeaturedCarousel} from '#/catalogue/carousels/FeaturedCarousel'
import {SHELF_SOURCE_TYPES} from '#/data/content/media'
import type {ScreenContentCollection} from '#/data/content/records'

type CollectionCarouselProps = {
  collection: ScreenContentCollection
  rowIndex: number
  isVisible?: boolean
  containerStyle?: StyleProp<ViewStyle>
}

/** An editorial row. */
export const CollectionCarousel = memo(function CollectionCarousel({collection: {contentCollection}, isVisible = true, ...place}: CollectionCarouselProps) {
  const items = contentCollection?.contentCollectionItems?.items
  if (!isVisible || !items?.length) return null
  return <FeaturedCarousel {...place} heading={contentCollection?.label ?? ''} items={items} shelfSource={SHELF_SOURCE_TYPES.EDITORIAL} />
})
