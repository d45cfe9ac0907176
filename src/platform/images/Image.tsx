import {Image as KitImage} from 'expo-image'
import type {ImageProps} from './contract'

const addressOf = (source: ImageProps['source']) => (source && typeof source === 'object' && 'uri' in source ? source.uri : undefined)

/** The kit would keep the former picture until the new one is there. */
export const Image = ({placeholder, contentFit, eager: _eager, ...props}: ImageProps) => (
  <KitImage {...props} contentFit={contentFit} placeholder={placeholder} placeholderContentFit={contentFit} recyclingKey={addressOf(props.source)} />
)
