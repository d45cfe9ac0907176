import type {Action, Reducer} from 'redux'

// Wrappers for reducers that decide what happens to a slice on sign-out.

/** Resets everything that belongs to the user. */
export const FORGET_USER = 'FORGET_USER'
type ForgetUser = {type: typeof FORGET_USER}

type SliceReducer<State, Kind extends Action> = (state: State | undefined, action: Kind) => State
type OwnedReducer<State, Kind extends Action> = Reducer<State, Kind | ForgetUser> & {owner: 'user' | 'device'}

const INIT = {type: '@@START'}

/** The slice is reset on sign-out, except for the given fields. */
export function clearedOnSignOut<State extends object, Kind extends Action>(
  reducer: SliceReducer<State, Kind>,
  ...deviceFields: (keyof State)[]
): OwnedReducer<State, Kind> {
  const reset = (state: State) => {
    const next = {...reducer(undefined, INIT as never)}
    for (const field of deviceFields) next[field] = state[field]
    return next
  }
  const owned = (state: State | undefined, action: Kind | ForgetUser) => (state && action.type === FORGET_USER ? reset(state) : reducer(state, action as Kind))
  return Object.assign(owned, {owner: 'user'} as const)
}

/** The slice does not change on sign-out. */
export const keptOnDevice = <State, Kind extends Action>(reducer: SliceReducer<State, Kind>): OwnedReducer<State, Kind> =>
  Object.assign((state: State | undefined, action: Kind | ForgetUser) => reducer(state, action as Kind), {owner: 'device'} as const)
