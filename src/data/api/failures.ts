import {error, errorText, warn} from '#/core/logger/logger'

type Log = typeof error

/** What `call` gives; when it fails, a log line under the caller's name, and the fallback. */
export async function withFallback<Value, Fallback>(name: string, fallback: Fallback, call: () => Promise<Value>, log: Log = warn): Promise<Value | Fallback> {
  try {
    return await call()
  } catch (failure) {
    log(name, {error: errorText(failure)})
    return fallback
  }
}

/** Logs a failure under the caller's name and passes it on. */
export async function logged<Value>(name: string, call: Promise<Value>, log: Log = error): Promise<Value> {
  try {
    return await call
  } catch (failure) {
    log(name, {error: errorText(failure)})
    throw failure
  }
}
