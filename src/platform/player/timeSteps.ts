/**
 * Returns the time steps (in ms) that end between two positions (in s). Each player reports time at its own interval, but the application
 * expects exactly one event per step.
 */
export function stepsBetween(from: number, to: number, stepSeconds: number): number[] {
  const count = (position: number) => Math.floor(position / stepSeconds + 1e-6) // 0.6 / 0.2 is a little less than 3
  const first = count(from) + 1
  return Array.from({length: Math.max(0, count(to) - first + 1)}, (_, index) => Math.round((first + index) * stepSeconds * 1000))
}

/** Seconds of media for each time event. */
export const TIME_STEP_SECONDS = {android: 1, ios: 0.2}

/** How far the skip buttons seek, also on the lock screen, as shown on their icons. The server's configuration can override it for the player. */
export const SKIP_SECONDS = {forward: 30, back: 15} as const
