import {systemDialog} from '../systemDialog'
import type {Links} from './contract'
import {createShortLink, handleSystemUrl, latestParams, leadsHere, onLink, openServiceLink, setRequestMetadata} from './linkService'
import {linksDevice, receive, urlListeners} from './linksDevice'

let initialUrl: string | null | undefined

/** Only `?link=` counts as a link: otherwise the page's own URL would be one at every start. */
function readInitialUrl(): string | null {
  if (initialUrl !== undefined) return initialUrl
  initialUrl = null
  if (typeof location === 'undefined') return null
  const address = new URL(location.href)
  const link = address.searchParams.get('link')
  if (!link) return null
  address.searchParams.delete('link') // otherwise each reload would open it again
  history.replaceState(history.state, '', address)
  linksDevice.set({last: link})
  if (link.includes(':')) initialUrl = handleSystemUrl(link)
  else void openServiceLink(link)
  return initialUrl
}

function open(url: string) {
  if (leadsHere(url)) return receive(url)
  const anchor = document.createElement('a')
  anchor.href = url
  if (/^https?:/.test(url)) Object.assign(anchor, {target: '_blank', rel: 'noopener'})
  anchor.click()
}

const showSettings = (message: string) => void systemDialog({title: 'Settings', message, buttons: [{text: 'Done'}]})

export const links: Links = {
  initialUrl: async () => readInitialUrl(),
  onUrl: urlListeners.add,
  onLink(cb) {
    readInitialUrl()
    return onLink(cb)
  },
  async latestParams() {
    readInitialUrl()
    return latestParams()
  },
  leadsHere,
  openOwnLink: url => void openServiceLink(url, {isFromApp: true}),
  setRequestMetadata,
  createShortLink,
  open: async url => open(url),
  openInApp: async url => open(url),
  openAppSettings: async () => showSettings('Settings of Brimola'),
  openStorageSettings: async () => showSettings('Storage'),
}
