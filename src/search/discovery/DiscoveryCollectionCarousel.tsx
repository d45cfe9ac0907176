import {memo} from 'react'
import type {StyleProp, ViewStyle} from 'react-native'
import {DynamicCarousel} from '#/catalogue/carousels/DynamicCarousel'
import {DynamicList} from '#/catalogue/carousels/DynamicList'
import {FeaturedCarousel} from '#/catalogue/carousels/FeaturedCarousel'
import {FeaturedList} from '#/catalogue/carousels/FeaturedList'
import {DISCOVERY_ROW_TYPES, SHELF_SOURCE_TYPES} from '#/data/content/media'
import type {DiscoveryScreenRow} from '#/data/content/records'
import {useAppSelector} from '#/data/store/hooks'

type DiscoveryCollectionCarouselProps = {
  collection: DiscoveryScreenRow
  /** Index on the screen. */
  rowIndex: number
  collectionScreenTitle: string
  containerStyle?: StyleProp<ViewStyle>
}

/** One row of a collection. */
export const DiscoveryCollectionCarousel = memo(function DiscoveryCollectionCarousel({
  collection,
  rowIndex,
  collectionScreenTitle,
  containerStyle,
}: DiscoveryCollectionCarouselProps) {
  const rankingLimit = useAppSelector(state => state.config.discovery.numberedRowLimit)
  const {title, rowType, logicType, items, dynamicContentCollectionConfId} = collection
  const hasNumbers = collection.shouldDisplayRanking ?? false
  const isCarousel = rowType === DISCOVERY_ROW_TYPES.ROW
  const row = {heading: title ?? '', rowIndex, hasNumbers, containerStyle}

  if (dynamicContentCollectionConfId) {
    const Dynamic = isCarousel ? DynamicCarousel : DynamicList
    return <Dynamic key={dynamicContentCollectionConfId} id={dynamicContentCollectionConfId} {...row} />
  }
  const shown = items?.items?.slice(0, hasNumbers ? rankingLimit : undefined) ?? []
  if (shown.length === 0) return null
  const Featured = isCarousel ? FeaturedCarousel : FeaturedList
  return <Featured {...row} items={shown} shelfSource={logicType ?? SHELF_SOURCE_TYPES.EDITORIAL} collectionScreenTitle={collectionScreenTitle} />
})
