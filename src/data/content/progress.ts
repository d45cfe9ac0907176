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

/** The later of two dates. */
export function getLatestBookmark<Second extends string | null | undefined>(first: string | null | undefined, second: Second): string | Second {
  if (!first) return second
  if (!second) return first
  return Date.parse(first) > Date.parse(second) ? first : second
}

/** A percentage of 0 is an answer; one that is missing or makes no sense leaves it to the stored progress. */
export function isEpisodeComplete({episode, percentageCompleted}: {episode?: Partial<Episode> | null; percentageCompleted?: number | null} = {}): boolean {
  const known = typeof percentageCompleted === 'number' && percentageCompleted >= 0
  return (known ? percentageCompleted : getEpisodeProgress(episode)) >= COMPLETE_PERCENTAGE
}
