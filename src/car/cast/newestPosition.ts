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
const DELAY_SECONDS = 10

type OnReceiver = {episodeID: string; mark?: string; second: number; duration: number; speed: number}

/** The server dates a position a little later than the phone that has saved it, and rounds up the end of an episode. */
const isSame = (one: Place, other: Place) => one.percentageCompleted === other.percentageCompleted || (isEpisodeComplete(one) && isEpisodeComplete(other))

export function continuesNewest({episodeID, mark, second, duration, speed}: OnReceiver, newest: Place | null, lastSave: LastSave | null): boolean {
  const secondOf = ({percentageCompleted}: Place) => getPosition(percentageCompleted ?? 0, duration)
  const loaded = readMark(mark)
  const isFromThere = lastSave?.mark === mark
  const isOwnSave = newest !== null && lastSave?.episodeID === episodeID && (isSame(newest, lastSave) || timeOf(lastSave) > timeOf(newest))
  const place = isOwnSave ? lastSave : newest
  const savedAt = timeOf(place ?? {})
  // The user has listened on this phone since, maybe to another episode.
  if (lastSave && !isFromThere && timeOf(lastSave) > Math.max(savedAt, loaded.at)) return false
  if (!place) return true

  const isFinished = isEpisodeComplete(place)
  // From there on, the end is saved.
  const lastSecond = secondOf({percentageCompleted: COMPLETE_PERCENTAGE})
  const isBehind = second < Math.min(secondOf(place), lastSecond) - TOLERANCE_SECONDS
  // A finished episode starts over.
  if (isOwnSave) return isFromThere && (loaded.at >= savedAt || isFinished || !isBehind)
  if (loaded.at >= savedAt) return Math.abs(loaded.second - (isFinished ? 0 : secondOf(place))) <= DELAY_SECONDS
  const passedSecond = lastSave && isFromThere ? secondOf(lastSave) : loaded.second
  const playedSeconds = (speed * (serverNow() - savedAt)) / 1000
  return !isBehind && secondOf(place) >= passedSecond - TOLERANCE_SECONDS && second <= secondOf(place) + playedSeconds + DELAY_SECONDS
}
