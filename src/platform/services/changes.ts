import type {Off} from '../contract'
import {connection, device} from './connection'

const KINDS = ['cards', 'flags', 'consent'] as const
type Change = (typeof KINDS)[number]

const TRY_AGAIN_MS = 60_000

const listeners = new Set<{what: Change; cb(value: unknown): void}>()
let source: EventSource | undefined
let retry: ReturnType<typeof setTimeout> | undefined

function close() {
  clearTimeout(retry)
  source?.close()
  source = undefined
}

/** Opens the stream of the present listener, when somebody wants it and the platform has such streams. */
export async function follow() {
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
    // The browser reconnects by itself, except after an answer that was no stream.
    if (opened.readyState === EventSource.CLOSED && source === opened) retry = setTimeout(() => void follow(), TRY_AGAIN_MS)
  }
}

export function onChange(what: Change, cb: (value: unknown) => void): Off {
  const listener = {what, cb}
  listeners.add(listener)
  if (!source) void follow()
  return () => {
    listeners.delete(listener)
    if (listeners.size === 0) close()
  }
}
