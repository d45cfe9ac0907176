import {Image} from 'expo-image'
import {Image as SystemImage} from 'react-native'
import type {Images} from './contract'

export const images: Images = {
  getSize: uri => SystemImage.getSize(uri),
  async clearDiskCache() {
    await Image.clearDiskCache()
  },
  async clearMemoryCache() {
    await Image.clearMemoryCache()
  },
}
