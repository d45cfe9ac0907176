import {errorText, warn} from '#/core/logger/logger'
import {timeout} from '#/core/timeout'
import type {AppDispatch} from '#/data/store/rootReducer'

// What goes with the listener beyond slices and stored keys. Each feature says it for itself: whoever changes the listener knows no feature.

type Leaving = {
  /** Names the feature in the log. */
  name: string
  /** Tells the server what it has to know. This begins while the session still holds; without one it is left out. */
  save?(dispatch: AppDispatch): unknown
  /** Stops what runs for the listener, right after every `save` has begun. It must not need the server. */
  end?(dispatch: AppDispatch): unknown
  /** Empties what is kept outside the store, once no screen of the listener stands that could fill it again. */
  forget?(dispatch: AppDispatch): unknown
}

/** Nobody waits longer for any of the three. */
const LIMIT_MS = 2000
const leaving: Leaving[] = []

export function onSignOut(work: Leaving) {
  leaving.push(work)
}

/** A place for what this run keeps outside the store. The listener's is as new for the next one, the device's stays. */
export function moduleState<Value>(owner: 'user' | 'device', start: () => Value): {value: Value} {
  const place = {value: start()}
  const forget = () => {
    place.value = start()
  }
  if (owner === 'user') onSignOut({name: 'moduleState', forget})
  return place
}

/** A feature that is out of order keeps nobody signed in, and no other feature from its turn. */
export function runSignOutHooks(step: 'save' | 'end' | 'forget', dispatch: AppDispatch): Promise<unknown> {
  const attempts = leaving.map(async work => {
    try {
      await work[step]?.(dispatch)
    } catch (failure) {
      warn(`onSignOut: ${work.name}, ${step}`, {error: errorText(failure)})
    }
  })
  return timeout({callback: () => Promise.all(attempts), timeoutValue: LIMIT_MS, name: `onSignOut: ${step}`})
}
