import {errorText, warn} from '#/core/logger/logger'
import {timeout} from '#/core/timeout'
import type {AppDispatch} from '#/data/store/rootReducer'

// What a sign-out has to do besides clearing store slices and stored keys. Each feature registers its own hook, so that the sign-out code
// doesn't depend on any feature.

type SignOutHook = {
  /** For the log. */
  name: string
  /** Sends unsaved data to the server. Starts while the session is still valid, and is skipped if it no longer is. */
  save?(dispatch: AppDispatch): unknown
  /** Stops what runs for the user, right after every `save` has started. Must not need the server. */
  end?(dispatch: AppDispatch): unknown
  /** Clears data outside the store, after the user's screens have unmounted and can no longer write to it. */
  forget?(dispatch: AppDispatch): unknown
}

/** Timeout for each of the three steps. */
const TIMEOUT_MS = 2000
const hooks: SignOutHook[] = []

/** Call it in the file that starts what has to end: a file is evaluated when it is first used, so a hook elsewhere may be missing. */
export function onSignOut(hook: SignOutHook) {
  hooks.push(hook)
}

/** In-memory state outside the store. State of the user is reset on sign-out, state of the device is not. */
export function moduleState<Value>(owner: 'user' | 'device', getInitialValue: () => Value): {value: Value} {
  const state = {value: getInitialValue()}
  const forget = () => {
    state.value = getInitialValue()
  }
  if (owner === 'user') onSignOut({name: 'moduleState', forget})
  return state
}

/** A hook that fails or hangs blocks neither the sign-out nor the other hooks. */
export function runSignOutHooks(step: 'save' | 'end' | 'forget', dispatch: AppDispatch): Promise<unknown> {
  const attempts = hooks.map(async hook => {
    try {
      await hook[step]?.(dispatch)
    } catch (failure) {
      warn(`onSignOut: ${hook.name}, ${step}`, {error: errorText(failure)})
    }
  })
  return timeout({callback: () => Promise.all(attempts), timeoutValue: TIMEOUT_MS, name: `onSignOut: ${step}`})
}
