import {isEpisodeComplete, type Place, timeOf} from '#/data/content/progress'
import {serverNow} from '#/platform/clock/clock'
import {getPosition} from '#/playback/player/calculations'
import type {LastSave} from '#/playback/player/progress/lastSave'
import {type LoadedFrom, readMark} from './mark'

// A receiver plays on without this phone, and can be paused for days. Does it continue the user's newest position, or does it hold an old one?
//
// It continues it if it was loaded from there, or if the last save came from there and it is not behind. This phone remembers where its own last save
// came from. Other devices don't tell. Theirs can have come from the receiver if it lies on its way: behind the last point that this phone knows,
// and no further back than the receiver can have played since.
//
// A receiver with an old position is moved to the newest one when the user next plays, skips or casts.

/** Smaller differences come from rounding. */
const TOLERANCE_SECONDS = 3
/** A save can take this long to reach the server, and playing for less than this is not saved. */
const DELAY_SECONDS = 10

type OnReceiver = {episodeID: string; mark?: string; seen: LoadedFrom | null; second: number; duration: number; speed: number}

/** The server dates a position a little later than the phone that has saved it, and rounds up the end of an episode. */
const isSame = (one: Place, other: Place) => one.percentageCompleted === other.percentageCompleted || (isEpisodeComplete(one) && isEpisodeComplete(other))

export function continuesNewest({episodeID, mark, seen, second, duration, speed}: OnReceiver, newest: Place | null, lastSave: LastSave | null): boolean {
  if (!newest) return true
  const secondOf = ({percentageCompleted}: Place) => getPosition(percentageCompleted ?? 0, duration)
  const savedAt = timeOf(lastSave?.episodeID === episodeID && isSame(newest, lastSave) ? lastSave : newest)
  const savedSecond = secondOf(newest)
  const loaded = readMark(mark)
  const isFromThere = lastSave?.mark === mark
  // The user has listened on this phone since.
  if (lastSave && !isFromThere && timeOf(lastSave) >= savedAt && timeOf(lastSave) > loaded.at) return false

  // A finished episode starts over.
  const start = isEpisodeComplete(newest) ? 0 : savedSecond
  if (savedAt <= loaded.at && Math.abs(loaded.second - start) <= DELAY_SECONDS) return true
  if (second < savedSecond - TOLERANCE_SECONDS) return false
  if (lastSave && timeOf(lastSave) >= savedAt) return isFromThere
  const known = lastSave && isFromThere ? secondOf(lastSave) : seen && seen.at <= savedAt ? seen.second : loaded.second
  const playedSeconds = (speed * (serverNow() - savedAt)) / 1000
  return savedSecond >= known - TOLERANCE_SECONDS && second <= savedSecond + playedSeconds + DELAY_SECONDS
}
