import * as Linking from 'expo-linking'
import {openBrowserAsync} from 'expo-web-browser'
import {Platform} from 'react-native'
import {createListeners} from '../listeners'
import type {Links} from './contract'
import {createShortLink, latestParams, leadsHere, onLink, openServiceLink, setRequestMetadata, sortOut} from './linkService'

const listeners = createListeners<[url: string]>()
let isListening = false
/** Settled once the link that opened the screens has been sorted out. */
let opening: Promise<string | null> | undefined
let last: string | null = null

function listen() {
  if (isListening) return
  isListening = true
  // The system's own list forgets listeners that are equal: one of ours stays for good.
  Linking.addEventListener('url', event => {
    const url = sortOut(event.url)
    if (url) listeners.tell(url)
  })
}

/** Android may close the screens and keep the process. It then names the link that opens them anew, or the former one once more. */
async function readOpening(): Promise<string | null> {
  const url = await Linking.getInitialURL()
  if (url === last) return null
  last = url
  return sortOut(url)
}

export const links: Links = {
  initialUrl() {
    listen()
    opening = readOpening()
    return opening
  },
  onUrl(cb) {
    listen()
    return listeners.add(cb)
  },
  onLink,
  async latestParams() {
    await opening
    return latestParams()
  },
  leadsHere,
  openOwnLink: url => void openServiceLink(url, {isFromApp: true}),
  setRequestMetadata,
  createShortLink,
  async open(url) {
    await Linking.openURL(url)
  },
  async openInApp(url) {
    try {
      await openBrowserAsync(url)
    } catch {
      await Linking.openURL(url) // a phone without a browser that can be embedded
    }
  },
  openAppSettings: () => Linking.openSettings(),
  async openStorageSettings() {
    if (Platform.OS === 'android') await Linking.sendIntent('android.settings.INTERNAL_STORAGE_SETTINGS')
    else await Linking.openURL('App-prefs:General&path=STORAGE_MGMT')
  },
}
