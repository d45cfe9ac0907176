/** Milliseconds between the starts of a batch. */
export const THROTTLE_INTERVAL = 5000
/** However a batch ends, the list is read again after this many milliseconds for each episode. */
export const THROTTLE_SAFETY_INTERVAL = 10_000

type ThrottleStep = {start?: string; waiting: string[]; isOver: boolean}

/** The turn of a batch's next episode. One that may not start ends the batch, and with it the episodes behind it. */
export function throttleStep([next, ...waiting]: readonly string[], stopAllDownloads?: boolean): ThrottleStep {
  const mayStart = Boolean(next) && stopAllDownloads === false
  return {...(mayStart && {start: next}), waiting, isOver: !mayStart || waiting.length === 0}
}
