import {systemDialog} from '../systemDialog'
import type {ShareFacility} from './contract'

type Offer = {title: string; message?: string; image?: string; action: string; onAction?(): Promise<void>}

const offer = ({title, message, image, action, onAction}: Offer) =>
  new Promise<boolean>((resolve, reject) => {
    const accept = () => (onAction?.() ?? Promise.resolve()).then(() => resolve(true), reject)
    const dialog = systemDialog({
      title,
      message,
      buttons: [
        {text: action, onPress: () => void accept()},
        {text: 'Cancel', onPress: () => resolve(false)},
      ],
    })
    if (!image) return
    const picture = document.createElement('img')
    Object.assign(picture, {src: image, alt: title})
    picture.style.cssText = 'display: block; max-width: 80%; max-height: 50vh; margin: 0 auto 16px'
    dialog.firstElementChild?.after(picture)
  })

export const share: ShareFacility = {
  open: ({url, image, title}) =>
    url && !image
      ? offer({title: 'Share', message: url, action: 'Copy', onAction: () => navigator.clipboard.writeText(url)})
      : offer({title: 'Share', message: title, image, action: 'Done'}),
  instagramStory: ({image}) => offer({title: 'Instagram Story', image, action: 'Done'}),
  rateApp: () => offer({title: 'Rate', message: 'Do you enjoy Brimola?', action: 'Done'}),
}
