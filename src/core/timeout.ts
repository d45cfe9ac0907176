import {trace} from '#/core/logger/logger'
import {timer} from '#/platform/timer/timer'

export const TIMEOUT_ERROR = 'TIMEOUT'

// Milliseconds
export const SET_LISTENING_HISTORY_TIMEOUT = 5000
export const FETCH_EPISODE_TIMEOUT = 3000
export const REACHABILITY_TIMEOUT = 3000
export const OFFLINE_BUFFER_TIMEOUT = 5000

const REQUEST_TIMEOUT_MS = 30_000

/** Rejects with a network error after a timeout. Some phones never report a lost connection, and the user could not leave a screen that waits for it. */
export function withTimeout<Result>(promise: Promise<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    const id = timer.setTimeout(() => reject({code: 'NetworkError', message: 'There was no answer'}), REQUEST_TIMEOUT_MS)
    promise.then(resolve, reject).finally(() => timer.clearTimeout(id))
  })
}

type TimedCall<Result, Parameters> = {
  timeoutValue: number
  /** For the log; defaults to the function's name. */
  name?: string
} & (
  | {callback: () => Promise<Result>; callbackParameters?: undefined}
  | {callback: (parameters: Parameters) => Promise<Result>; callbackParameters: Parameters}
)

/** Resolves with the result, with "TIMEOUT", or with the error message; never rejects. After a timeout the call keeps running, but its result is ignored. */
export async function timeout<Result, Parameters = undefined>(call: TimedCall<Result, Parameters>): Promise<Result | string> {
  let outcome: Result | string
  try {
    const started = call.callbackParameters === undefined ? (call.callback as () => Promise<Result>)() : call.callback(call.callbackParameters)
    outcome = await Promise.race([started, timer.wait(call.timeoutValue).then(() => TIMEOUT_ERROR)])
  } catch (failure) {
    outcome = (failure as {message?: string} | null)?.message || (failure as string)
  }
  if (outcome === TIMEOUT_ERROR) trace(`[TIMEOUT] - ${call.name ?? call.callback.name} timed out`)
  return outcome
}
