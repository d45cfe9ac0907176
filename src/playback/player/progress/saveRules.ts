import {isEpisodeComplete, type Place, timeOf} from '#/data/content/progress'
import {moduleState} from '#/data/session/signOutHooks'
import {hasPassed, serverDate, serverNow} from '#/platform/clock/clock'
import {getPosition} from '../calculations'

// Decides whether the player's position is saved, and with which date. The server keeps the newest position of all devices, so a second of playback
// at an old position must not replace an hour that was played on another device.
//
// Playback continues from a base: the newest known position of all devices. When playing or skipping starts, the server is asked for a newer one.
//
// - While there is no response, the position is saved provisionally: with the date of its base, so that any newer one of another device wins.
// - After the response, it is saved with the current date: at once after a skip, otherwise after ten seconds of playback.
// - If the request fails, such as offline, only ten seconds of playback count. A skip stays provisional.
// - A position that the user has chosen, such as by dragging the progress bar, always counts at once. It is the new base.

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
  /** Played before the last pause, each time too briefly to count. These add up as long as the server has no newer position. */
  earlierSeconds: 0,
  skips: [] as Skip[],
  hasUnsavedChange: false,
  /** The last save was provisional. */
  isProvisional: false,
  /** The last position saved on this device, or a newer one from another device. */
  saved: base,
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

/** For a base where the user is now: each further second counts. */
const startRunHere = (base: Place, change: Partial<ReturnType<typeof createRun>>) =>
  startRun(base, {hasArrived: true, playedSeconds: COUNTS_AFTER_SECONDS, ...change})

// ---- The base

export const getBase = () => current.value.base

export const getSavedPlace = () => current.value.saved

/** Call when another episode is being loaded, or the player is empty. */
export const clearBase = () => startRun(null)

/** Call when an episode has been loaded. `base` is null if it has not been played on any device. */
export function setBase(base: Place | null, {confirmedAt = Number.NEGATIVE_INFINITY, hasArrived = false} = {}) {
  // The user may have skipped while it was loading.
  const {hasUnsavedChange, skips} = current.value
  startRun(base, {hasArrived, hasUnsavedChange, isConfirmed: !hasPassed(SHORT_PAUSE_MS, confirmedAt), skips, movedAt: confirmedAt})
}

/** Call when a receiver has continued from the last save without this phone: the user is there. `seconds`: what it has played since. */
export function joinReceiver(seconds: number) {
  const {hasUnsavedChange, saved, skips} = current.value
  const run = {hasArrived: true, playedSeconds: COUNTS_AFTER_SECONDS, skips, movedAt: Date.now()}
  startRun(saved, {...run, hasUnsavedChange: hasUnsavedChange || seconds >= COUNTS_AFTER_SECONDS})
}

/** Call when the device that plays is not where the user is, such as a receiver that was paused days ago: the next play or skip continues from here. */
export const stayAt = (percentageCompleted: number) => startRun({...current.value.base, percentageCompleted}, {saved: current.value.saved})

/** Call when the user has chosen this position here, such as by dragging the progress bar: no other device can have a newer one. */
export const chooseBase = (percentageCompleted: number) =>
  startRunHere({percentageCompleted, updatedAt: serverDate()}, {isConfirmed: true, hasUnsavedChange: true, movedAt: Date.now()})

/** True once the player is at the base, or has moved on from there. */
export const hasArrivedAtBase = () => current.value.hasArrived

/** What the user has skipped since the base changed. */
export const getSkippedSeconds = (): number => current.value.skips.reduce((sum, {seconds}) => sum + seconds, 0)

/** Returns the second to seek to: the base, plus what has been skipped since. A finished episode starts over. */
export function arriveAtBase(duration: number): number {
  const run = current.value
  run.hasArrived = true
  const percentage = run.base?.percentageCompleted ?? 0
  const start = isEpisodeComplete({percentageCompleted: percentage}) ? 0 : getPosition(percentage, duration)
  return Math.min(Math.max(start + getSkippedSeconds(), 0), duration)
}

// ---- Asking the server

export const isCheckPending = () => current.value.check !== null

/** True if the server should be asked again as soon as it can be reached. */
export const hasCheckFailed = () => !isCheckPending() && !current.value.isConfirmed

