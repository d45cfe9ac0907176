import {FETCH_EPISODE_TIMEOUT, timeout} from '#/core/timeout'
import {getListeningHistoryByEpisodeMinimal} from '#/data/api/listeningHistory'
import {choosePlace, getEpisodeBookmark, type Place} from '#/data/content/progress'
import type {PlayerEpisode} from '#/data/content/records'
import {watchListener} from '#/data/session/currentUser'
import {setEpisodes} from '#/data/store/actions/episodeList'
import type {AsyncAction} from '#/data/store/rootReducer'
import {isOnline} from '#/data/store/selectors'
import {getLocalListeningHistory, getWaitingHistory} from './historyQueue'

// Where playback takes an episode up. Whoever opens one hands over the episode, never a place.

/** Nothing when the server knows of none, or does not answer while a listener waits. */
const askServer =
  (episodeID: string): AsyncAction<Promise<Place | undefined>> =>
  async (_dispatch, getState) => {
    if (!isOnline(getState())) return undefined
    const answer = await timeout({
      callback: getListeningHistoryByEpisodeMinimal,
      callbackParameters: {episodeID},
      timeoutValue: FETCH_EPISODE_TIMEOUT,
      name: 'getListeningHistoryByEpisodeMinimal',
    })
    return Array.isArray(answer) ? answer[0] : undefined
  }

const findOnDevice =
  (episode: PlayerEpisode): AsyncAction<Promise<Parameters<typeof choosePlace>[0]>> =>
  async (_dispatch, getState) => {
    const waiting = await getLocalListeningHistory(episode.id)
    return {here: getEpisodeBookmark(getState().episodeList.episodes[episode.id]), waiting, record: getEpisodeBookmark(episode)}
  }

const underWay = new WeakMap<PlayerEpisode, Promise<Place | null>>()

/** Begins to look while the track of the new current episode still loads. `isFresh` says that the server's figure came with the record. */
export const settlePlace =
  (episode: PlayerEpisode, isFresh: boolean): AsyncAction<void> =>
  dispatch => {
    const settle = async () => {
      const server = isFresh ? undefined : await dispatch(askServer(episode.id))
      // Afterwards: the listener may have moved the episode by now.
      return choosePlace({...(await dispatch(findOnDevice(episode))), server})
    }
    underWay.set(episode, settle())
  }

export const getSettledPlace = (episode: PlayerEpisode): Promise<Place | null> => underWay.get(episode) ?? Promise.resolve(null)

/** What was heard on another device since the newest figure that this one knows. From then on it knows that too. */
export const findNewerPlace =
  (episode: PlayerEpisode): AsyncAction<Promise<Place | null>> =>
  async dispatch => {
    const server = await dispatch(askServer(episode.id))
    const known = await dispatch(findOnDevice(episode))
    const isNews = server && choosePlace({...known, server}) === server && choosePlace(known)?.percentageCompleted !== server.percentageCompleted
    if (!isNews) return null
    const {percentageCompleted, updatedAt} = server
    dispatch(setEpisodes({currentEpisode: episode, percentageCompleted: percentageCompleted ?? 0, updatedAt}))
    return server
  }

/** Cards and lists, too, begin with what was heard before this run and has yet to reach the server. */
export const restoreWaitingPlaces = (): AsyncAction => async (dispatch, getState) => {
  const hasLeft = watchListener()
  const waiting = Object.entries(await getWaitingHistory())
  if (hasLeft()) return
  for (const [id, {percentageCompleted, updatedAt}] of waiting) {
    if (!getState().episodeList.episodes[id]) dispatch(setEpisodes({currentEpisode: {id}, percentageCompleted, updatedAt}))
  }
}
