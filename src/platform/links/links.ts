import * as Linking from 'expo-linking'
import {openBrowserAsync} from 'expo-web-browser'
import {Platform} from 'react-native'
import {createListeners} from '../listeners'
import type {Links} from './contract'
import {createShortLink, isServiceLink, latestParams, onLink, openServiceLink, setRequestMetadata, sortOut} from './linkService'

const listeners = createListeners<[url: string]>()
let listening: Promise<string | null> | undefined

async function listen(): Promise<string | null> {
  // The system's own list forgets listeners that are equal: one of ours stays for good.
  Linking.addEventListener('url', event => {
    const url = sortOut(event.url)
    if (url) listeners.tell(url)
  })
  return sortOut(await Linking.getInitialURL())
}
const started = () => {
  listening ??= listen()
  return listening
}

export const links: Links = {
  initialUrl: started,
  onUrl(cb) {
    void started()
    return listeners.add(cb)
  },
  onLink(cb) {
    void started()
    return onLink(cb)
  },
  async latestParams() {
    await started()
    return latestParams()
  },
  isServiceLink,
  openServiceLink: url => void openServiceLink(url),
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
