import type {Off} from '../contract'
import {connection, device} from './connection'

const KINDS = ['cards', 'flags', 'consent'] as const
type Change = (typeof KINDS)[number]

const RETRY_MS = 60_000

const listeners = new Set<{what: Change; cb(value: unknown): void}>()
let source: EventSource | undefined
let retryTimer: ReturnType<typeof setTimeout> | undefined

function close() {
  clearTimeout(retryTimer)
  source?.close()
  source = undefined
}

/** Opens the event stream of the current user, if there are callbacks and the platform supports EventSource. */
export async function reconnect() {
  close()
  if (typeof EventSource === 'undefined' || !connection.address || listeners.size === 0) return
  const query = new URLSearchParams({user: connection.user ?? '', device: await device()})
  close() // another call may have opened one meanwhile
  const opened = new EventSource(`${connection.address}/changes?${query}`)
  source = opened
  for (const what of KINDS) {
    opened.addEventListener(what, event => {
      for (const listener of [...listeners]) if (listener.what === what) listener.cb(JSON.parse(event.data))
    })
  }
  opened.onerror = () => {
    // The browser reconnects by itself, except after a response that is no event stream.
    if (opened.readyState === EventSource.CLOSED && source === opened) retryTimer = setTimeout(() => void reconnect(), RETRY_MS)
  }
}

export function onChange(what: Change, cb: (value: unknown) => void): Off {
  const listener = {what, cb}
  listeners.add(listener)
  if (!source) void reconnect()
  return () => {
    listeners.delete(listener)
    if (listeners.size === 0) close()
  }
}