/**
 * Call before the request for a newer position, and the returned function with its result: null if there is none, undefined if the request failed.
 * That function returns false if the request failed, or if the base has changed meanwhile.
 */
export function beginCheck(): (newer: Place | null | undefined) => boolean {
  const run = current.value
  const check = {}
  Object.assign(run, {check, isConfirmed: false})
  return newer => {
    if (current.value !== run) return false
    if (newer) {
      // What the user has skipped since then is relative to the newer position. An episode that was finished there starts over, and stays finished.
      const skips = isEpisodeComplete(newer) ? [] : run.skips.filter(({at}) => at > timeOf(newer))
      startRun(newer, {isConfirmed: true, skips, hasUnsavedChange: skips.length > 0, movedAt: Date.now()})
      return true
    }
    const isConfirmed = newer === null
    if (run.check !== check) return isConfirmed // a later check is still pending
    Object.assign(run, {check: null, isConfirmed, hasUnsavedChange: run.hasUnsavedChange || (isConfirmed && run.isProvisional)})
    return isConfirmed
  }
}

// ---- Playing and skipping. These functions return true if the server has to be asked for a newer position.

/** Returns true if the player has stood still for longer than `pauseMs`, so that the user may have played on another device. */
function noteMovement(pauseMs: number): boolean {
  const run = current.value
  const wasPaused = hasPassed(pauseMs, run.movedAt)
  run.movedAt = Date.now()
  if (!wasPaused) return false
  if (run.playedSeconds < COUNTS_AFTER_SECONDS) {
    run.earlierSeconds += run.playedSeconds
    run.playedSeconds = 0
  } else if (!run.hasUnsavedChange && !(run.isProvisional && run.check !== null)) {
    // Everything is saved, so playback has to last ten seconds again before it counts.
    run.playedSeconds = 0
  }
  return true
}

/** Call when playback starts, on the phone or a receiver. */
export const noteStart = (): boolean => noteMovement(SHORT_PAUSE_MS) || hasCheckFailed()

/** Call while playing, with the seconds since the last call. */
export function notePlayed(seconds: number): boolean {
  const run = current.value
  // A difference that cannot have been played is a seek from outside the app, such as with a receiver's remote control.
  const maxSeconds = COUNTS_AFTER_SECONDS + (2 * (Date.now() - run.movedAt)) / 1000
  // At half speed a second takes two. A receiver also plays on while the phone sleeps.
  const wasPaused = noteMovement(LONGEST_STALL_MS + 2000 * Math.abs(seconds))
  if (seconds > 0 && seconds < maxSeconds) run.playedSeconds += seconds
  run.hasUnsavedChange = true
  return wasPaused
}

export function noteSkip(seconds: number): boolean {
  const run = current.value
  run.skips.push({seconds, at: serverNow()})
  run.hasUnsavedChange = true
  return noteMovement(SHORT_PAUSE_MS) || hasCheckFailed()
}

// ---- Saving

/** A provisional position is only stored on this device, until it is known whether another device has a newer one than its base. */
type SaveDate = {updatedAt: string | null; isProvisional: boolean; base?: Place | null}

/** Returns the date with which the current position has to be saved, or null if there is nothing to save. */
export function getSaveDate(): SaveDate | null {
  const {base, check, earlierSeconds, hasUnsavedChange, isConfirmed, playedSeconds, skips} = current.value
  const isLongPlay = playedSeconds + (isConfirmed ? earlierSeconds : 0) >= COUNTS_AFTER_SECONDS
  // Without a base, no position can get lost: the first seconds of a new episode are saved too.
  const isWorthSaving = isLongPlay || skips.length > 0 || base === null
  if (!hasUnsavedChange || !isWorthSaving) return null
  const isProvisional = !isConfirmed && (check !== null || !isLongPlay)
  return isProvisional ? {updatedAt: base?.updatedAt ?? null, isProvisional, base} : {updatedAt: serverDate(), isProvisional}
}

/** Call when the position is saved, with the date from `getSaveDate`. */
export function noteSaved(percentageCompleted: number, {updatedAt, isProvisional}: SaveDate): void {
  const run = current.value
  if (isProvisional) Object.assign(run, {hasUnsavedChange: false, isProvisional, saved: {percentageCompleted, updatedAt}})
  else startRunHere({percentageCompleted, updatedAt}, {isConfirmed: run.isConfirmed, movedAt: run.movedAt})
}
