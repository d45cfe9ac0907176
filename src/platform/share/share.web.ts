import {systemDialog} from '../systemDialog'
import type {ShareFacility} from './contract'

type Offer = {title: string; message?: string; image?: string; background?: string; action: string; onAction?(): Promise<void>}

const offer = ({title, message, image, background = 'none', action, onAction}: Offer) =>
  new Promise<boolean>((resolve, reject) => {
    const accept = async () => onAction?.()
    const dialog = systemDialog({
      title,
      message,
      buttons: [
        {text: action, onPress: () => void accept().then(() => resolve(true), reject)},
        {text: 'Cancel', onPress: () => resolve(false)},
      ],
    })
    if (!image) return
    const picture = document.createElement('img')
    Object.assign(picture, {src: image, alt: title})
    picture.style.cssText = `display: block; max-width: 80%; max-height: 50vh; margin: 0 auto 16px; border-radius: 8px; background: ${background}`
    dialog.firstElementChild?.after(picture)
  })

/** Opens the browser's share sheet. Returns null if there is none, or if the user gesture was too long ago. */
async function shareLink(url: string, title?: string): Promise<boolean | null> {
  if (!navigator.share) return null
  try {
    await navigator.share({url, title})
    return true
  } catch (failure) {
    return (failure as DOMException).name === 'AbortError' ? false : null
  }
}

export const share: ShareFacility = {
  async open({url, image, title}) {
    if (!url || image) return offer({title: 'Share', message: title, image, action: 'Done'})
    return (await shareLink(url, title)) ?? offer({title: 'Share', message: url, action: 'Copy link', onAction: () => navigator.clipboard.writeText(url)})
  },
  instagramStory: ({image, topColor, bottomColor}) =>
    offer({title: 'Instagram Story', image, background: `linear-gradient(${topColor}, ${bottomColor})`, action: 'Done'}),
  rateApp: () => offer({title: 'Rate', message: 'Do you enjoy Brimola?', action: 'Done'}),
}
