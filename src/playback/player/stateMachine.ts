import {trace} from '#/core/logger/logger'
import {
  type AVPlayerEvent,
  AVPlayerEvents,
  TRACK_PLAYER_UI_STATE_BUFFERING,
  TRACK_PLAYER_UI_STATE_PAUSED,
  TRACK_PLAYER_UI_STATE_PLAYING,
} from '#/core/names/player'
import {timeout} from '#/core/timeout'
import {EVENTS} from '#/data/analytics/events'
import type {AppThunk, RootState} from '#/data/store/rootReducer'
import {isOffline, isPhonePlaying} from '#/data/store/selectors'
import {AUDIOPLAYER_SET_MARK_AS_DONE, playerPlaying, setDontShowErrorInTransition, setInTransition} from '#/data/store/slices/audioPlayer'
import {playbackStateText} from './calculations'
import {applySpeed, playerDidPause, stopProgressTimer} from './commands'
import {onEnd, onTransition} from './endOfTrack'
import {watchLoadingSessions, watchPause} from './loadingSession'
import {trackAnalytics} from './playerAnalytics'
import {dropExpiredSleepTimer, setTrackPlayerUIState} from './playerState'
import {saveBookmark} from './progress/bookmarks'
import {onPlaybackStarted} from './progress/position'
import {startProgressTimer} from './progress/progressTimer'
import {repairQueue} from './queue'

// What happens when the phone's player starts, pauses or reaches the end of an episode. `view/playerEvents.ts` receives its events.

/** Timeout for building the queue at the end of an episode. */
const REPAIR_QUEUE_TIMEOUT_MS = 5000

/** Applies the user's speed and starts saving progress. */
const actionsOnPlay = (): AppThunk => dispatch => {
  dispatch(applySpeed())
  dispatch(stopProgressTimer())
  dispatch(startProgressTimer())
  dispatch(playerPlaying(true))
}

export const actionsOnPause = (): AppThunk => dispatch => {
  dispatch(playerDidPause())
  void dispatch(saveBookmark())
  dispatch(stopProgressTimer())
}

const onPlay = (): AppThunk => (dispatch, getState) => {
  const {audioPlayer, chromecast} = getState()
  dispatch(setTrackPlayerUIState(TRACK_PLAYER_UI_STATE_PLAYING))
  if (!chromecast.connected) dispatch(onPlaybackStarted())
  // Playback from the lock screen skips `play()`, which normally does this.
  if (audioPlayer.progressTimer === null) dispatch(dropExpiredSleepTimer())
  dispatch(actionsOnPlay())
}

const onPlaying = (): AppThunk => (dispatch, getState) => {
  if (getState().chromecast.connected) return
  dispatch(setTrackPlayerUIState(TRACK_PLAYER_UI_STATE_PLAYING))
  dispatch(playerPlaying(true, true))
}

const onPaused =
  (before: RootState): AppThunk =>
  dispatch => {
    const {audioPlayer, chromecast} = before
    if (!audioPlayer.currentEpisode) return
    dispatch(setTrackPlayerUIState(TRACK_PLAYER_UI_STATE_PAUSED))
    if (isPhonePlaying(before) && !chromecast.connected) dispatch(actionsOnPause())
  }

const onTrackEnded =
  (isFinished: boolean): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const {audioPlayer, config, netInfo, settings} = getState()
    if (!audioPlayer.currentEpisode) return
    // The user or the sleep timer may pause before the next episode is found.
    const isPaused = watchPause()
    const {downloadsDeletePlayedEpisodes} = settings.settings
    const continues = Boolean(settings.settings.playbackContinuous)
    dispatch(setInTransition({inTransition: true}))
    if (!continues) dispatch(setDontShowErrorInTransition(true))
    if (getState().playlist.playlistEpisodes.length === 0) {
      const hasNewLoadStarted = watchLoadingSessions()
      await timeout({callback: () => dispatch(repairQueue()), timeoutValue: REPAIR_QUEUE_TIMEOUT_MS, name: 'repairQueue'})
      if (hasNewLoadStarted()) return
    }
    const {playlistEpisodes, hasFailed} = getState().playlist
    // Offline, a download may still follow.
    if (playlistEpisodes.length > 0 || (hasFailed && isOffline(getState()) && !audioPlayer.offlineMode)) {
      const stopsOffline = netInfo.isOfflineBuffered && !config.audioplayer_offline_continuous_playback
      await dispatch(
        onTransition({
          playbackContinuous: continues && !stopsOffline,
          downloadsDeletePlayedEpisodes,
          downloadedEpisodesOnlyInPlaylist: audioPlayer.downloadedEpisodesOnlyInPlaylist,
          isFinished,
          isPaused,
        }),
      )
      return
    }
    dispatch(setInTransition({inTransition: false}))
    dispatch(trackAnalytics(EVENTS.PLAYER_END))
    await dispatch(onEnd({downloadsDeletePlayedEpisodes, isFinished}))
  }

/** `isFinished` only matters at the end of a track: false when the user skipped the rest. */
export const handlePlaybackStateChange =
  ({state, isFinished = true}: {state: AVPlayerEvent; isFinished?: boolean}): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    trace(`PLAYBACK_STATE: ${playbackStateText(state)}`)
    const before = getState()
    if (state !== AVPlayerEvents.Playing && before.audioPlayer.isPlaying) dispatch(playerPlaying(false))
    switch (state) {
      case AVPlayerEvents.Play:
        return dispatch(onPlay())
      case AVPlayerEvents.Playing:
        return dispatch(onPlaying())
      case AVPlayerEvents.Loading:
      case AVPlayerEvents.Buffering:
        return dispatch(setTrackPlayerUIState(TRACK_PLAYER_UI_STATE_BUFFERING))
      case AVPlayerEvents.Paused:
        return dispatch(onPaused(before))
      case AVPlayerEvents.PlaybackActiveTrackChanged:
        return dispatch(onTrackEnded(isFinished))
      default:
        return dispatch(stopProgressTimer())
    }
  }

/** Without `markAsDone` the episode keeps its progress. */
export const skipToNextTrack =
  ({markAsDone = true}: {markAsDone?: boolean} = {}): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (getState().audioPlayer.isInTransition) return
    trace(`skipToNextTrack: saveBookmark at 100% - ${markAsDone}`)
    dispatch({type: AUDIOPLAYER_SET_MARK_AS_DONE, payload: {markAsDone}})
    await dispatch(handlePlaybackStateChange({state: AVPlayerEvents.PlaybackActiveTrackChanged, isFinished: markAsDone}))
  }
