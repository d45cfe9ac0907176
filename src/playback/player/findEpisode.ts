import {trace} from '#/core/logger/logger'
import {FETCH_EPISODE_TIMEOUT, timeout} from '#/core/timeout'
import {fetchEpisode} from '#/data/api/episodes'
import type {PlayerEpisode} from '#/data/content/records'

/** Nothing after the time that a listener waits for what is on the device anyway. */
async function fetchEpisodeInTime(episodeID: string): Promise<PlayerEpisode | null> {
  const fetched = await timeout({callback: fetchEpisode, callbackParameters: {episodeID}, timeoutValue: FETCH_EPISODE_TIMEOUT, name: 'fetchEpisode'})
  return typeof fetched === 'object' ? fetched : null
}

/** A fresh record. What is at hand, as a download or in the player, stands in for it while offline, and for a slow answer. */
export async function findEpisode(episodeID: string, isOffline: boolean, atHand: PlayerEpisode | null): Promise<PlayerEpisode | null> {
  if (isOffline) {
    trace('setCurrentEpisode offline, attempt to find downloaded episode')
    return atHand
  }
  trace(`setCurrentEpisode: Need to fetch episode ${episodeID}`)
  return atHand ? ((await fetchEpisodeInTime(episodeID)) ?? atHand) : fetchEpisode({episodeID})
}
