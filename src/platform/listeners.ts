import type {Off} from './contract'

/** Each listener is a member of its own: the same function may listen twice, and leaves once. */
export function createListeners<Told extends unknown[] = []>() {
  const members = new Set<{cb(...told: Told): void}>()
  return {
    add(cb: (...told: Told) => void): Off {
      const member = {cb}
      members.add(member)
      return () => void members.delete(member)
    },
    tell(...told: Told) {
      for (const {cb} of [...members]) cb(...told)
    },
  }
}
