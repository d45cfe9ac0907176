import {serverNow} from '../clock/clock'
import {keyValue} from '../keyValue/keyValue'
import {connection, device, request} from './connection'

type CollectorRecord = {service: string; kind: string; name: string; properties?: object; user: string | null; time: number}

const STORED_KEY = 'services.records'
const STORED = 500
const BATCH = 100
const FIRST_WAIT_MS = 1000
const LONGEST_WAIT_MS = 60_000
const STORE_AFTER_MS = 250

/** Only their records carry the user's id. Monitoring learns it from separate identity records, which need consent. */
const SERVICES_WITH_USER = ['analytics', 'marketing']

let waiting: CollectorRecord[] = []
let waitMs = FIRST_WAIT_MS
let sending: Promise<void> | undefined
let restoring: Promise<void> | undefined
const timers: {send?: ReturnType<typeof setTimeout>; store?: ReturnType<typeof setTimeout>} = {}

/** What an earlier run could not send goes first. */
async function restore() {
  try {
    waiting = [...JSON.parse((await keyValue.read(STORED_KEY)) ?? '[]'), ...waiting]
  } catch {
    // unreadable records are lost; the new ones replace them
  }
}

const restored = () => (restoring ??= restore())

async function store() {
  timers.store = undefined
  await restored()
  try {
    if (waiting.length > 0) await keyValue.write(STORED_KEY, JSON.stringify(waiting.slice(-STORED)))
    else await keyValue.remove(STORED_KEY)
  } catch {
    // a full disk: the records still wait in memory
  }
}

async function sendAll() {
  await restored()
  while (connection.address && waiting.length > 0) {
    const batch = waiting.slice(0, BATCH)
    const from = await device()
    const response = await request('/collect', {records: batch.map(entry => ({...entry, device: from}))})
    // What the collector calls malformed it would refuse for ever.
    const taken = response?.ok || response?.status === 400
    if (!taken) {
      waitMs = Math.min(waitMs * 2, LONGEST_WAIT_MS)
      waiting = waiting.slice(-STORED)
      return
    }
    waitMs = FIRST_WAIT_MS
    waiting = waiting.filter(entry => !batch.includes(entry)) // some of them may have been taken back meanwhile
    storeSoon()
  }
}

function storeSoon() {
  timers.store ??= setTimeout(() => void store(), STORE_AFTER_MS)
}

function sendSoon() {
  timers.send ??= setTimeout(() => void flush(), waitMs)
}

export function record(service: string, kind: string, name: string, properties?: object, user = connection.user) {
  if (!connection.address) return
  const named = SERVICES_WITH_USER.includes(service) ? user : null
  waiting.push({service, kind, name, properties, user: named, time: Math.round(serverNow())})
  storeSoon()
  if (!sending) sendSoon()
}

export function flush(): Promise<void> {
  clearTimeout(timers.send)
  timers.send = undefined
  sending ??= sendAll().finally(() => {
    sending = undefined
    if (connection.address && waiting.length > 0) sendSoon()
  })
  return sending
}

/** Forgets what a service has not sent yet: the listener has just refused it. */
export function discard(service: string) {
  waiting = waiting.filter(entry => entry.service !== service)
  storeSoon()
}
