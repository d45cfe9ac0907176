import {SHELF_SOURCE_TYPES} from '#/data/content/media'
import type {DynamicRowProps} from './DynamicCarousel'
import {FeaturedList} from './FeaturedList'
import {useDynamicContent} from './useDynamicContent'

export function DynamicList({id, ...row}: DynamicRowProps) {
  const {items, isVisible} = useDynamicContent(id)
  return isVisible ? <FeaturedList {...row} items={items} shelfSource={SHELF_SOURCE_TYPES.PERSONALIZED} /> : null
}
