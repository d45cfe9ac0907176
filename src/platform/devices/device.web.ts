import {createListeners} from '../listeners'
import type {Control, Device} from './contract'

type Description<State extends object> = {
  initial(): State
  passing?: (keyof State)[] // forgotten when the phone restarts
  outlivesPhone?: boolean // a device of its own, which goes on wherever the application is opened again
  only?: 'ios' | 'android'
  shown?(state: State): object // what the panel says of it, when that is not all
  controls(): Control[]
}

// In the panel's frame a restarted phone finds its network, its car and its settings as they were.
const isInFrame = () => typeof location !== 'undefined' && new URLSearchParams(location.search).get('devices') === 'phone'

export function createDevice<State extends object>(name: string, description: Description<State>): Device<State> {
  const {initial, passing = [], outlivesPhone = false, only, shown, controls} = description
  const key = `device-${name}`
  const kept = () => (typeof sessionStorage !== 'undefined' && (outlivesPhone || isInFrame()) ? sessionStorage : null)
  const listeners = createListeners<[state: State, before: State]>()
  let current: State | undefined
  const read = (): State => (current ??= {...initial(), ...JSON.parse(kept()?.getItem(key) ?? '{}')})

  return {
    only,
    get state() {
      return read()
    },
    set(change) {
      const before = read()
      current = {...before, ...change}
      const lasting = Object.entries(current).filter(([field]) => !passing.includes(field as keyof State))
      kept()?.setItem(key, JSON.stringify(Object.fromEntries(lasting)))
      listeners.tell(current, before)
    },
    onChange: listeners.add,
    redraw: () => listeners.tell(read(), read()),
    controls,
    describe: () =>
      Object.entries(shown?.(read()) ?? read())
        .filter(([, value]) => value !== null && value !== '')
        .map(([field, value]) => `${field}: ${value}`)
        .join(', '),
  }
}
