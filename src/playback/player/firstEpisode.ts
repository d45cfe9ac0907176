import {trace} from '#/core/logger/logger'
import type {AsyncAction} from '#/data/store/rootReducer'
import {getReceiversEpisodeID} from '#/data/store/selectors'
import {setCurrentEpisode} from './loading'
import {fetchAndSetRecentEpisode} from './progress/opening'

/** Puts what the receiver plays, or else what the listener heard last, into the player without playing it. False: ask again later. */
export const fetchAndOrSetInitialEpisode = (): AsyncAction<Promise<boolean>> => async (dispatch, getState) => {
  const {audioPlayer, chromecast} = getState()
  if (!chromecast.connected) {
    trace('[fetchAndOrSetInitialEpisode] - AudioPlayer fetchAndSetRecentEpisode')
    return dispatch(fetchAndSetRecentEpisode())
  }
  const episodeID = getReceiversEpisodeID(getState())
  // Once it is gone, the listener's own episode waits here.
  if (!episodeID) return audioPlayer.currentEpisode !== null
  if (audioPlayer.currentEpisode || audioPlayer.isLoadingTrack) {
    trace('[fetchAndOrSetInitialEpisode] - Chromecast Connected and AudioPlayer is already loaded')
    return true
  }
  trace('[fetchAndOrSetInitialEpisode] - Chromecast Connected, Loading initial episode into AudioPlayer')
  await dispatch(setCurrentEpisode({episodeID, autoPlayOnLoad: false, showError: false}))
  return true
}
