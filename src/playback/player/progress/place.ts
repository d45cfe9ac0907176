import {FETCH_EPISODE_TIMEOUT, timeout} from '#/core/timeout'
import {getListeningHistoryByEpisodeMinimal} from '#/data/api/listeningHistory'
import {choosePlace, getEpisodeBookmark, type Place} from '#/data/content/progress'
import type {PlayerEpisode} from '#/data/content/records'
import {watchSignOut} from '#/data/session/currentUser'
import {setEpisodes} from '#/data/store/actions/episodeList'
import type {AsyncAction} from '#/data/store/rootReducer'
import {isOnline} from '#/data/store/selectors'
import {timer} from '#/platform/timer/timer'
import {getLocalListeningHistory, getWaitingHistory} from './historyQueue'

// Where playback takes an episode up. Whoever opens one hands over the episode, never a place.

/** Null when the server knows of none, undefined when it does not answer in time. */
const askServer =
  (episodeID: string, timeoutValue: number): AsyncAction<Promise<Place | null | undefined>> =>
  async (_dispatch, getState) => {
    if (!isOnline(getState())) return undefined
    const answer = await timeout({
      callback: getListeningHistoryByEpisodeMinimal,
      callbackParameters: {episodeID},
      timeoutValue,
      name: 'getListeningHistoryByEpisodeMinimal',
    })
    return Array.isArray(answer) ? (answer[0] ?? null) : undefined
  }

const findOnDevice =
  (episode: PlayerEpisode): AsyncAction<Promise<Parameters<typeof choosePlace>[0]>> =>
  async (_dispatch, getState) => {
    const waiting = await getLocalListeningHistory(episode.id)
    return {here: getEpisodeBookmark(getState().episodeList.episodes[episode.id]), waiting, record: getEpisodeBookmark(episode)}
  }

export type SettledPlace = {
  /** Null when no device has heard the episode. */
  place: Place | null
  /** The server has just confirmed it. */
  isConfirmed?: boolean
  /** The episode was loaded again and goes on to the second where it was, in its last minutes too. */
  isKept?: boolean
}

const underWay = new WeakMap<PlayerEpisode, Promise<SettledPlace>>()

/** Begins to look while the track of the new current episode still loads. `isFresh` says that the server's figure came with the record. */
export const settlePlace =
  (episode: PlayerEpisode, isFresh: boolean): AsyncAction<void> =>
  dispatch => {
    const settle = async () => {
      const server = isFresh ? undefined : await dispatch(askServer(episode.id, FETCH_EPISODE_TIMEOUT))
      // Afterwards: the listener may have moved the episode by now.
      return {place: choosePlace({...(await dispatch(findOnDevice(episode))), server}), isConfirmed: isFresh || server !== undefined}
    }
    underWay.set(episode, settle())
  }

export const getSettledPlace = (episode: PlayerEpisode): Promise<SettledPlace> => underWay.get(episode) ?? Promise.resolve({place: null})

/** For an episode that is about to be loaded again. Call it while the player still has the former track. */
export const keepPlace = (): AsyncAction<(reloaded: PlayerEpisode) => void> => (_dispatch, getState) => {
  const {currentEpisode, duration, playheadStartPosition, position} = getState().audioPlayer
  const isTakenUp = playheadStartPosition != null && duration > 0
  const kept = isTakenUp || !currentEpisode ? {place: {percentageCompleted: (position / duration) * 100 || 0}, isKept: true} : getSettledPlace(currentEpisode)
  return reloaded => void underWay.set(reloaded, Promise.resolve(kept))
}

/** Nobody waits for this answer: the episode sounds already, or is paused. One hiccup of the server must not cost an hour heard elsewhere. */
const PATIENCE_MS = 20_000
const RETRY_AFTER_MS = [2000, 5000]

const askPatiently =
  (episodeID: string): AsyncAction<Promise<Place | null | undefined>> =>
  async (dispatch, getState) => {
    let answer = await dispatch(askServer(episodeID, PATIENCE_MS))
    for (const pause of RETRY_AFTER_MS) {
      if (answer !== undefined || !isOnline(getState())) break
      await timer.wait(pause)
      answer = await dispatch(askServer(episodeID, PATIENCE_MS))
    }
    return answer
  }

/**
 * What was heard on another device since `record`, the place where this one has put the episode, and since it was last heard here. "unheard"
 * when the server, too, has never heard of it.
 */
export const findNewerPlace =
  (episode: PlayerEpisode, record: Place | null): AsyncAction<Promise<Place | 'unheard' | null>> =>
  async dispatch => {
    const server = await dispatch(askPatiently(episode.id))
    const known = {...(await dispatch(findOnDevice(episode))), record}
    const isNews = server && choosePlace({...known, server}) === server && choosePlace(known)?.percentageCompleted !== server.percentageCompleted
    if (server === null && !choosePlace(known)) return 'unheard'
    return isNews ? server : null
  }

/** Cards and lists, too, begin with what was heard before this run and has yet to reach the server. */
export const restoreWaitingPlaces = (): AsyncAction => async (dispatch, getState) => {
  const hasLeft = watchSignOut()
  const waiting = Object.entries(await getWaitingHistory())
  if (hasLeft()) return
  for (const [id, {percentageCompleted, updatedAt}] of waiting) {
    if (!getState().episodeList.episodes[id]) dispatch(setEpisodes({currentEpisode: {id}, percentageCompleted, updatedAt}))
  }
}
