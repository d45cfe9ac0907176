import {trace} from '#/core/logger/logger'
import {MOST_RECENT_HISTORY_KEY} from '#/core/storage/keys'
import {getAsyncStorageItem} from '#/core/storage/storage'
import {getEpisodeBookmark, isEpisodeComplete} from '#/data/content/progress'
import type {PlayerEpisode} from '#/data/content/records'
import type {MostRecentHistory} from './bookmarks'
import {getLocalListeningHistory, type QueuedProgress} from './historyQueue'

type Start = {
  /** 0 to 100, as it was saved. */
  savedPercentage: number
  /** The episode is finished and starts over. */
  shouldRestart: boolean
  /** There is a place to go to. */
  shouldSeek: boolean
  /** The episode with the progress that counts. */
  episode: PlayerEpisode
}

/** Progress that the server may not have yet goes before what came with the episode. */
export function chooseStart(episode: PlayerEpisode, queued: QueuedProgress | null, mostRecent: MostRecentHistory | null): Start & {isFromDevice: boolean} {
  const isFromDevice = mostRecent?.episodeID === episode.id && Date.parse(mostRecent.updatedAt) > (episode.lastUpdatedts ?? 0)
  const unsent = isFromDevice ? mostRecent.percentageCompleted : queued?.percentageCompleted
  const bookmark = getEpisodeBookmark(episode)
  const savedPercentage = unsent ?? bookmark?.percentageCompleted ?? 0
  const inForce = unsent ? {...episode, listeningHistory: {items: [{percentageCompleted: unsent}]}} : episode
  return {
    savedPercentage,
    shouldRestart: isEpisodeComplete({episode: inForce, percentageCompleted: savedPercentage}),
    shouldSeek: Boolean(bookmark || queued),
    episode: inForce,
    isFromDevice,
  }
}

export async function findStart(episode: PlayerEpisode): Promise<ReturnType<typeof chooseStart>> {
  const [queued, mostRecent] = await Promise.all([getLocalListeningHistory(episode.id), getAsyncStorageItem<MostRecentHistory>(MOST_RECENT_HISTORY_KEY)])
  const start = chooseStart(episode, queued, mostRecent)
  if (start.isFromDevice) trace('Most recently saved bookmark was newer than currentEpisodes bookmark, overriding percentage complete')
  return start
}
