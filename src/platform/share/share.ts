import {File, Paths} from 'expo-file-system'
import * as Sharing from 'expo-sharing'
import * as StoreReview from 'expo-store-review'
import {Platform, Share} from 'react-native'
import type {ShareFacility} from './contract'

/** The share sheet only accepts images as files. */
async function sharePicture(dataAddress: string, title?: string): Promise<boolean> {
  const [, mimeType = 'image/png', base64 = ''] = /^data:([^;,]+);base64,(.*)$/s.exec(dataAddress) ?? []
  const file = new File(Paths.cache, `share.${mimeType.split('/')[1]}`)
  await file.write(base64, {encoding: 'base64'})
  await Sharing.shareAsync(file.uri, {mimeType, dialogTitle: title})
  return true // the sheet doesn't report whether it was dismissed
}

export const share: ShareFacility = {
  async open({url, image, title}) {
    if (image) return sharePicture(image, title)
    // Android shares only the message and ignores `url`.
    const {action} = await Share.share(Platform.OS === 'ios' && url ? {url, title} : {message: url ?? title ?? '', title})
    return action !== Share.dismissedAction
  },
  instagramStory: ({image}) => sharePicture(image),
  async rateApp() {
    if (!(await StoreReview.isAvailableAsync())) return false
    await StoreReview.requestReview()
    return true
  },
}
