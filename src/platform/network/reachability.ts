import {latestOnly} from '#/platform/async/staleResponses'
import {hasPassed, steadyNow} from '../clock/clock'
import {createListeners} from '../listeners'
import {timer} from '../timer/timer'
import {request} from './request'

// Polls our own URLs. The internet counts as reachable while any of them responds.

const TIMEOUT_MS = 15_000
/** The next URL is tried when the previous one has failed, or has not responded for this long. */
const NEXT_URL_MS = 2000
const POLL_MS = {reachable: 60_000, lost: 5000}
/** Without a response for this long, the internet counts as lost. While reachable it is longer, because audio may load on a slow connection. */
const LOST_AFTER_MS = {reachable: 10_000, lost: 5000}
const LATE_MS = 2000
/** Throttles `recheckReachability`: requests that fail for other reasons often fail in a row. */
const RECHECK_AFTER_MS = 1000

let addresses: string[] = []
export const setAddresses = (own: string[]) => {
  addresses = own.filter(Boolean)
}

async function anyResponse([address, ...others]: string[]): Promise<void> {
  if (!address) throw new Error('No address answers')
  const response = request(address, TIMEOUT_MS)
  const isLate = new Promise<void>((_, reject) => void timer.setTimeout(reject, NEXT_URL_MS))
  await Promise.race([response, isLate]).catch(() => Promise.any([response, anyResponse(others)]))
}

/** Checks now whether any of our URLs responds. */
export const reach = (): Promise<boolean> =>
  anyResponse(addresses).then(
    () => true,
    () => false,
  )

// ---- State of the current connection

let isReachable: boolean | null = null
let isChecking = false
let checkedAt = 0
let checkTimer: number | undefined
/** Android pauses it in the background: there the next request is sent only while the internet is lost. */
let pollTimer: ReturnType<typeof setTimeout> | undefined
const checks = latestOnly()
const connections = latestOnly()
const results = createListeners()

function setReachable(value: boolean) {
  isChecking = false
  isReachable = value
  results.notify()
}

function clearTimers() {
  timer.clearTimeout(checkTimer)
  clearTimeout(pollTimer)
}

function check() {
  clearTimers()
  isChecking = true
  checkedAt = steadyNow()
  const isNewest = checks.begin()
  const isSameConnection = connections.watch()
  const lostAfterMs = isReachable ? LOST_AFTER_MS.reachable : LOST_AFTER_MS.lost
  const startedAt = Date.now()
  checkTimer = timer.setTimeout(() => {
    // If the timer is late, the application was suspended, and so was the request.
    if (!hasPassed(lostAfterMs + LATE_MS, startedAt)) setReachable(false)
    check()
  }, lostAfterMs)
  void reach().then(hasResponded => {
    // On a slow connection a response to an earlier check counts too.
    if (!isSameConnection() || !(hasResponded || isNewest())) return
    checks.end()
    clearTimers()
    if (hasResponded) pollTimer = setTimeout(check, POLL_MS.reachable)
    else checkTimer = timer.setTimeout(check, POLL_MS.lost)
    setReachable(hasResponded)
  })
}

/** `state` is null while unknown. */
export const reachability = {
  get state() {
    return isReachable
  },
  /** Called after each check, even if the result is unchanged. */
  onResult: results.add,
  check,
  /** Called when the device has another connection, or none. */
  restart(isConnected: boolean) {
    clearTimers()
    connections.end()
    checks.end()
    if (!isConnected || !isReachable) isReachable = null
    if (isConnected) check()
  },
}

/** Called when another request has failed or is slow: the internet may be lost since the last check. */
export function recheckReachability() {
  if (isReachable && !isChecking && steadyNow() - checkedAt >= RECHECK_AFTER_MS) check()
}
