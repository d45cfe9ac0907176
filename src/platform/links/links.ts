import * as Linking from 'expo-linking'
import {openBrowserAsync} from 'expo-web-browser'
import {Platform} from 'react-native'
import {createListeners} from '../listeners'
import type {Links} from './contract'
import {createShortLink, handleSystemUrl, latestParams, leadsHere, onLink, openServiceLink, setRequestMetadata} from './linkService'

const listeners = createListeners<[url: string]>()
let isSubscribed = false
/** Settles once the initial URL has been handled. */
let initialUrl: Promise<string | null> | undefined
let lastInitialUrl: string | null = null

function subscribe() {
  if (isSubscribed) return
  isSubscribed = true
  // A single listener, because `handleSystemUrl` must handle each URL only once.
  Linking.addEventListener('url', event => {
    const url = handleSystemUrl(event.url)
    if (url) listeners.notify(url)
  })
}

/** Android may close the screens but keep the process. `getInitialURL` then returns the link that reopens them, or the previous one again. */
async function readInitialUrl(): Promise<string | null> {
  const url = await Linking.getInitialURL()
  if (url === lastInitialUrl) return null
  lastInitialUrl = url
  return handleSystemUrl(url)
}

export const links: Links = {
  initialUrl() {
    subscribe()
    initialUrl = readInitialUrl()
    return initialUrl
  },
  onUrl(cb) {
    subscribe()
    return listeners.add(cb)
  },
  onLink,
  async latestParams() {
    await initialUrl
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
      await Linking.openURL(url) // no in-app browser on this phone
    }
  },
  openAppSettings: () => Linking.openSettings(),
  async openStorageSettings() {
    if (Platform.OS === 'android') await Linking.sendIntent('android.settings.INTERNAL_STORAGE_SETTINGS')
    else await Linking.openURL('App-prefs:General&path=STORAGE_MGMT')
  },
}
