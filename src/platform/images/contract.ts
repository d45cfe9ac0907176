import type {ImageProps as KitProps} from 'expo-image'

/** `placeholder` is shown until `source` has loaded, and if it fails. `onLoadEnd` is also called after a failure. */
export type ImageProps = Pick<
  KitProps,
  'source' | 'contentFit' | 'tintColor' | 'cachePolicy' | 'style' | 'testID' | 'accessible' | 'accessibilityLabel' | 'onLoad' | 'onError' | 'onLoadEnd'
> & {
  placeholder?: KitProps['source']
  /** Disables lazy loading in browsers. Phones never load images lazily. */
  eager?: boolean
}

export type Images = {
  getSize(uri: string): Promise<{width: number; height: number}>
  clearDiskCache(): Promise<void>
  clearMemoryCache(): Promise<void>
}
