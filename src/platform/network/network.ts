import type {Off} from '../contract'
import {connection as device} from './connection'
import type {Connection, Network, Report} from './contract'
import {firstDetermined} from './firstDetermined'
import {ping} from './ping'
import {reach, reachability, setAddresses} from './reachability'

const listeners = new Set<(report: Report) => void>()
let connection: Connection | undefined
let told = ''
let stopWatching: Off | undefined

function report(): Report | undefined {
  if (!connection) return undefined
  // An undecided connection is not a lost one; then reachability is unknown as well.
  const {isConnected} = connection
  return {...connection, isConnected: isConnected ?? true, isInternetReachable: isConnected && reachability.state}
}

function tell() {
  const latest = report()
  const text = JSON.stringify(latest)
  if (!latest || text === told) return
  told = text
  device.show(latest)
  for (const listener of [...listeners]) listener(latest)
}

function watch(): Off {
  const offAnswers = reachability.onAnswer(tell)
  const offDevice = device.watch(latest => {
    const isNew = JSON.stringify(latest) !== JSON.stringify(connection)
    connection = latest
    if (isNew) reachability.restart(latest.isConnected !== false)
    tell()
  })
  return () => {
    offDevice()
    offAnswers()
    reachability.restart(false)
    connection = undefined
    told = ''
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
    told = '' // whoever asks is told again
    device.refresh()
    if (connection?.isConnected === false) tell()
    else reachability.ask()
  },
  reach,
  ping,
}
