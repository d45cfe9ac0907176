import type {ImageProps} from 'expo-image'

/** `onLoadEnd` comes after a failure too. */
export type {ImageProps}

export type Images = {
  getSize(uri: string): Promise<{width: number; height: number}>
  clearDiskCache(): Promise<void>
  clearMemoryCache(): Promise<void>
}
