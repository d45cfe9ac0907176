import type {Off} from './contract'

/** A set of event listeners. A function that was added twice is called twice, and each returned function removes it once. */
export function createListeners<Args extends unknown[] = []>() {
  const listeners = new Set<{cb(...args: Args): void}>()
  return {
    add(cb: (...args: Args) => void): Off {
      const listener = {cb}
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    notify(...args: Args) {
      for (const {cb} of [...listeners]) cb(...args)
    },
  }
}
