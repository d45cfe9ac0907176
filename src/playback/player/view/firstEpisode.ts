import {trace} from '#/core/logger/logger'
import type {AsyncAction} from '#/data/store/rootReducer'
import {setCurrentEpisode} from '../loading'
import {fetchAndSetRecentEpisode} from '../progress/opening'

type Sources = {
  /** Null without a connected receiver. */
  getReceiverEpisodeID: (() => string | null | Promise<string | null>) | null
  cloudinaryID: string
}

/** Puts what the receiver plays, or else what the listener heard last, into the player without playing it. */
export const openFirstEpisode =
  ({getReceiverEpisodeID, cloudinaryID}: Sources): AsyncAction =>
  async (dispatch, getState) => {
    if (!getReceiverEpisodeID) {
      trace('[fetchAndOrSetInitialEpisode] - AudioPlayer fetchAndSetRecentEpisode')
      await dispatch(fetchAndSetRecentEpisode({cloudinaryID}))
      return
    }
    const episodeID = await getReceiverEpisodeID()
    if (!episodeID) return
    const {currentEpisode, isLoadingTrack} = getState().audioPlayer
    if (currentEpisode || isLoadingTrack) {
      trace('[fetchAndOrSetInitialEpisode] - Chromecast Connected and AudioPlayer is already loaded')
      return
    }
    trace('[fetchAndOrSetInitialEpisode] - Chromecast Connected, Loading initial episode into AudioPlayer')
    await dispatch(setCurrentEpisode({episodeID, cloudinaryID, autoPlayOnLoad: false, showError: false}))
  }
