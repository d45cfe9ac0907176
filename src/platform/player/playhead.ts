import type {MovedBy} from './contract'

// Tells why the player's position has changed: it has played, the application has seeked, or the user has moved it from outside, with the lock
// screen, a headset or a car. The native players don't report that.

/** The player was at `position` at the time `at`. */
export type Playhead = {
  position: number // s
  at: number // ms
  /** It has been playing since then. */
  isRunning: boolean
  /** Set while a seek of the application is under way, from here to `position`. iOS still reports the old time then. */
  seekFrom?: number
}

/** `previous`: the button in cars and on headsets, which Android answers by starting over. */
export type Move = {by: MovedBy | 'previous'; from: number; to: number}

type System = 'ios' | 'android'

const TOLERANCE_SECONDS = 3
/** The skip buttons outside the application. Several presses can arrive as one jump. */
const SKIPS = {ios: [10], android: [30, 15, 10]}
const MOST_PRESSES = 10
const EXACT_SECONDS = 0.1
/** A shorter jump counts as a skip, even if it matches no button: the player may have played a little in between. */
const LONGEST_PRESS_SECONDS = 30

function isSkip(seconds: number, os: System): boolean {
  if (Math.abs(seconds) <= LONGEST_PRESS_SECONDS) return true
  return SKIPS[os].some(skip => {
    const presses = Math.round(seconds / skip)
    return Math.abs(presses) <= MOST_PRESSES && Math.abs(seconds - presses * skip) <= EXACT_SECONDS
  })
}

const isStartOver = (from: number, to: number, os: System) => os === 'android' && from > 15 && to < 1.5

/** Returns the new playhead, and the move that explains it, if any. A move by the application is its own seek, which has arrived. */
export function follow(playhead: Playhead, now: {position: number; at: number; speed: number}, os: System): [Playhead, Move?] {
  const {position, isRunning, seekFrom} = playhead
  const next: Playhead = {position: now.position, at: now.at, isRunning}
  const played = isRunning ? ((now.at - playhead.at) / 1000) * now.speed : 0
  const hasPlayedFrom = (place: number, tolerance = 1) => now.position > place - tolerance && now.position < place + played + TOLERANCE_SECONDS

  if (seekFrom === undefined) {
    if (hasPlayedFrom(position)) return [next]
    const by = isStartOver(position, now.position, os) ? 'previous' : isSkip(now.position - position, os) ? 'skip' : 'choice'
    return [next, {by, from: position, to: now.position}]
  }
  if (hasPlayedFrom(position, TOLERANCE_SECONDS)) return [next, {by: 'app', from: seekFrom, to: position}]
  if (hasPlayedFrom(seekFrom)) return [playhead]
  // A press during the seek has skipped from the old position. The user means the new one.
  const seconds = now.position - seekFrom
  return [next, isSkip(seconds, os) ? {by: 'skip', from: position, to: position + seconds} : {by: 'choice', from: position, to: now.position}]
}
