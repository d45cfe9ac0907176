import type {Action, Reducer} from 'redux'

// Whose a slice is decides what the next listener finds in it.

export const FORGET_LISTENER = 'FORGET_LISTENER'
/** Somebody else will use the phone: whatever was the listener's goes back to its start. */
type ForgetListener = {type: typeof FORGET_LISTENER}

type Change<State, Change extends Action> = (state: State | undefined, action: Change) => State
type OwnedReducer<State, Change extends Action> = Reducer<State, Change | ForgetListener> & {owner: 'listener' | 'device'}

const START = {type: '@@START'}

/** The slice is the listener's, except for the fields named, which are the device's. */
export function clearedOnSignOut<State extends object, Kind extends Action>(
  reduce: Change<State, Kind>,
  ...ofTheDevice: (keyof State)[]
): OwnedReducer<State, Kind> {
  const forget = (state: State) => {
    const next = {...reduce(undefined, START as never)}
    for (const field of ofTheDevice) next[field] = state[field]
    return next
  }
  const owned = (state: State | undefined, action: Kind | ForgetListener) =>
    state && action.type === FORGET_LISTENER ? forget(state) : reduce(state, action as Kind)
  return Object.assign(owned, {owner: 'listener'} as const)
}

/** The slice stays, whoever listens. */
export const keptOnDevice = <State, Kind extends Action>(reduce: Change<State, Kind>): OwnedReducer<State, Kind> =>
  Object.assign((state: State | undefined, action: Kind | ForgetListener) => reduce(state, action as Kind), {owner: 'device'} as const)
