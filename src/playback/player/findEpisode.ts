import {trace} from '#/core/logger/logger'
import {FETCH_EPISODE_TIMEOUT, timeout} from '#/core/timeout'
import {fetchEpisode} from '#/data/api/episodes'
import type {PlayerEpisode} from '#/data/content/records'

/** Returns null on timeout: the caller has a local copy, so the user should not wait long. */
async function fetchEpisodeInTime(episodeID: string): Promise<PlayerEpisode | null> {
  const fetched = await timeout({callback: fetchEpisode, callbackParameters: {episodeID}, timeoutValue: FETCH_EPISODE_TIMEOUT, name: 'fetchEpisode'})
  return typeof fetched === 'object' ? fetched : null
}

/** Fetches the episode. Offline, on timeout or on failure it returns the local copy (a download or the current episode), if there is one. */
export async function findEpisode(episodeID: string, isOffline: boolean, localCopy: PlayerEpisode | null): Promise<PlayerEpisode | null> {
  if (isOffline) {
    trace('setCurrentEpisode offline, attempt to find downloaded episode')
    return localCopy
  }
  trace(`setCurrentEpisode: Need to fetch episode ${episodeID}`)
  return localCopy ? ((await fetchEpisodeInTime(episodeID)) ?? localCopy) : fetchEpisode({episodeID})
}
