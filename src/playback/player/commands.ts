import {errorText, info, trace, warn} from '#/core/logger/logger'
import {EVENT_SOURCE, EVENT_TYPE, type EventType} from '#/core/names/player'
import {PLAYBACK_SPEED_KEY} from '#/core/storage/keys'
import {getAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import {formatTimeForPlayer} from '#/data/content/displayTexts'
import type {AppThunk} from '#/data/store/rootReducer'
import {
  AUDIOPLAYER_PAUSE,
  AUDIOPLAYER_RESET,
  AUDIOPLAYER_SET_DISABLED_PENTHERA_AUTO_ANALYTICS,
  AUDIOPLAYER_SET_PLAYER_INITIALIZED,
  AUDIOPLAYER_SET_SPEED,
  AUDIOPLAYER_STOP_PROGRESS_TIMER,
  setAutoPlayOnLoad,
  setEventSource,
} from '#/data/store/slices/audioPlayer'
import {clearPlaylist} from '#/data/store/slices/playlist'
import {phone} from '#/platform/phone/phone'
import {PlayerControl} from '#/platform/player/playerControl'
import {timer} from '#/platform/timer/timer'
import {disableAutoAnalytics} from '#/playback/downloads/commands'
import * as adapter from './adapter'
import {getClosestQuality, kilobits} from './calculations'
import {makeLoadingSessionsStale, notePause, watchLoadingSessions} from './loadingSession'
import {clearBase} from './progress/saveRules'

// Commands for the phone's player. `manual` means that the user pressed a control.

export const commandFromApp = (eventType: EventType, manual = false) =>
  setEventSource({eventType, eventSource: manual ? EVENT_SOURCE.FROM_APP_MANUAL : EVENT_SOURCE.FROM_APP_INTENTIONAL})

// ---- Pause and resume

/** Keeps an episode that is still loading from autoplaying. */
export const preventAutoplay = (): AppThunk => dispatch => {
  notePause()
  dispatch(setAutoPlayOnLoad(false))
}

/** Rejects when there is no episode or the player is not initialized. */
export const pause =
  ({manual = false}: {manual?: boolean} = {}): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const {currentEpisode, playerInitialized} = getState().audioPlayer
    dispatch(preventAutoplay())
    if (!currentEpisode) throw new Error('Attempting to pause when there is no currentEpisode')
    if (!playerInitialized) throw new Error('Attempting to call TrackPlayer.pause when player not intialized')
    trace(`Pause at ${formatTimeForPlayer(adapter.getProgress())}`)
    dispatch(commandFromApp(EVENT_TYPE.EVENT_PAUSE, manual))
    await adapter.pause()
  }

/** Resumes after the app itself has paused playback. */
export const resume = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  if (!getState().audioPlayer.paused) return
  trace('Resuming TrackPlayer')
  dispatch(commandFromApp(EVENT_TYPE.EVENT_PLAY))
  await adapter.play()
  dispatch(setAutoPlayOnLoad(false))
}

export const playerDidPause = (): AppThunk => (dispatch, getState) => {
  const {currentEpisode, percentageCompleted, duration} = getState().audioPlayer
  if (!currentEpisode) return
  dispatch({type: AUDIOPLAYER_PAUSE})
  if (!currentEpisode.id || percentageCompleted <= 0) return
  info('Listening History: playerDidPause', {episodeID: currentEpisode.id, percentageCompleted, duration, seriesID: currentEpisode.series?.id})
}

// ---- While a receiver plays

/** Plays or pauses the phone's player together with the receiver. */
export const mirrorReceiver =
  (command: 'play' | 'pause'): AppThunk<Promise<void>> =>
  async () => {
    const done = command === 'play' ? adapter.play() : adapter.pause()
    await done.catch(failure => warn(`mirrorReceiver -> ${command}: ${errorText(failure)}`))
  }

// ---- Speed

/** On iOS the phone plays along silently, and must not reach the end before the receiver does. */
const SPEED_BESIDE_RECEIVER = 0.6

export const applySpeed = (): AppThunk => (_dispatch, getState) => {
  const {audioPlayer, chromecast} = getState()
  const speed = chromecast.connected ? SPEED_BESIDE_RECEIVER : audioPlayer.speed || 1
  if (adapter.getPlaybackSpeed() !== speed) adapter.setPlaybackSpeed({speed})
}

