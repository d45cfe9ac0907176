import {Image as ExpoImage} from 'expo-image'
import type {ImageProps} from './contract'

const addressOf = (source: ImageProps['source']) => (source && typeof source === 'object' && 'uri' in source ? source.uri : undefined)

/** `recyclingKey` clears the previous image, which would otherwise stay until the new one has loaded. */
export const Image = ({placeholder, contentFit, eager: _eager, ...props}: ImageProps) => (
  <ExpoImage {...props} contentFit={contentFit} placeholder={placeholder} placeholderContentFit={contentFit} recyclingKey={addressOf(props.source)} />
)
