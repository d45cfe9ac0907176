import {hasPassed} from '#/platform/clock/clock'

const STARTUP_MS = 10_000

/** Whether a response from this `Date.now()` can be reused: several callers need the same data during startup, and one request is enough. */
export const isRecent = (receivedAt: number): boolean => !hasPassed(STARTUP_MS, receivedAt)
