import {trace} from '#/core/logger/logger'
import type {AsyncAction} from '#/data/store/rootReducer'
import {setCurrentEpisode} from './loading'
import {fetchAndSetRecentEpisode} from './progress/opening'

/** Puts what the receiver plays, or else what the listener heard last, into the player without playing it. */
export const fetchAndOrSetInitialEpisode = (): AsyncAction => async (dispatch, getState) => {
  const {audioPlayer, chromecast} = getState()
  if (!chromecast.connected) {
    trace('[fetchAndOrSetInitialEpisode] - AudioPlayer fetchAndSetRecentEpisode')
    await dispatch(fetchAndSetRecentEpisode())
    return
  }
  const episodeID = (chromecast.mediaStatus || null)?.mediaInfo?.customData.id
  if (!episodeID) return
  if (audioPlayer.currentEpisode || audioPlayer.isLoadingTrack) {
    trace('[fetchAndOrSetInitialEpisode] - Chromecast Connected and AudioPlayer is already loaded')
    return
  }
  trace('[fetchAndOrSetInitialEpisode] - Chromecast Connected, Loading initial episode into AudioPlayer')
  await dispatch(setCurrentEpisode({episodeID, autoPlayOnLoad: false, showError: false}))
}
