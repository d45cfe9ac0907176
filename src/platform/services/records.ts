import {serverNow} from '../clock/clock'
import {keyValue} from '../keyValue/keyValue'
import {connection, device, request} from './connection'

type CollectorRecord = {service: string; kind: string; name: string; properties?: object; user: string | null; time: number}

const STORED_KEY = 'services.records'
const MAX_STORED = 500
const BATCH_SIZE = 100
const FIRST_DELAY_MS = 1000
const MAX_DELAY_MS = 60_000
const STORE_AFTER_MS = 250

/** Only records of these services contain the user's id. Monitoring receives it in separate identity records, which need consent. */
const SERVICES_WITH_USER = ['analytics', 'marketing']

let queue: CollectorRecord[] = []
let delayMs = FIRST_DELAY_MS
let sending: Promise<void> | undefined
let restoring: Promise<void> | undefined
const timers: {send?: ReturnType<typeof setTimeout>; store?: ReturnType<typeof setTimeout>} = {}

/** Prepends the unsent records of the last run. */
async function restore() {
  try {
    queue = [...JSON.parse((await keyValue.read(STORED_KEY)) ?? '[]'), ...queue]
  } catch {
    // unreadable records are lost; the new ones replace them
  }
}

const restored = () => (restoring ??= restore())

async function store() {
  timers.store = undefined
  await restored()
  try {
    if (queue.length > 0) await keyValue.write(STORED_KEY, JSON.stringify(queue.slice(-MAX_STORED)))
    else await keyValue.remove(STORED_KEY)
  } catch {
    // on a full disk the records stay in memory
  }
}

async function sendAll() {
  await restored()
  while (connection.address && queue.length > 0) {
    const batch = queue.slice(0, BATCH_SIZE)
    const from = await device()
    const response = await request('/collect', {records: batch.map(entry => ({...entry, device: from}))})
    // After a 400 a retry is pointless: the collector would reject the batch again.
    const isDone = response?.ok || response?.status === 400
    if (!isDone) {
      delayMs = Math.min(delayMs * 2, MAX_DELAY_MS)
      queue = queue.slice(-MAX_STORED)
      return
    }
    delayMs = FIRST_DELAY_MS
    queue = queue.filter(entry => !batch.includes(entry)) // some may have been discarded meanwhile
    storeSoon()
  }
}

function storeSoon() {
  timers.store ??= setTimeout(() => void store(), STORE_AFTER_MS)
}

function sendSoon() {
  timers.send ??= setTimeout(() => void flush(), delayMs)
}

export function record(service: string, kind: string, name: string, properties?: object, user = connection.user) {
  if (!connection.address) return
  const named = SERVICES_WITH_USER.includes(service) ? user : null
  queue.push({service, kind, name, properties, user: named, time: Math.round(serverNow())})
  storeSoon()
  if (!sending) sendSoon()
}

export function flush(): Promise<void> {
  clearTimeout(timers.send)
  timers.send = undefined
  sending ??= sendAll().finally(() => {
    sending = undefined
    if (connection.address && queue.length > 0) sendSoon()
  })
  return sending
}

/** Discards the unsent records of a service that the user has refused. */
export function discard(service: string) {
  queue = queue.filter(entry => entry.service !== service)
  storeSoon()
}
