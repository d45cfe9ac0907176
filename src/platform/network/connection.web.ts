import type {Connection, DeviceConnection} from './contract'
import {networkDevice} from './networkDevice'

function read(): Connection {
  const {connection} = networkDevice.state
  if (connection === 'none' || globalThis.navigator?.onLine === false) return {isConnected: false, type: 'none', details: null}
  if (connection === 'undecided') return {isConnected: null, type: 'unknown', details: null}
  const details = connection === 'cellular' ? {isConnectionExpensive: true, cellularGeneration: '4g'} : {isConnectionExpensive: false}
  return {isConnected: true, type: connection, details}
}

export const connection: DeviceConnection = {
  watch(cb) {
    const notify = () => cb(read())
    const controller = new AbortController()
    for (const event of ['online', 'offline']) globalThis.window?.addEventListener(event, notify, {signal: controller.signal})
    const off = networkDevice.onChange((state, before) => state.connection !== before.connection && notify())
    notify()
    return () => {
      controller.abort()
      off()
    }
  },
  refresh: () => undefined,
  show: ({type, isInternetReachable}) => networkDevice.set({reported: type, reachable: isInternetReachable}),
}
