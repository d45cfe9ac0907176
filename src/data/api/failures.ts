import {error, errorText, trace, warn} from '#/core/logger/logger'
import {watchSignOut} from '#/data/session/currentUser'

// Naming convention of this folder: `query…` functions reject when the request fails; `fetch…` functions log the error and return a fallback.

type Log = typeof error

/** Requests are expected to fail when the user signs out before the response, so that is not logged as an error. */
function createErrorLogger(name: string, log: Log) {
  const hasSignedOut = watchSignOut()
  return (failure: unknown) => (hasSignedOut() ? trace(`${name}: the user has signed out`) : log(name, {error: errorText(failure)}))
}

/** Returns the result of `call`. If it fails, logs the error under `name` and returns the fallback. */
export async function withFallback<Value, Fallback>(name: string, fallback: Fallback, call: () => Promise<Value>, log: Log = warn): Promise<Value | Fallback> {
  const logFailure = createErrorLogger(name, log)
  try {
    return await call()
  } catch (failure) {
    logFailure(failure)
    return fallback
  }
}

/** If `call` rejects, logs the error under `name` and rethrows it. */
export async function logged<Value>(name: string, call: Promise<Value>, log: Log = error): Promise<Value> {
  const logFailure = createErrorLogger(name, log)
  try {
    return await call
  } catch (failure) {
    logFailure(failure)
    throw failure
  }
}
