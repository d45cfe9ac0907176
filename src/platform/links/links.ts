import * as Linking from 'expo-linking'
import {openBrowserAsync} from 'expo-web-browser'
import {Platform} from 'react-native'
import type {Links} from './contract'
import {createShortLink, latestParams, onLink, openServiceLink, setRequestMetadata, sortOut} from './linkService'

const listeners = new Set<(url: string) => void>()
let listening: Promise<string | null> | undefined

async function listen(): Promise<string | null> {
  // The system's own list forgets listeners that are equal: one of ours stays for good.
  Linking.addEventListener('url', event => {
    const url = sortOut(event.url)
    if (url) for (const listener of [...listeners]) listener(url)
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
    const listener = (url: string) => cb(url)
    listeners.add(listener)
    return () => void listeners.delete(listener)
  },
  onLink(cb) {
    void started()
    return onLink(cb)
  },
  async latestParams() {
    await started()
    return latestParams()
  },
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
