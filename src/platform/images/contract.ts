import type {ImageProps as KitProps} from 'expo-image'

/** `placeholder` stands where `source` is not there yet, or has failed. `onLoadEnd` comes after a failure too. */
export type ImageProps = Pick<
  KitProps,
  'source' | 'contentFit' | 'tintColor' | 'cachePolicy' | 'style' | 'testID' | 'accessible' | 'accessibilityLabel' | 'onLoad' | 'onError' | 'onLoadEnd'
> & {
  placeholder?: KitProps['source']
  /** Loaded while it is out of sight too, which phones do with every picture. */
  eager?: boolean
}

export type Images = {
  getSize(uri: string): Promise<{width: number; height: number}>
  clearDiskCache(): Promise<void>
  clearMemoryCache(): Promise<void>
}
