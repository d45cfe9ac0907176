/** Milliseconds between the downloads of a batch. */
export const THROTTLE_INTERVAL = 5000
/** Fallback timeout, in milliseconds per episode, after which the list is read again however the batch ended. */
export const THROTTLE_SAFETY_INTERVAL = 10_000

type ThrottleStep = {start?: string; waiting: string[]; isOver: boolean}

/** Returns the next step of a batch. An episode that may not start ends the batch, including the episodes after it. */
export function throttleStep([next, ...waiting]: readonly string[], stopAllDownloads?: boolean): ThrottleStep {
  const mayStart = Boolean(next) && stopAllDownloads === false
  return {...(mayStart && {start: next}), waiting, isOver: !mayStart || waiting.length === 0}
}
