/**
 * The steps of media that end between two positions (seconds), as milliseconds. Every player reports time in a rhythm of its
 * own; listeners of the player count on one event for each step.
 */
export function stepsBetween(from: number, to: number, stepSeconds: number): number[] {
  const count = (position: number) => Math.floor(position / stepSeconds + 1e-6) // 0.6 / 0.2 is a little less than 3
  const first = count(from) + 1
  return Array.from({length: Math.max(0, count(to) - first + 1)}, (_, index) => Math.round((first + index) * stepSeconds * 1000))
}

/** Seconds of media for each time event. */
export const TIME_STEP_SECONDS = {android: 1, ios: 0.2}

/** How far the buttons skip, those of the lock screen too. The icons show it; the server's configuration may change it for the player. */
export const SKIP_SECONDS = {forward: 30, back: 15} as const
