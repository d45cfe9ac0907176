import {COMPLETE_PERCENTAGE, isEpisodeComplete, type Place, timeOf} from '#/data/content/progress'
import {serverNow} from '#/platform/clock/clock'
import {getPosition} from '#/playback/player/calculations'
import type {LastSave} from '#/playback/player/progress/lastSave'
import {readMark} from './mark'

// A receiver plays on without this phone, and can be paused for days. Does it continue the user's newest position, or does it hold an old one?
//
// It continues it if the last save came from there and it is not behind, or if it was loaded from there since. A receiver with an old position is
// moved to the newest one when the user next plays, skips or casts.
//
// This phone remembers where its own last save came from. Other devices don't tell: theirs has come from the receiver if that was on its way there.

/** Smaller differences come from rounding. */
const TOLERANCE_SECONDS = 3
/** A save can take this long to reach the server, and playing for less than this is not saved. */
const DELAY_MS = 5000
const FINISHED_AGAIN_MS = 30_000

/** `stoodStillMs`: for how long it is known to be paused. */
type OnReceiver = {episodeID: string; mark?: string; second: number; duration: number; speed: number; stoodStillMs: number}

/** The server dates a position later than the phone that has saved it, and rounds up the end of an episode. An episode can be finished twice. */
const isSame = (one: Place, other: Place) =>
  isEpisodeComplete(one)
    ? isEpisodeComplete(other) && Math.abs(timeOf(one) - timeOf(other)) < FINISHED_AGAIN_MS
    : one.percentageCompleted === other.percentageCompleted

export function continuesNewest(
  {episodeID, mark, second, duration, speed, stoodStillMs}: OnReceiver,
  newest: Place | null,
  lastSave: LastSave | null,
): boolean {
  const loaded = readMark(mark)
  const isFromThere = lastSave?.mark === mark
  const isSameEpisode = lastSave?.episodeID === episodeID
  const isOwnSave = newest !== null && isSameEpisode && (isSame(newest, lastSave) || timeOf(lastSave) >= timeOf(newest))
  const savedAt = timeOf((isOwnSave ? lastSave : newest) ?? {})
  // The user has listened on this phone since.
  if (lastSave?.mark === null && timeOf(lastSave) > (isSameEpisode ? loaded.at : Math.max(savedAt, loaded.at))) return false
  if (!newest) return true

  const secondOf = ({percentageCompleted}: Place) => getPosition(percentageCompleted ?? 0, duration)
  const savedSecond = secondOf(isOwnSave ? lastSave : newest)
  // From there on, the end is saved.
  const lastSecond = secondOf({percentageCompleted: COMPLETE_PERCENTAGE})
  const isBehind = second < Math.min(savedSecond, lastSecond) - TOLERANCE_SECONDS
  if (isOwnSave) return isFromThere ? !isBehind : savedAt <= loaded.knownAt
  if (savedAt <= loaded.at) return savedAt <= loaded.knownAt + (isFromThere ? 0 : DELAY_MS)

  const hasPassed = !lastSave || !isFromThere || secondOf(lastSave) <= savedSecond + TOLERANCE_SECONDS
  const playedSeconds = (speed * Math.max(serverNow() - stoodStillMs - savedAt + DELAY_MS, DELAY_MS)) / 1000
  return !isBehind && hasPassed && second <= savedSecond + playedSeconds
}
