import * as Linking from 'expo-linking'
import {openBrowserAsync} from 'expo-web-browser'
import {Platform} from 'react-native'
import type {Links} from './contract'
import {createShortLink, handleSystemUrl, latestParams, leadsHere, onLink, openServiceLink, setRequestMetadata} from './linkService'

/** The system keeps the last URL until it is taken, also while there are no screens or no script runs. So each URL is handled once. */
function takeSystemUrl(): string | null {
  const url = Linking.getLinkingURL()
  Linking.clearInitialURL()
  return url
}

export const links: Links = {
  initialUrl: async () => handleSystemUrl(takeSystemUrl()),
  onUrl(cb) {
    const subscription = Linking.addEventListener('url', event => {
      // The URL that recreates Android's screens can also arrive as an event. iOS may send the event before it keeps the URL.
      const isTaken = takeSystemUrl() === null && Platform.OS === 'android'
      const url = isTaken ? null : handleSystemUrl(event.url)
      if (url) cb(url)
    })
    return () => subscription.remove()
  },
  onLink,
  latestParams,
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
