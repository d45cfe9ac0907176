import type {ImageProps as KitProps} from 'expo-image'

/** `onLoadEnd` comes after a failure too. */
export type ImageProps = Pick<
  KitProps,
  'source' | 'contentFit' | 'tintColor' | 'cachePolicy' | 'style' | 'testID' | 'accessible' | 'accessibilityLabel' | 'onLoad' | 'onError' | 'onLoadEnd'
>

export type Images = {
  getSize(uri: string): Promise<{width: number; height: number}>
  clearDiskCache(): Promise<void>
  clearMemoryCache(): Promise<void>
}
