import {memo} from 'react'
import type {StyleProp, ViewStyle} from 'react-native'
import {SHELF_SOURCE_TYPES} from '#/data/content/media'
import {FeaturedCarousel} from './FeaturedCarousel'
import {PlaceholderCarousel} from './PlaceholderCarousel'
import {useDynamicContent} from './useDynamicContent'

export type DynamicRowProps = {id: string; heading?: string; rowIndex?: number; hasNumbers?: boolean; containerStyle?: StyleProp<ViewStyle>}

export const DynamicCarousel = memo(function DynamicCarousel({id, ...row}: DynamicRowProps) {
  const {items, isVisible} = useDynamicContent(id)
  if (!isVisible) return null
  if (items) return <FeaturedCarousel {...row} items={items} shelfSource={SHELF_SOURCE_TYPES.PERSONALIZED} />
  return <PlaceholderCarousel heading={row.heading} hasNumbers={row.hasNumbers} containerStyle={row.containerStyle} />
})
