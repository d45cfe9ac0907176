import {trace} from '#/core/logger/logger'
import {EVENT_TYPE} from '#/core/names/player'
import type {AppThunk} from '#/data/store/rootReducer'
import {getPlayerPhase} from '#/data/store/selectors'
import {AUDIOPLAYER_PAUSE, setAutoPlayOnLoad, setDontShowErrorInTransition, setShowError} from '#/data/store/slices/audioPlayer'
import * as adapter from './adapter'
import {applySpeed, commandFromApp} from './commands'
import {warnBeforeFirstPlay} from './firstPlay'
import {notePlay} from './loadingSession'
import {dropExpiredSleepTimer} from './playerState'
import {reloadEpisode} from './reload'

/** Plays the current episode, or reloads it after an error. Rejects when there is no episode or the player is not initialized. */
export const play =
  ({fromAutoplay = false, manual = false}: {fromAutoplay?: boolean; manual?: boolean} = {}): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const {audioPlayer} = getState()
    const {currentEpisode} = audioPlayer
    if (!currentEpisode) throw new Error('Attempting to play when there is no currentEpisode')
    if (!audioPlayer.playerInitialized) throw new Error('Attempting to play when TrackPlayer is not initialized')

    if (!fromAutoplay) notePlay()
    const phase = getPlayerPhase(getState())
    if (phase === 'failed' && !fromAutoplay) {
      return dispatch(reloadEpisode({autoPlayOnLoad: true, isFetchedAgain: true}))
    }
    if (audioPlayer.errorCancelPlayback) {
      trace('Cancelling out of playback due to error')
      return fromAutoplay ? adapter.pause() : undefined
    }
    // Errors of an episode that loaded automatically stay hidden until the user presses play.
    if (manual) {
      dispatch(setShowError(true))
      dispatch(setDontShowErrorInTransition(false))
    }
    // Still loading, or its start position is not known yet: it plays as soon as it is ready.
    if (phase === 'loading') return void dispatch(setAutoPlayOnLoad(true))
    if (dispatch(warnBeforeFirstPlay())) {
      dispatch({type: AUDIOPLAYER_PAUSE})
      return adapter.pause()
    }
    // A timer that expires between two episodes still stops playback.
    if (dispatch(dropExpiredSleepTimer()) && fromAutoplay && audioPlayer.fromTransition) return adapter.pause()
    dispatch(applySpeed())
    dispatch(commandFromApp(EVENT_TYPE.EVENT_PLAY, manual))
    await adapter.play()
    dispatch(setAutoPlayOnLoad(false))
  }
