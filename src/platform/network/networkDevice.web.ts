import type {Device, NetworkState} from '../devices/contract'
import {createDevice} from '../devices/device'

const CONNECTIONS = ['wifi', 'cellular', 'none', 'undecided'] as const

export const networkDevice: Device<NetworkState> = createDevice('network', {
  initial: () => ({connection: 'wifi', reported: null, reachable: null}),
  transient: ['reported', 'reachable'],
  controls: () =>
    CONNECTIONS.map(connection => ({word: connection, on: networkDevice.state.connection === connection, press: () => networkDevice.set({connection})})),
})

const isOwnFile = (address: string) => new URL(address, location.href).origin === location.origin

/**
 * Makes requests fail while the phone has no connection, except for the application's own files, which are installed on a phone. Pictures and streams
 * still load, because the browser requests them itself.
 */
export function installNetwork() {
  const send = globalThis.fetch
  globalThis.fetch = (input, options) =>
    networkDevice.state.connection === 'none' && !isOwnFile(input instanceof Request ? input.url : String(input))
      ? Promise.reject(new TypeError('The phone has no connection'))
      : send(input, options)
}