const setSpeed =
  ({speed, playing = false}: {speed: number; playing?: boolean}): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    void setAsyncStorageItem(PLAYBACK_SPEED_KEY, speed)
    dispatch({type: AUDIOPLAYER_SET_SPEED, payload: {speed}})
    if (playing && getState().audioPlayer.playerInitialized) dispatch(applySpeed())
  }

export const changePlaybackRate =
  ({speed}: {speed: number}): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const change = setSpeed({speed, playing: !getState().audioPlayer.paused})
    // Runs again after the events that are already queued: one of them may restore the old speed.
    timer.setTimeout(() => void dispatch(change), 0)
    await dispatch(change)
  }

// ---- Video quality

/** Android selects one of the stream's qualities, iOS takes a maximum bitrate. */
const targetQuality =
  (level: 'Low' | 'Mid' | 'High'): AppThunk =>
  (_dispatch, getState) => {
    const client = PlayerControl.getPlayer()
    if (!client) return
    const {audioPlayer, config} = getState()
    const {preferredLowBitrate, preferredMidBitrate = 3_000_000, preferredHighBitrate} = config.abr
    if (phone.os === 'ios') {
      trace(`[ABR] - Targeting ${level} Bitrate`)
      const bitrate = {Low: preferredLowBitrate, Mid: preferredMidBitrate, High: preferredHighBitrate}[level]
      if (bitrate !== undefined) client.abr.preferredPeakBitRate = bitrate
      return
    }
    if (level === 'High') {
      trace('[ABR] - Removing Target Bitrate')
      client.targetVideoQuality = null
      return
    }
    const {availableQualities} = audioPlayer
    const quality = level === 'Low' ? availableQualities[0] : getClosestQuality(availableQualities, preferredMidBitrate)
    if (!quality) return
    trace(`[ABR] - Targeting ${kilobits(quality)} kbps`)
    client.targetVideoQuality = quality.uid
  }

export const setLowBitrate = () => targetQuality('Low')
export const setMidBitrate = () => targetQuality('Mid')
export const setHighBitrate = () => targetQuality('High')

// ---- The player as a whole

export const stopProgressTimer = (): AppThunk => (dispatch, getState) => {
  const {progressTimer} = getState().audioPlayer
  if (progressTimer === null) return
  trace(`Stopping Progress Timer (BackgroundTimer) ${progressTimer}`)
  timer.clearInterval(progressTimer)
  dispatch({type: AUDIOPLAYER_STOP_PROGRESS_TIMER})
}

/** Sets the player up at the user's stored speed. */
export const setupPlayer =
  (options: adapter.PlayerOptions): AppThunk<Promise<void>> =>
  async dispatch => {
    await adapter.setup(options)
    dispatch({type: AUDIOPLAYER_SET_PLAYER_INITIALIZED})
    const stored = await getAsyncStorageItem(PLAYBACK_SPEED_KEY, 1)
    await dispatch(setSpeed({speed: stored > 0 ? stored : 1})) // with a damaged value the player would refuse to play
  }

/** Stops playback and clears the player. */
export const reset =
  (uninitializePlayer = false): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    makeLoadingSessionsStale()
    const hasNewLoadStarted = watchLoadingSessions()
    dispatch(stopProgressTimer())
    if (getState().audioPlayer.playerInitialized) {
      await adapter.reset()
      if (hasNewLoadStarted()) return
      adapter.clearSource()
    }
    const {speed} = getState().audioPlayer
    clearBase()
    dispatch({type: AUDIOPLAYER_RESET, payload: {uninitializePlayer}})
    // A car lists the queue also while the player is empty.
    dispatch(clearPlaylist())
    // The user's speed applies to all episodes.
    dispatch({type: AUDIOPLAYER_SET_SPEED, payload: {speed}})
  }

/** On iOS the download engine tracks playback for analytics by itself; it must not count the loading of an episode. */
export const setPentheraDisableAutoAnalytics =
  (disable: boolean): AppThunk =>
  (dispatch, getState) => {
    if (phone.os === 'android' || disable === getState().audioPlayer.pentheraDisableAutoAnalytics) return
    dispatch({type: AUDIOPLAYER_SET_DISABLED_PENTHERA_AUTO_ANALYTICS, payload: {disable}})
    void disableAutoAnalytics(disable)
  }
