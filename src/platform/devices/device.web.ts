import {createListeners} from '../listeners'
import type {Control, Device} from './contract'

type Description<State extends object> = {
  initial(): State
  transient?: (keyof State)[] // reset when the phone restarts
  outlivesPhone?: boolean // a separate device, which keeps its state while the application is closed
  only?: 'ios' | 'android'
  shown?(state: State): object // the values that the panel shows; by default the whole state
  controls(): Control[]
}

// In the panel's iframe, devices keep their state when the phone restarts.
const isInFrame = () => typeof location !== 'undefined' && new URLSearchParams(location.search).get('devices') === 'phone'

export function createDevice<State extends object>(name: string, description: Description<State>): Device<State> {
  const {initial, transient = [], outlivesPhone = false, only, shown, controls} = description
  const key = `device-${name}`
  const storage = () => (typeof sessionStorage !== 'undefined' && (outlivesPhone || isInFrame()) ? sessionStorage : null)
  const listeners = createListeners<[state: State, before: State]>()
  let current: State | undefined
  const read = (): State => (current ??= {...initial(), ...JSON.parse(storage()?.getItem(key) ?? '{}')})

  return {
    only,
    get state() {
      return read()
    },
    set(change) {
      const before = read()
      current = {...before, ...change}
      const persistent = Object.entries(current).filter(([field]) => !transient.includes(field as keyof State))
      storage()?.setItem(key, JSON.stringify(Object.fromEntries(persistent)))
      listeners.notify(current, before)
    },
    onChange: listeners.add,
    rerender: () => listeners.notify(read(), read()),
    controls,
    describe: () =>
      Object.entries(shown?.(read()) ?? read())
        .filter(([, value]) => value !== null && value !== '')
        .map(([field, value]) => `${field}: ${value}`)
        .join(', '),
  }
}
