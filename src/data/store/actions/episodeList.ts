import {error} from '#/core/logger/logger'
import {getHistoryID, withHistory} from '#/data/content/progress'
import type {Episode, ListeningHistory} from '#/data/content/records'
import {getUserIdSilently} from '#/data/session/currentUser'
import type {AppThunk} from '../rootReducer'
import {SET_COMPLETED_EPISODE, SET_EPISODES, SET_EXTRAS_EPISODES} from '../slices/episodeList'

/** Returns a copy of the episode with the user's progress. */
const withProgress = (episode: Episode, progress: ListeningHistory): Episode =>
  withHistory(episode, {id: getHistoryID(getUserIdSilently(), episode.id), ...progress})

/** Keeps the last saved progress in the store, because the server's listening history may be behind. */
export const setEpisodes =
  ({currentEpisode, ...progress}: {currentEpisode?: Episode | null; percentageCompleted: number; updatedAt?: string | null}): AppThunk =>
  dispatch => {
    if (currentEpisode) dispatch({type: SET_EPISODES, payload: {episode: withProgress(currentEpisode, progress)}})
  }

export const setCompleteEpisode =
  (currentEpisode?: Episode | null): AppThunk =>
  dispatch => {
    if (currentEpisode?.id) dispatch({type: SET_COMPLETED_EPISODE, payload: {completedEpisode: withProgress(currentEpisode, {percentageCompleted: 100})}})
    else error('EpisodeList setCompleteEpisode: failed to set completed episode', {message: 'Not a valid episode object', currentEpisode})
  }

export const setExtrasEpisodes =
  ({extrasEpisodes = []}: {extrasEpisodes?: Episode[]}): AppThunk =>
  (dispatch, getState) => {
    const added = Object.fromEntries(extrasEpisodes.map(episode => [episode.id, episode]))
    dispatch({type: SET_EXTRAS_EPISODES, payload: {extrasEpisodes: {...getState().episodeList.extrasEpisodes, ...added}}})
  }
