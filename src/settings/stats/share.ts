import {toBase64} from '#/core/base64'
import {FACEBOOK_APP_ID_GOOGLE, FACEBOOK_APP_ID_IOS} from '#/core/env'
import {errorText, warn} from '#/core/logger/logger'
import {withTimeout} from '#/core/timeout'
import {EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {colors} from '#/design/tokens/colors'
import {phone} from '#/platform/phone/phone'
import {share} from '#/platform/share/share'

async function fetchSticker(address: string): Promise<string> {
  const response = await fetch(address)
  if (response.status !== 200) throw new Error(`The image service answered with status ${response.status}`)
  // Captive portals, such as on trains, answer every request with their own page.
  if (!response.headers.get('content-type')?.startsWith('image/')) throw new Error('The answer is no picture')
  return toBase64(new Uint8Array(await response.arrayBuffer()))
}

const dataUrl = (base64: string) => `data:image/png;base64,${base64}`

/** Returns whether sharing worked. A user who cancels is not a failure. */
async function tryToShare(name: string, sharing: Promise<boolean>): Promise<boolean> {
  try {
    await sharing
    return true
  } catch (failure) {
    warn(name, {error: errorText(failure)})
    return false
  }
}

const handleShareInstagramStory = (base64: string) =>
  tryToShare(
    'handleShareInstagramStory',
    share.instagramStory({
      image: dataUrl(base64),
      topColor: colors.Black,
      bottomColor: colors.Black,
      appId: phone.os === 'ios' ? FACEBOOK_APP_ID_IOS : FACEBOOK_APP_ID_GOOGLE,
    }),
  )

const handleShareSheet = (base64: string) => tryToShare('handleShareSheet', share.open({image: dataUrl(base64), title: 'My Brimola Listening Stats'}))

type StickerShare = {
  address: string
  isInstagramStory: boolean
  setBusy: (isBusy: boolean) => void
  /** Returns false once the user has left the page. */
  isFocused: () => boolean
  onFailure: () => void
}

/** Fetches the composed sticker from the image service and opens the share sheet. */
export async function shareStatsSticker({address, isInstagramStory, setBusy, isFocused, onFailure}: StickerShare): Promise<void> {
  const fail = () => isFocused() && onFailure()
  setBusy(true)
  try {
    const base64 = await withTimeout(fetchSticker(address))
    if (!isFocused()) return
    trackEvent(EVENTS.SHARE_OPEN, {screen_name: 'Listening Stats', feature: isInstagramStory ? 'Share to Instagram Stories' : 'More Share Options'})
    // Not awaited: the share sheet stays open for as long as the user likes.
    void (isInstagramStory ? handleShareInstagramStory : handleShareSheet)(base64).then(isShared => isShared || fail())
  } catch (failure) {
    warn('Share Listening Stats - Fetch Sticker Image Error: ', {error: errorText(failure)})
    fail()
  } finally {
    setBusy(false)
  }
}
