import {systemDialog} from '../systemDialog'
import type {Links} from './contract'
import {createShortLink, latestParams, leadsHere, onLink, openServiceLink, setRequestMetadata, sortOut} from './linkService'
import {linksDevice, receive, urlListeners} from './linksDevice'

let handedIn: string | null | undefined

/** Only `?link=` counts as a link: the page's own address would be one at every start. */
function start(): string | null {
  if (handedIn !== undefined) return handedIn
  handedIn = null
  if (typeof location === 'undefined') return null
  const address = new URL(location.href)
  const link = address.searchParams.get('link')
  if (!link) return null
  address.searchParams.delete('link') // or each reload would act on it again
  history.replaceState(history.state, '', address)
  linksDevice.set({last: link})
  if (link.includes(':')) handedIn = sortOut(link)
  else void openServiceLink(link)
  return handedIn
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
  initialUrl: async () => start(),
  onUrl: urlListeners.add,
  onLink(cb) {
    start()
    return onLink(cb)
  },
  async latestParams() {
    start()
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
