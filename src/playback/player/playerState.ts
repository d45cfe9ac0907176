import {trace} from '#/core/logger/logger'
import {
  LOADING_FLOW_UI_STATE_READY,
  type LoadingFlowUIState,
  SLEEP_TIMER_OFF,
  type SleepTimerValue,
  TRACK_PLAYER_UI_STATE_PAUSED,
  type TrackPlayerUIState,
} from '#/core/names/player'
import type {AppThunk} from '#/data/store/rootReducer'
import {
  AUDIOPLAYER_CAN_FETCH_RECENT_EPISODE,
  AUDIOPLAYER_SET_LOADING_FLOW_STATE,
  AUDIOPLAYER_SET_SLEEP_TIMER,
  AUDIOPLAYER_SET_UI_PLAYER_STATE,
  playerPlaying,
  setPlaybackErrorVisible,
  setRetryOnPlay,
} from '#/data/store/slices/audioPlayer'
import {playbackErrorAlert} from '#/design/alerts'
import {calculateSleepTimer, hasSleepTimerExpired} from './calculations'

// Changes of the player's state that also log or depend on the time. Plain action creators are in the slice.

export const setTrackPlayerUIState =
  (playerState: TrackPlayerUIState): AppThunk =>
  (dispatch, getState) => {
    trace(`setTrackPlayerUIState: ${playerState}`)
    if (playerState !== getState().audioPlayer.trackPlayerUIState) dispatch({type: AUDIOPLAYER_SET_UI_PLAYER_STATE, payload: {playerState}})
  }

export const setLoadingFlowUIState =
  (loadingState: LoadingFlowUIState): AppThunk =>
  (dispatch, getState) => {
    trace(`setLoadingFlowUIState: ${loadingState}`)
    if (loadingState !== getState().audioPlayer.loadingFlowUIState) dispatch({type: AUDIOPLAYER_SET_LOADING_FLOW_STATE, payload: {loadingState}})
  }

export const setCanFetchRecentEpisode =
  (canFetchRecentEpisode: boolean): AppThunk =>
  dispatch => {
    trace(`setCanFetchRecentEpisode ${canFetchRecentEpisode}`)
    dispatch({type: AUDIOPLAYER_CAN_FETCH_RECENT_EPISODE, payload: {canFetchRecentEpisode}})
  }

/** Minutes count from now. */
export const setSleepTimer =
  (value: SleepTimerValue): AppThunk =>
  dispatch => {
    dispatch({type: AUDIOPLAYER_SET_SLEEP_TIMER, payload: calculateSleepTimer(value)})
  }

/** Turns off a sleep timer that expired while paused, so that it does not stop new playback. Returns true if there was one. */
export const dropExpiredSleepTimer = (): AppThunk<boolean> => (dispatch, getState) => {
  const hasExpired = hasSleepTimerExpired(getState().audioPlayer.sleepTimerExpiration)
  if (hasExpired) dispatch(setSleepTimer(SLEEP_TIMER_OFF))
  return hasExpired
}

/** Leaves the controls enabled; the next press on play reloads the episode. */
export const putPlayerInRecoverableErrorState = (): AppThunk => dispatch => {
  dispatch(setRetryOnPlay(true))
  // An interrupted stream reports no "paused" event.
  dispatch(playerPlaying(false))
  dispatch(setLoadingFlowUIState(LOADING_FLOW_UI_STATE_READY))
  dispatch(setTrackPlayerUIState(TRACK_PLAYER_UI_STATE_PAUSED))
}

/** Shows one alert at a time, and none for an episode that loaded automatically. */
export const showPlaybackErrorAlert = (): AppThunk => (dispatch, getState) => {
  const {playbackErrorVisible, showError, dontShowErrorInTransition} = getState().audioPlayer
  if (showError && !dontShowErrorInTransition && !playbackErrorVisible) {
    dispatch(setPlaybackErrorVisible(true))
    playbackErrorAlert(() => dispatch(setPlaybackErrorVisible(false)))
  }
  dispatch(putPlayerInRecoverableErrorState())
}
