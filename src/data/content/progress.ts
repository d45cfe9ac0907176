import {correctedTime, serverNow} from '#/platform/clock/clock'
import type {Episode, ListeningHistory} from './records'

/** Listening percentage from which an episode counts as complete. */
export const COMPLETE_PERCENTAGE = 95
/** Listening percentage that counts as 100 in the player's heartbeats. */
export const COMPLETE_PERCENTAGE_FOR_HEARTBEAT = 99.5

/** The user's newest history entry for the episode. */
export const getEpisodeBookmark = (episode?: Partial<Episode> | null): ListeningHistory | null => episode?.listeningHistory?.items?.[0] ?? null

export const getEpisodeProgress = (episode?: Partial<Episode> | null): number => getEpisodeBookmark(episode)?.percentageCompleted ?? 0

/** The id of a user's history entry for an episode. */
export const getHistoryID = (userID: string | null | undefined, episodeID: string): string => `${userID}-${episodeID}`

export const isEntryOf = ({id}: ListeningHistory, userID: string | null | undefined): boolean => Boolean(id?.startsWith(getHistoryID(userID, '')))

/** Returns a copy of the episode with this history entry, which replaces the user's previous one. */
export function withHistory<Changed extends Partial<Episode>>(episode: Changed, entry: ListeningHistory): Changed {
  const items = episode.listeningHistory?.items ?? []
  const previous = items.find(({id}) => !id || id === entry.id)
  return {...episode, listeningHistory: {...episode.listeningHistory, items: [{...previous, ...entry}, ...items.filter(item => item !== previous)]}}
}

/** Returns the later of two dates. */
export function getLatestBookmark<Second extends string | null | undefined>(first: string | null | undefined, second: Second): string | Second {
  if (!first) return second
  if (!second) return first
  return Date.parse(first) > Date.parse(second) ? first : second
}

/** Falls back to the episode's stored progress if the percentage is missing or invalid, but not if it is 0. */
export function isEpisodeComplete({episode, percentageCompleted}: {episode?: Partial<Episode> | null; percentageCompleted?: number | null} = {}): boolean {
  const isValid = typeof percentageCompleted === 'number' && percentageCompleted >= 0
  return (isValid ? percentageCompleted : getEpisodeProgress(episode)) >= COMPLETE_PERCENTAGE
}

// ---- Where the user left off in an episode. The device and the server may have different positions: the newest one counts.

/** A position in an episode, from 0 to 100, and when the user was there (ISO 8601). A position without a date counts as the oldest. */
export type Place = {percentageCompleted?: number | null; updatedAt?: string | null}

type SentPlace = {percentageCompleted?: number | null; sentAt: number}

/** A position that the server has not confirmed yet. */
export type WaitingPlace = {
  percentageCompleted: number
  seriesID?: string | null
  historyEpisodeID: string | null
  /** When the user was there. Earlier versions did not store it. */
  updatedAt?: string | null
  /** When it was last sent, in milliseconds. There was no response yet. */
  sentAt?: number
  /** Previous positions that this device has sent without getting a response, or the one that playback has continued from. */
  former?: SentPlace[]
}

const CLOCK_ERROR_MS = 60_000
const INVALID_TIME = 1

/** In milliseconds; 0 without a date. A date in the future comes from a phone with a wrong clock, so it counts as older than all valid ones. */
export function timeOf({updatedAt}: Place): number {
  const time = correctedTime(Date.parse(updatedAt ?? '')) || 0
  return time > serverNow() + CLOCK_ERROR_MS ? INVALID_TIME : time
}

export const isNewer = (one: Place, other: Place): boolean => timeOf(one) > timeOf(other)

const ARRIVES_WITHIN_MS = 30_000

/** Whether a position on the server is one that this device has sent. Both value and time must match: another device may have saved the same value later. */
export const isSent = (place: Place, {percentageCompleted, sentAt = 0}: Partial<SentPlace>): boolean =>
  percentageCompleted === place.percentageCompleted && Math.abs(timeOf(place) - sentAt) < ARRIVES_WITHIN_MS

/**
 * Whether this device has sent the position itself and has a newer one by now. The server dates a position by its arrival, so an outdated one
 * can look newer.
 */
export const isReplaced = (place: Place, {former = []}: WaitingPlace): boolean => former.some(sent => isSent(place, sent))

type KnownPlaces = {
  /** From this device, since the app started. */
  here?: Place | null
  /** From this device, not yet confirmed by the server. */
  waiting?: WaitingPlace | null
  /** From the episode's record: a response of the server, or the copy stored with a download. */
  record?: Place | null
  /** The response to a request for this episode's position. */
  server?: Place | null
}

/** Returns the newest position. If several are equally new, the first one counts. */
export function choosePlace({here, waiting, record, server}: KnownPlaces): Place | null {
  const fromServer = [record, server].filter(place => !(place && waiting && isReplaced(place, waiting)))
  const known = [here, waiting, ...fromServer].filter((place): place is Place => place?.percentageCompleted != null)
  return known.reduce<Place | null>((newest, place) => (newest && !isNewer(place, newest) ? newest : place), null)
}
