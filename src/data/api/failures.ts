import {error, errorText, trace, warn} from '#/core/logger/logger'
import {watchSignOut} from '#/data/session/currentUser'

type Log = typeof error

/** A question whose listener leaves before it is answered is refused or dropped: that is no failure to look into. */
function reporterOf(name: string, log: Log) {
  const hasLeft = watchSignOut()
  return (failure: unknown) => (hasLeft() ? trace(`${name}: the listener has left`) : log(name, {error: errorText(failure)}))
}

/** What `call` gives; when it fails, a log line under the caller's name, and the fallback. */
export async function withFallback<Value, Fallback>(name: string, fallback: Fallback, call: () => Promise<Value>, log: Log = warn): Promise<Value | Fallback> {
  const report = reporterOf(name, log)
  try {
    return await call()
  } catch (failure) {
    report(failure)
    return fallback
  }
}

/** Logs a failure under the caller's name and passes it on. */
export async function logged<Value>(name: string, call: Promise<Value>, log: Log = error): Promise<Value> {
  const report = reporterOf(name, log)
  try {
    return await call
  } catch (failure) {
    report(failure)
    throw failure
  }
}
