import {FETCH_EPISODE_TIMEOUT, timeout} from '#/core/timeout'
import {getListeningHistoryByEpisodeMinimal} from '#/data/api/listeningHistory'
import {choosePlace, getEpisodeBookmark, isNewer, isSent, type Place, timeOf} from '#/data/content/progress'
import type {PlayerEpisode} from '#/data/content/records'
import {watchSignOut} from '#/data/session/currentUser'
import {setEpisodes} from '#/data/store/actions/episodeList'
import type {AppThunk} from '#/data/store/rootReducer'
import {isOnline} from '#/data/store/selectors'
import {timer} from '#/platform/timer/timer'
import {getLocalListeningHistory, getWaitingHistory} from './historyQueue'
import {clearBase} from './saveRules'

// Determines where playback resumes. Callers that open an episode never pass a position.

/** Null when the server has no progress for the episode, undefined when the request failed or timed out. */
const fetchPlace =
  (episodeID: string, timeoutValue: number): AppThunk<Promise<Place | null | undefined>> =>
  async (_dispatch, getState) => {
    if (!isOnline(getState())) return undefined
    const response = await timeout({
      callback: getListeningHistoryByEpisodeMinimal,
      callbackParameters: {episodeID},
      timeoutValue,
      name: 'getListeningHistoryByEpisodeMinimal',
    })
    return Array.isArray(response) ? (response[0] ?? null) : undefined
  }

const getLocalPlaces =
  (episode: PlayerEpisode): AppThunk<Promise<Parameters<typeof choosePlace>[0]>> =>
  async (_dispatch, getState) => {
    const waiting = await getLocalListeningHistory(episode.id)
    return {here: getEpisodeBookmark(getState().episodeList.episodes[episode.id]), waiting, record: getEpisodeBookmark(episode)}
  }

export type StartPlace = {
  /** Null when the episode has not been played on any device. */
  place: Place | null
  /** When the server has confirmed this position, from `Date.now()`. The track may take long to load after that. */
  confirmedAt?: number
  /** The episode was reloaded: it resumes at the same second, even near its end. */
  isReload?: boolean
}

const startPlaces = new WeakMap<PlayerEpisode, Promise<StartPlace>>()

/** Starts fetching the position while the track is still loading. `isFresh`: the episode was just fetched and includes the server's position. */
export const prefetchStartPlace =
  (episode: PlayerEpisode, isFresh: boolean): AppThunk =>
  dispatch => {
    // From here on, responses for the previous episode are ignored.
    clearBase()
    const choose = async () => {
      const server = isFresh ? undefined : await dispatch(fetchPlace(episode.id, FETCH_EPISODE_TIMEOUT))
      // Read after the `await`, since the user may have seeked meanwhile.
      const confirmedAt = isFresh || server !== undefined ? Date.now() : undefined
      return {place: choosePlace({...(await dispatch(getLocalPlaces(episode))), server}), confirmedAt}
    }
    startPlaces.set(episode, choose())
  }

export const getStartPlace = (episode: PlayerEpisode): Promise<StartPlace> => startPlaces.get(episode) ?? Promise.resolve({place: null})

/** Keeps the current position for a reload of the episode. Call it before the player loads the new track. */
export const keepPlaceForReload = (): AppThunk<(reloaded: PlayerEpisode) => void> => (_dispatch, getState) => {
  const {currentEpisode, duration, playheadStartPosition, position} = getState().audioPlayer
  const hasStarted = playheadStartPosition != null && duration > 0
  const kept = hasStarted || !currentEpisode ? {place: {percentageCompleted: (position / duration) * 100 || 0}, isReload: true} : getStartPlace(currentEpisode)
  return reloaded => void startPlaces.set(reloaded, Promise.resolve(kept))
}

/** No one waits for this response, so it can take long: the episode is already playing or paused. Retries keep a single failure from losing progress. */
const BACKGROUND_TIMEOUT_MS = 20_000
const RETRY_DELAYS_MS = [2000, 5000]

const fetchPlaceWithRetry =
  (episodeID: string): AppThunk<Promise<Place | null | undefined>> =>
  async (dispatch, getState) => {
    let response = await dispatch(fetchPlace(episodeID, BACKGROUND_TIMEOUT_MS))
    for (const delay of RETRY_DELAYS_MS) {
      if (response !== undefined || !isOnline(getState())) break
      await timer.wait(delay)
      response = await dispatch(fetchPlace(episodeID, BACKGROUND_TIMEOUT_MS))
    }
    return response
  }

/** Returns progress from another device that is newer than `base`. Null if there is none, undefined if the request failed. */
export const findNewerPlace =
  (episode: PlayerEpisode, base: Place | null): AppThunk<Promise<Place | null | undefined>> =>
  async dispatch => {
    const server = await dispatch(fetchPlaceWithRetry(episode.id))
    if (!server) return server
    if (base && !isNewer(server, base)) return null
    // The server dates what this device has sent a little later, so it looks newer.
    const waiting = await getLocalListeningHistory(episode.id)
    const sent = [base && {...base, sentAt: timeOf(base)}, waiting, ...(waiting?.former ?? [])]
    return sent.some(place => place && isSent(server, place)) ? null : server
  }

/** Cards and lists also show progress that was queued before this start and has not been sent yet. */
export const restoreWaitingPlaces = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const hasSignedOut = watchSignOut()
  const waiting = Object.entries(await getWaitingHistory())
  if (hasSignedOut()) return
  for (const [id, {percentageCompleted, updatedAt}] of waiting) {
    if (!getState().episodeList.episodes[id]) dispatch(setEpisodes({currentEpisode: {id}, percentageCompleted, updatedAt}))
  }
}
