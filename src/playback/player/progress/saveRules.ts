import {isEpisodeComplete, type Place, timeOf} from '#/data/content/progress'
import {moduleState} from '#/data/session/signOutHooks'
import {hasPassed, serverDate, serverNow} from '#/platform/clock/clock'
import {getPosition} from '../calculations'

// Decides whether the player's position becomes the user's saved position, and with which date. The server keeps the newest position of all
// devices, so a second of playback at an old position must not replace an hour that was played on another device.
//
// Playback continues from a base: the newest known position of all devices. When playing or skipping starts, the server is asked for a newer one.
// Until it has answered, positions are saved with the date of their base, and only on this device. So a newer one of another device always wins.

/** Playing for less than this does not change the user's position on other devices. */
const COUNTS_AFTER_SECONDS = 10
/** After a pause this short, such as between two skips, the user cannot have played on another device. */
const SHORT_PAUSE_MS = 2000
/** A longer interruption is not just an empty buffer. */
const LONGEST_STALL_MS = 20_000

type Skip = {seconds: number; at: number}

/** What has happened in the loaded episode since its base changed. */
const createRun = (base: Place | null) => ({
  base,
  /** The server has no newer position than the base. */
  isConfirmed: false,
  /** The pending request for a newer position. */
  check: null as object | null,
  playedSeconds: 0,
  skips: [] as Skip[],
  hasUnsavedChange: false,
  /** The latest position is only stored on this device. */
  isStoredOnly: false,
  /** False until the player has seeked to the base. */
  hasArrived: false,
  /** When it last played or skipped, or the server last confirmed the base. From `Date.now()`, since the phone may sleep before the next play. */
  movedAt: Number.NEGATIVE_INFINITY,
})

/** Replaced whenever the base changes: responses to requests of an earlier run are then ignored. */
const current = moduleState('user', () => createRun(null))

const startRun = (base: Place | null, change: Partial<ReturnType<typeof createRun>> = {}) => {
  current.value = {...createRun(base), ...change}
}

// ---- The base

export const getBase = () => current.value.base

/** Call when another episode is being loaded, or the player is empty. */
export const clearBase = () => startRun(null)

/** Call when an episode has been loaded. `base` is null if it has not been played on any device. */
export function setBase(base: Place | null, {confirmedAt = Number.NEGATIVE_INFINITY} = {}) {
  // The user may have skipped while it was loading.
  const {hasUnsavedChange, skips} = current.value
  startRun(base, {hasUnsavedChange, isConfirmed: !hasPassed(SHORT_PAUSE_MS, confirmedAt), skips, movedAt: confirmedAt})
}

/** Call when the user has chosen this position here, such as by dragging the progress bar: no other device can have a newer one. */
export const chooseBase = (percentageCompleted: number) =>
  startRun(
    {percentageCompleted, updatedAt: serverDate()},
    {isConfirmed: true, playedSeconds: COUNTS_AFTER_SECONDS, hasUnsavedChange: true, hasArrived: true, movedAt: Date.now()},
  )

/** True once the player is at the base, or has moved on from there. */
export const hasArrivedAtBase = () => current.value.hasArrived

/** Returns the second to seek to: the base, plus what has been skipped since. A finished episode starts over. */
export function arriveAtBase(duration: number): number {
  const run = current.value
  run.hasArrived = true
  const percentage = run.base?.percentageCompleted ?? 0
  const start = isEpisodeComplete({percentageCompleted: percentage}) ? 0 : getPosition(percentage, duration)
  const skipped = run.skips.reduce((sum, {seconds}) => sum + seconds, 0)
  return Math.min(Math.max(start + skipped, 0), duration)
}

// ---- Asking the server

export const isCheckPending = () => current.value.check !== null

/** True if the server should be asked again as soon as it can be reached. */
export const hasCheckFailed = () => !isCheckPending() && !current.value.isConfirmed

