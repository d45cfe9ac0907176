import type {Off} from '../contract'
import type {Network, Report} from './contract'
import {firstDetermined} from './firstDetermined'
import {networkDevice} from './networkDevice'
import {ping} from './ping'

const ASK_AGAIN_MS = {answered: 60_000, silent: 5000}
const ANSWER_WITHIN_MS = 15_000

const listeners = new Set<(report: Report) => void>()
let reachabilityUrl = ''
let answered: boolean | null = null
let told = ''
let question = 0 // only the answer to the latest one counts
let timer: ReturnType<typeof setTimeout> | undefined
let stopWatching: Off | undefined

function report(): Report {
  const {connection} = networkDevice.state
  if (connection === 'none' || globalThis.navigator?.onLine === false) return {isConnected: false, isInternetReachable: false, type: 'none', details: null}
  if (connection === 'undecided') return {isConnected: true, isInternetReachable: null, type: 'unknown', details: null}
  const details = connection === 'cellular' ? {isConnectionExpensive: true, cellularGeneration: '4g'} : {isConnectionExpensive: false}
  return {isConnected: true, isInternetReachable: answered, type: connection, details}
}

function tell(anyway = false) {
  const latest = report()
  const text = JSON.stringify(latest)
  if (text === told && !anyway) return
  told = text
  networkDevice.set({reported: latest.type, reachable: latest.isInternetReachable})
  for (const listener of [...listeners]) listener(latest)
}

async function reach(): Promise<boolean> {
  if (!reachabilityUrl) return true
  try {
    await fetch(reachabilityUrl, {mode: 'no-cors', cache: 'no-store', signal: AbortSignal.timeout(ANSWER_WITHIN_MS)})
    return true
  } catch {
    return false // that is the answer
  }
}

async function ask(tellAnyway = false) {
  clearTimeout(timer)
  const mine = ++question
  const answer = await reach()
  if (mine !== question) return
  answered = answer
  tell(tellAnyway)
  timer = setTimeout(() => void ask(), answer ? ASK_AGAIN_MS.answered : ASK_AGAIN_MS.silent)
}

function connectionChanged() {
  if (answered === false) answered = null
  tell()
  void ask()
}

function watch(): Off {
  const ended = new AbortController()
  for (const event of ['online', 'offline']) globalThis.window?.addEventListener(event, connectionChanged, {signal: ended.signal})
  const off = networkDevice.onChange((state, before) => state.connection !== before.connection && connectionChanged())
  void ask()
  return () => {
    ended.abort()
    off()
    clearTimeout(timer)
    question++
    answered = null
    told = ''
  }
}

const onReport: Network['onReport'] = cb => {
  const listener = (latest: Report) => cb(latest)
  listeners.add(listener)
  stopWatching ??= watch()
  queueMicrotask(() => listeners.has(listener) && listener(report()))
  return () => {
    listeners.delete(listener)
    if (listeners.size > 0) return
    stopWatching?.()
    stopWatching = undefined
  }
}

export const network: Network = {
  configure(o) {
    reachabilityUrl = o.reachabilityUrl
  },
  fetchState: () => firstDetermined(onReport),
  onReport,
  refresh: () => void (stopWatching && ask(true)),
  ping,
}
