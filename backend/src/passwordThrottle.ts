// Slows down password guessing with an exponential backoff. A user who mistypes never notices.

const FREE_ATTEMPTS = 10
const MAX_WAIT = 15 * 60_000
const MAX_KEYS = 10_000

type Attempts = {count: number; waitUntil: number}
const attempts = new Map<string, Attempts>()

/**
 * Whether another password may be tried now. An attempt counts as failed until `clearAttempts` is called, so parallel requests gain nothing.
 * The key contains the caller's address too: an attacker can't lock the owner out of an account.
 */
export function mayAttempt(key: string, now = Date.now()): boolean {
  const {count = 0, waitUntil = 0} = attempts.get(key) ?? {}
  if (waitUntil > now) return false
  const wait = count < FREE_ATTEMPTS ? 0 : Math.min(1000 * 2 ** (count - FREE_ATTEMPTS), MAX_WAIT)
  attempts.delete(key) // moves the key to the end, so that the oldest comes first
  attempts.set(key, {count: count + 1, waitUntil: now + wait})
  const [oldest] = attempts.keys()
  if (attempts.size > MAX_KEYS && oldest !== undefined) attempts.delete(oldest)
  return true
}

export const clearAttempts = (key: string) => void attempts.delete(key)
export const clearAllAttempts = () => attempts.clear()
