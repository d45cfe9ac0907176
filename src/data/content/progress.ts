import {correctedTime, serverNow} from '#/platform/clock/clock'
import type {Episode, ListeningHistory} from './records'

/** Listening percentage from which an episode counts as complete. */
export const COMPLETE_PERCENTAGE = 95
/** Listening percentage that counts as 100 in the player's heartbeats. */
export const COMPLETE_PERCENTAGE_FOR_HEARTBEAT = 99.5

/** The listener's newest entry for the episode. */
export const getEpisodeBookmark = (episode?: Partial<Episode> | null): ListeningHistory | null => episode?.listeningHistory?.items?.[0] ?? null

export const getEpisodeProgress = (episode?: Partial<Episode> | null): number => getEpisodeBookmark(episode)?.percentageCompleted ?? 0

/** The id of a listener's entry for an episode. */
export const getHistoryID = (userID: string | null | undefined, episodeID: string): string => `${userID}-${episodeID}`

export const isEntryOf = ({id}: ListeningHistory, userID: string | null | undefined): boolean => Boolean(id?.startsWith(getHistoryID(userID, '')))

/** The episode with this as its newest entry, in place of the same listener's former one. */
export function withHistory<Changed extends Partial<Episode>>(episode: Changed, entry: ListeningHistory): Changed {
  const items = episode.listeningHistory?.items ?? []
  const former = items.find(({id}) => !id || id === entry.id)
  return {...episode, listeningHistory: {...episode.listeningHistory, items: [{...former, ...entry}, ...items.filter(item => item !== former)]}}
}

/** A percentage of 0 is an answer; one that is missing or makes no sense leaves it to the stored progress. */
export function isEpisodeComplete({episode, percentageCompleted}: {episode?: Partial<Episode> | null; percentageCompleted?: number | null} = {}): boolean {
  const known = typeof percentageCompleted === 'number' && percentageCompleted >= 0
  return (known ? percentageCompleted : getEpisodeProgress(episode)) >= COMPLETE_PERCENTAGE
}

// ---- Where did this listener leave this episode? Several stores know a figure, each from another moment: the newest counts.

/** Part of the episode that was heard, 0 to 100, and when (ISO 8601). A figure without a moment is older than any other. */
export type Place = {percentageCompleted?: number | null; updatedAt?: string | null}

type SentFigure = {percentageCompleted: number; sentAt: number}

/** A figure that waits until the server has it. */
export type WaitingPlace = {
  percentageCompleted: number
  seriesID?: string | null
  historyEpisodeID: string | null
  /** When it was heard. Earlier versions did not note that. */
  updatedAt?: string
  /** When it was last sent, in milliseconds; the server has not said that it arrived. */
  sentAt?: number
  /** What this device had sent before, without an answer either. */
  former?: SentFigure[]
}

const CLOCK_ERROR_MS = 60_000
const FALSE_TIME = 1

/** Milliseconds; 0 when it was not noted. A date that lies ahead comes from a phone whose clock was wrong: any other one is newer. */
export function timeOf({updatedAt}: Place): number {
  const time = correctedTime(Date.parse(updatedAt ?? '')) || 0
  return time > serverNow() + CLOCK_ERROR_MS ? FALSE_TIME : time
}

export const isNewer = (one: Place, other: Place): boolean => timeOf(one) > timeOf(other)

const ARRIVES_WITHIN_MS = 30_000

/**
 * The server dates a figure by its arrival, which may lie after what was heard here since. One that this device itself has replaced is no
 * news. It is known by its value and its time: another device that went on from the same place may have saved the same value later.
 */
export const isReplaced = (place: Place, {former = []}: WaitingPlace): boolean =>
  former.some(({percentageCompleted, sentAt}) => percentageCompleted === place.percentageCompleted && Math.abs(timeOf(place) - sentAt) < ARRIVES_WITHIN_MS)

type Figures = {
  /** Heard here in this run. */
  here?: Place | null
  /** Heard here, and not yet known to have reached the server. */
  waiting?: WaitingPlace | null
  /** What came with the episode: the server's answer, or the copy stored with a download. */
  record?: Place | null
  /** The server's answer to the question for this episode's place. */
  server?: Place | null
}

/** Of figures equally old the first one counts. */
export function choosePlace({here, waiting, record, server}: Figures): Place | null {
  const fromServer = [record, server].filter(place => !(place && waiting && isReplaced(place, waiting)))
  const known = [here, waiting, ...fromServer].filter((place): place is Place => place?.percentageCompleted != null)
  return known.reduce<Place | null>((newest, place) => (newest && !isNewer(place, newest) ? newest : place), null)
}
