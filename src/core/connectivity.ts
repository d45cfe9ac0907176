import {defaultConfig} from '#/core/config/defaults'
import {errorText, trace} from '#/core/logger/logger'
import {network} from '#/platform/network/network'

const DEFAULT_ADDRESS = defaultConfig.ping_check.ipv4
const DEFAULT_TIMEOUT_MS = 1500
const DEFAULT_LIMIT_MS = 1100

type PingCheck = {
  ipv4?: string
  /** Milliseconds to wait for an answer. */
  timeout?: number
  /** An answer must take less than these milliseconds. */
  limit?: number
  onSuccess?: () => void
  onFailure?: () => void
}

async function answersInTime(ipv4: string, timeout: number, limit: number): Promise<boolean> {
  try {
    const ms = await network.ping(ipv4, timeout)
    trace(`[checkPing] Ping check : ${ms} at ${ipv4} with a ping timeout and interval of ${timeout}`)
    return ms < limit
  } catch (failure) {
    trace('[checkPing] checkPing error', errorText(failure))
    return false
  }
}

/** Calls exactly one of the two callbacks, by whether the network is fast enough to be called online. */
export async function checkPing(check: PingCheck): Promise<void> {
  const {ipv4 = DEFAULT_ADDRESS, timeout = DEFAULT_TIMEOUT_MS, limit = DEFAULT_LIMIT_MS, onSuccess, onFailure} = check
  if (await answersInTime(ipv4, timeout, limit)) onSuccess?.()
  else onFailure?.()
}
