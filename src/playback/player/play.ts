import {trace} from '#/core/logger/logger'
import {EVENT_TYPE, TRACK_PLAYER_UI_STATE_PAUSED} from '#/core/names/player'
import type {AsyncAction} from '#/data/store/rootReducer'
import {AUDIOPLAYER_PAUSE, AUDIOPLAYER_PLAY, setDontShowErrorInTransition, setShowError} from '#/data/store/slices/audioPlayer'
import * as adapter from './adapter'
import {applySpeed, commandFromApp} from './commands'
import {holdBackFirstPlay} from './firstPlay'
import {notePlay} from './loadingSession'
import {dropExpiredSleepTimer, setTrackPlayerUIState} from './playerState'
import {reloadEpisode} from './reload'

/** Plays the current episode, or loads it again after an error. Rejects without an episode or a player. */
export const play =
  ({fromAutoplay = false, manual = false}: {fromAutoplay?: boolean; manual?: boolean} = {}): AsyncAction =>
  async (dispatch, getState) => {
    const {audioPlayer} = getState()
    const {currentEpisode} = audioPlayer
    if (!currentEpisode) throw new Error('Attempting to play when there is no currentEpisode')
    if (!audioPlayer.playerInitialized) throw new Error('Attempting to play when TrackPlayer is not initialized')

    if (!fromAutoplay) notePlay()
    if (audioPlayer.shouldRetryOnPlay && !fromAutoplay) {
      return dispatch(reloadEpisode({autoPlayOnLoad: true, isFetchedAgain: true}))
    }
    if (audioPlayer.errorCancelPlayback) return trace('Cancelling out of playback due to error')
    // Of an episode that came by itself nobody hears until they want it.
    if (manual) {
      dispatch(setShowError(true))
      dispatch(setDontShowErrorInTransition(false))
    }
    const playWhenLoaded = (autoPlayOnLoad: boolean) => dispatch({type: AUDIOPLAYER_PLAY, payload: {autoPlayOnLoad}})
    // One that is only on its way into the player, or whose place is not known yet, plays as soon as it is there.
    if (audioPlayer.playheadStartPosition == null) return void playWhenLoaded(true)
    if (dispatch(holdBackFirstPlay())) {
      // The episode before may have left it buffering.
      dispatch(setTrackPlayerUIState(TRACK_PLAYER_UI_STATE_PAUSED))
      dispatch({type: AUDIOPLAYER_PAUSE})
      return
    }
    // Between two episodes nobody has forgotten it.
    if (dispatch(dropExpiredSleepTimer()) && fromAutoplay && audioPlayer.fromTransition) return
    dispatch(applySpeed())
    dispatch(commandFromApp(EVENT_TYPE.EVENT_PLAY, manual))
    await adapter.play()
    playWhenLoaded(false)
  }
