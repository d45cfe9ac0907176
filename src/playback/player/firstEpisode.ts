import {trace} from '#/core/logger/logger'
import type {AppThunk} from '#/data/store/rootReducer'
import {getPlayerPhase, getReceiversEpisodeID} from '#/data/store/selectors'
import {setCurrentEpisode} from './loading'
import {fetchAndSetRecentEpisode} from './progress/recentEpisode'

/** Loads the receiver's current episode, or else the user's most recent one, without playing it. Resolves to false when the caller should retry. */
export const fetchAndOrSetInitialEpisode = (): AppThunk<Promise<boolean>> => async (dispatch, getState) => {
  const {audioPlayer, chromecast} = getState()
  if (!chromecast.connected) {
    trace('[fetchAndOrSetInitialEpisode] - AudioPlayer fetchAndSetRecentEpisode')
    return dispatch(fetchAndSetRecentEpisode())
  }
  const episodeID = getReceiversEpisodeID(getState())
  // No ID means that the receiver has stopped; the phone's current episode stays.
  if (!episodeID) return audioPlayer.currentEpisode !== null
  if (getPlayerPhase(getState()) !== 'empty') {
    trace('[fetchAndOrSetInitialEpisode] - Chromecast Connected and AudioPlayer is already loaded')
    return true
  }
  trace('[fetchAndOrSetInitialEpisode] - Chromecast Connected, Loading initial episode into AudioPlayer')
  await dispatch(setCurrentEpisode({episodeID, autoPlayOnLoad: false, showError: false}))
  return getState().audioPlayer.currentEpisode !== null
}
