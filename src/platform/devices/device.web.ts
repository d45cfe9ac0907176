import type {Control, Device} from './contract'

type Description<State extends object> = {
  initial(): State
  passing?: (keyof State)[] // forgotten when the phone restarts
  controls(): Control[]
}

// In the panel's frame a restarted phone finds its network, its car and its settings as they were.
const kept = () => (typeof location !== 'undefined' && new URLSearchParams(location.search).get('devices') === 'phone' ? sessionStorage : null)

export function createDevice<State extends object>(name: string, {initial, passing = [], controls}: Description<State>): Device<State> {
  const key = `device-${name}`
  const listeners = new Set<(state: State, before: State) => void>()
  let current: State | undefined
  const read = (): State => (current ??= {...initial(), ...JSON.parse(kept()?.getItem(key) ?? '{}')})
  const tell = (before: State) => {
    for (const listener of [...listeners]) listener(read(), before)
  }

  return {
    get state() {
      return read()
    },
    set(change) {
      const before = read()
      current = {...before, ...change}
      const lasting = Object.entries(current).filter(([field]) => !passing.includes(field as keyof State))
      kept()?.setItem(key, JSON.stringify(Object.fromEntries(lasting)))
      tell(before)
    },
    onChange(cb) {
      listeners.add(cb)
      return () => void listeners.delete(cb)
    },
    redraw: () => tell(read()),
    controls,
    describe: () =>
      Object.entries(read())
        .map(([field, value]) => `${field}: ${value}`)
        .join(', '),
  }
}
