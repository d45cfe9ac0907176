import type {Off} from '../contract'
import type {EngineEvent} from './contract'

const listeners = new Set<{event: string; cb(event: EngineEvent): void}>()

/** Never within the command that caused it. */
export function emit(event: string, payload: EngineEvent) {
  queueMicrotask(() => {
    for (const listener of [...listeners]) if (listener.event === event) listener.cb(payload)
  })
}

export function on(event: string, cb: (event: EngineEvent) => void): Off {
  const listener = {event, cb}
  listeners.add(listener)
  return () => void listeners.delete(listener)
}
