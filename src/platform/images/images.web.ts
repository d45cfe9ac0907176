import {resolveLocal} from '../files/objectUrls'
import type {Images} from './contract'

export const images: Images = {
  async getSize(uri) {
    const picture = new Image()
    picture.src = await resolveLocal(uri)
    await picture.decode()
    return {width: picture.naturalWidth, height: picture.naturalHeight}
  },
  // The browser manages its own cache.
  clearDiskCache: async () => undefined,
  clearMemoryCache: async () => undefined,
}
