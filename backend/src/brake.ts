// Guessing a password gets slow; a listener who mistypes never notices.

/** So many wrong ones in a row cost nothing. */
const FREE_ATTEMPTS = 10
const LONGEST_WAIT = 15 * 60_000
const KEPT = 10_000

type Attempts = {count: number; waitUntil: number}
const attempts = new Map<string, Attempts>()

/**
 * Whether another password may be tried now. It counts as wrong until `passed` is called, so that many at once gain nothing. The key
 * names the guesser too: nobody locks out an account from elsewhere.
 */
export function mayTry(key: string, now = Date.now()): boolean {
  const {count = 0, waitUntil = 0} = attempts.get(key) ?? {}
  if (waitUntil > now) return false
  const wait = count < FREE_ATTEMPTS ? 0 : Math.min(1000 * 2 ** (count - FREE_ATTEMPTS), LONGEST_WAIT)
  attempts.delete(key) // the latest stand last
  attempts.set(key, {count: count + 1, waitUntil: now + wait})
  const [oldest] = attempts.keys()
  if (attempts.size > KEPT && oldest !== undefined) attempts.delete(oldest)
  return true
}

export const passed = (key: string) => void attempts.delete(key)
export const releaseBrake = () => attempts.clear()
