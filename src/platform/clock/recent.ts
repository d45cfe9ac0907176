import {hasPassed} from '#/platform/clock/clock'

const START_MS = 10_000

/** Whether what was answered at this `Date.now()` still serves: several places want to know the same while the application starts, and one question is enough. */
export const isRecent = (answeredAt: number): boolean => !hasPassed(START_MS, answeredAt)
