import type {Off} from '../contract'
import {connection as device} from './connection'
import type {Connection, Network, Report} from './contract'
import {firstDetermined} from './firstDetermined'
import {ping} from './ping'
import {reach, reachability, setAddresses} from './reachability'

const listeners = new Set<(report: Report) => void>()
let connection: Connection | undefined
let lastReport = ''
let stopWatching: Off | undefined

function report(): Report | undefined {
  if (!connection) return undefined
  // An unknown connection counts as connected, with unknown reachability.
  const {isConnected} = connection
  return {...connection, isConnected: isConnected ?? true, isInternetReachable: isConnected && reachability.state}
}

function notify() {
  const latest = report()
  const text = JSON.stringify(latest)
  if (!latest || text === lastReport) return
  lastReport = text
  device.show(latest)
  for (const listener of [...listeners]) listener(latest)
}

function watch(): Off {
  const offReachability = reachability.onResult(notify)
  const offDevice = device.watch(latest => {
    const isNew = JSON.stringify(latest) !== JSON.stringify(connection)
    connection = latest
    if (isNew) reachability.restart(latest.isConnected !== false)
    notify()
  })
  return () => {
    offDevice()
    offReachability()
    reachability.restart(false)
    connection = undefined
    lastReport = ''
  }
}

const onReport: Network['onReport'] = cb => {
  const listener = (latest: Report) => cb(latest)
  listeners.add(listener)
  stopWatching ??= watch()
  queueMicrotask(() => {
    const latest = report()
    if (latest && listeners.has(listener)) listener(latest)
  })
  return () => {
    listeners.delete(listener)
    if (listeners.size > 0) return
    stopWatching?.()
    stopWatching = undefined
  }
}

export const network: Network = {
  configure: ({addresses}) => setAddresses(addresses),
  fetchState: () => firstDetermined(onReport),
  onReport,
  refresh() {
    if (!stopWatching) return
    lastReport = '' // reports again, even if nothing has changed
    device.refresh()
    if (connection?.isConnected === false) notify()
    else reachability.check()
  },
  reach,
  ping,
}
