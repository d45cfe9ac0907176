import type {Device, NetworkState} from '../devices/contract'
import {createDevice} from '../devices/device'

const CONNECTIONS = ['wifi', 'cellular', 'none', 'undecided'] as const

export const networkDevice: Device<NetworkState> = createDevice('network', {
  initial: () => ({connection: 'wifi', reported: null, reachable: null}),
  transient: ['reported', 'reachable'],
  controls: () =>
    CONNECTIONS.map(connection => ({word: connection, on: networkDevice.state.connection === connection, press: () => networkDevice.set({connection})})),
})

/** Makes requests fail while the phone has no connection. Pictures and streams still load, because the browser requests them itself. */
export function installNetwork() {
  const send = globalThis.fetch
  globalThis.fetch = (...request) =>
    networkDevice.state.connection === 'none' ? Promise.reject(new TypeError('The phone has no connection')) : send(...request)
}
