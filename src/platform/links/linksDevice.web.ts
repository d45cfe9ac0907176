import type {Device, LinksState} from '../devices/contract'
import {createDevice} from '../devices/device'
import {createListeners} from '../listeners'
import {handleSystemUrl, openServiceLink} from './linkService'

export const urlListeners = createListeners<[url: string]>()

export function receive(address: string) {
  linksDevice.set({last: address})
  const url = handleSystemUrl(address)
  if (url) urlListeners.notify(url)
}

export const linksDevice: Device<LinksState> = createDevice('links', {
  initial: () => ({address: '', last: null}),
  transient: ['last'],
  controls: () => [
    {word: 'address', value: linksDevice.state.address, type: address => linksDevice.set({address})},
    {word: 'system', press: () => receive(linksDevice.state.address)},
    {
      word: 'service',
      press() {
        linksDevice.set({last: linksDevice.state.address})
        void openServiceLink(linksDevice.state.address)
      },
    },
  ],
})
