import type {ImageStyle, StyleProp} from 'react-native'
import defaultArtwork from '#/assets/images/default-image.png'
import type {ImageProps as PlatformImageProps} from '#/platform/images/contract'
import {Picture} from './Picture'

/** A remote image, or the module number of a bundled one. */
export type ImageSource = number | {uri?: string | null; headers?: Record<string, string>; width?: number; height?: number}

type ImageResizeMode = 'cover' | 'contain' | 'stretch' | 'center' | 'repeat' | 'none'

type ImageProps = {
  source?: ImageSource | null
  /** For bundled images: renders `source` as it is, without the placeholder. */
  local?: boolean
  /** 'immutable': an image that has been fetched once is never requested again. */
  cacheMethod?: keyof typeof CACHE_POLICY
  style?: StyleProp<ImageStyle>
  resizeMode?: ImageResizeMode
  eager?: boolean
  testID?: string
  accessible?: boolean
  accessibilityLabel?: string
}

const CONTENT_FIT: Record<ImageResizeMode, PlatformImageProps['contentFit']> = {
  cover: 'cover',
  contain: 'contain',
  stretch: 'fill',
  center: 'scale-down',
  repeat: 'none',
  none: 'none',
}

const CACHE_POLICY = {immutable: 'memory-disk', none: 'none'} as const

export function Image({source, local = false, cacheMethod = 'immutable', resizeMode = 'cover', accessibilityLabel = '', ...rest}: ImageProps) {
  const isRemote = !local && typeof source === 'object' && Boolean(source?.uri)
  return (
    <Picture
      source={(local || isRemote ? source : defaultArtwork) as PlatformImageProps['source']}
      placeholder={isRemote ? (defaultArtwork as PlatformImageProps['placeholder']) : undefined}
      cachePolicy={CACHE_POLICY[cacheMethod]}
      contentFit={CONTENT_FIT[resizeMode]}
      accessibilityLabel={accessibilityLabel}
      {...rest}
    />
  )
}
