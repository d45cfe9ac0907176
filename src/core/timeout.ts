import {trace} from '#/core/logger/logger'
import {timer} from '#/platform/timer/timer'

export const TIMEOUT_ERROR = 'TIMEOUT'

// Milliseconds
export const SET_LISTENING_HISTORY_TIMEOUT = 5000
export const FETCH_EPISODE_TIMEOUT = 3000
export const REACHABILITY_TIMEOUT = 3000
export const OFFLINE_BUFFER_TIMEOUT = 5000

const PATIENCE_MS = 30_000

/** Fails as a lost network does when there is no answer. Some phones would wait for ever, and with them a screen that nobody can leave meanwhile. */
export function inTime<Answer>(answer: Promise<Answer>): Promise<Answer> {
  return new Promise((resolve, reject) => {
    const patience = timer.setTimeout(() => reject({code: 'NetworkError', message: 'There was no answer'}), PATIENCE_MS)
    answer.then(resolve, reject).finally(() => timer.clearTimeout(patience))
  })
}

type TimedCall<Result, Parameters> = {
  timeoutValue: number
  /** Names the call in the log; its own name when absent. */
  name?: string
} & (
  | {callback: () => Promise<Result>; callbackParameters?: undefined}
  | {callback: (parameters: Parameters) => Promise<Result>; callbackParameters: Parameters}
)

/** Completes with the call's result, with "TIMEOUT", or with the message of the call's failure. It never rejects, and a late call runs on unheard. */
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
