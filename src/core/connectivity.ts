import {defaultConfig} from '#/core/config/defaults'
import {errorText, trace} from '#/core/logger/logger'
import {network} from '#/platform/network/network'

const DEFAULT_ADDRESS = defaultConfig.ping_check.ipv4
const DEFAULT_TIMEOUT_MS = 1500
const DEFAULT_LIMIT_MS = 1100

type PingCheck = {
  ipv4?: string
  /** Milliseconds until the ping is given up. */
  timeout?: number
  /** A ping that takes this many milliseconds or more counts as offline. */
  limit?: number
  onSuccess?: () => void
  onFailure?: () => void
}

async function isFastEnough(ipv4: string, timeout: number, limit: number): Promise<boolean> {
  try {
    const ms = await network.ping(ipv4, timeout)
    trace(`[checkPing] Ping check : ${ms} at ${ipv4} with a ping timeout and interval of ${timeout}`)
    return ms < limit
  } catch (failure) {
    trace('[checkPing] checkPing error', errorText(failure))
    return false
  }
}

/** Pings the address, then calls `onSuccess` if the network is fast enough to count as online, otherwise `onFailure`. */
export async function checkPing(check: PingCheck): Promise<void> {
  const {ipv4 = DEFAULT_ADDRESS, timeout = DEFAULT_TIMEOUT_MS, limit = DEFAULT_LIMIT_MS, onSuccess, onFailure} = check
  if (await isFastEnough(ipv4, timeout, limit)) onSuccess?.()
  else onFailure?.()
}