/** Call before the request for a newer position. Call one of the returned functions with its result, unless `isCurrent()` is false by then. */
export function beginCheck() {
  const run = current.value
  const check = {}
  Object.assign(run, {check, isConfirmed: false})
  const end = (isConfirmed: boolean) => {
    // A later check is still pending.
    if (run.check !== check) return
    Object.assign(run, {check: null, isConfirmed, hasUnsavedChange: run.hasUnsavedChange || (isConfirmed && run.isStoredOnly)})
  }
  return {
    isCurrent: () => current.value === run,
    confirm: () => end(true),
    fail: () => end(false),
    /** The newer position becomes the base. What the user has skipped since then is relative to it. */
    follow(base: Place) {
      const skips = run.skips.filter(({at}) => at > timeOf(base))
      startRun(base, {isConfirmed: true, skips, hasUnsavedChange: skips.length > 0, movedAt: Date.now()})
    },
  }
}

// ---- Playing and skipping. These functions return true if the server has to be asked for a newer position.

function hasPausedFor(ms: number): boolean {
  const run = current.value
  if (!hasPassed(ms, run.movedAt)) return false
  // Several short plays only add up if no other device has played in between.
  const continues = run.check !== null || (run.isConfirmed && run.playedSeconds < COUNTS_AFTER_SECONDS)
  if (!continues) run.playedSeconds = 0
  return true
}

const isDueAfterPause = () => hasPausedFor(SHORT_PAUSE_MS) || hasCheckFailed()

/** Call when playback starts, on the phone or a receiver. */
export function notePlay(): boolean {
  const isDue = isDueAfterPause()
  current.value.movedAt = Date.now()
  return isDue
}

/** Call while playing, with the seconds since the last call. */
export function notePlayed(seconds: number): boolean {
  const run = current.value
  // At half speed a second takes two. A receiver also plays on while the phone sleeps.
  const isDue = hasPausedFor(LONGEST_STALL_MS + 2000 * Math.abs(seconds))
  // A difference that cannot have been played is a seek from outside the app, such as with a receiver's remote control.
  const maxSeconds = COUNTS_AFTER_SECONDS + (2 * (Date.now() - run.movedAt)) / 1000
  if (seconds > 0 && seconds < maxSeconds) run.playedSeconds += seconds
  Object.assign(run, {hasUnsavedChange: true, movedAt: Date.now()})
  return isDue
}

export function noteSkip(seconds: number): boolean {
  const run = current.value
  const isDue = isDueAfterPause()
  run.skips.push({seconds, at: serverNow()})
  Object.assign(run, {hasUnsavedChange: true, movedAt: Date.now()})
  return isDue
}

// ---- Saving

/**
 * `isFinal` is false for a position that is only stored on this device, until it is known whether another device has a newer one than its base.
 */
export type SaveDate = {updatedAt: string | null; isFinal: boolean; base?: Place | null}

/** Returns the date with which the current position has to be saved, or null if there is nothing to save. */
export function getSaveDate(): SaveDate | null {
  const {base, check, hasUnsavedChange, isConfirmed, playedSeconds, skips} = current.value
  const isLongPlay = playedSeconds >= COUNTS_AFTER_SECONDS
  if (!hasUnsavedChange || !(isLongPlay || skips.length > 0 || base === null)) return null
  // Offline, only longer playback counts.
  const isFinal = isConfirmed || (isLongPlay && !check)
  return isFinal ? {updatedAt: serverDate(), isFinal} : {updatedAt: base?.updatedAt ?? null, isFinal, base}
}

export function noteSaved(percentageCompleted: number, {updatedAt, isFinal}: SaveDate): void {
  const run = current.value
  if (!isFinal) Object.assign(run, {hasUnsavedChange: false, isStoredOnly: true})
  // The user is here now, so each further second counts.
  else startRun({percentageCompleted, updatedAt}, {isConfirmed: run.isConfirmed, playedSeconds: COUNTS_AFTER_SECONDS, hasArrived: true, movedAt: run.movedAt})
}
