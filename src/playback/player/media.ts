import {errorText, trace, warn} from '#/core/logger/logger'
import {TRACK_PLAYER_UI_STATE_PAUSED} from '#/core/names/player'
import {EVENTS, type EventName} from '#/data/analytics/events'
import type {AppThunk, RootState} from '#/data/store/rootReducer'
import {getReceiversEpisodeID, getSkipSeconds, isCurrentEpisode, isPaused, isPhonePlaying} from '#/data/store/selectors'
import {phone} from '#/platform/phone/phone'
import {timer} from '#/platform/timer/timer'
import * as adapter from './adapter'
import {getSkipAheadPosition, getSkipBackPosition} from './calculations'
import {changePlaybackRate, pause, preventAutoplay, resume} from './commands'
import type {DeviceCommands, MediaAPI} from './contexts'
import {notePlay, watchLoadingSessions} from './loadingSession'
import {play} from './play'
import {trackAnalytics, trackPlayAnalytics} from './playerAnalytics'
import {setTrackPlayerUIState} from './playerState'
import {setSeekPosition} from './progress/position'
import {connectedReceiver} from './receiver'

// The commands for playback, sent to whichever device is playing.

// ---- The phone

const RESUME_AFTER_MS = 750
let pendingResume: number | undefined
const cancelResume = () => {
  timer.clearTimeout(pendingResume)
  pendingResume = undefined
}

/** Also true while a skip has paused playback or the stream is buffering. */
const isListening = (state: RootState) => pendingResume !== undefined || isPhonePlaying(state)

/** iOS may leave playback paused after a seek. Resumes after the last of several skips (debounced), unless another episode has been loaded. */
const resumeAfterSkips = (): AppThunk => (dispatch, getState) => {
  if (phone.os !== 'ios') return
  cancelResume()
  const hasNewLoadStarted = watchLoadingSessions()
  pendingResume = timer.setTimeout(() => {
    pendingResume = undefined
    if (hasNewLoadStarted() || getState().audioPlayer.isInTransition) return
    dispatch(resume()).catch(failure => warn(`resume after a skip: ${errorText(failure)}`))
  }, RESUME_AFTER_MS)
}

/** The phone's own player, used while no receiver is connected. */
const phoneDevice = (): AppThunk<DeviceCommands> => (dispatch, getState) => ({
  play: () => dispatch(play({manual: true})),
  async pause() {
    cancelResume()
    await dispatch(pause({manual: true}))
  },
  async skipForward(resumeAfter = false) {
    if (resumeAfter || isListening(getState())) dispatch(resumeAfterSkips())
    const {duration} = getState().audioPlayer
    const seekTs = getSkipAheadPosition({duration, position: adapter.getProgress(), seconds: getSkipSeconds(getState(), 'forward')})
    await dispatch(setSeekPosition({seekTs: Math.round(seekTs), by: 'skip', manual: true}))
  },
  async skipBackward(resumeAfter = false) {
    if (resumeAfter || isListening(getState())) dispatch(resumeAfterSkips())
    const seekTs = getSkipBackPosition({position: adapter.getProgress(), seconds: getSkipSeconds(getState(), 'back')})
    await dispatch(setSeekPosition({seekTs: Math.round(seekTs), by: 'skip', manual: true}))
  },
  setPlaybackRate: speed => void dispatch(changePlaybackRate({speed})),
  async loadMedia({autoplay = false, fromAutoplay = false}) {
    if (!autoplay) {
      dispatch(setTrackPlayerUIState(TRACK_PLAYER_UI_STATE_PAUSED))
      return
    }
    trace('Continuous Playback Enabled: Autoplaying Episode ')
    await dispatch(play({fromAutoplay}))
  },
})

// ---- The device that is playing

/**
 * Sends commands to the device that is playing at the time of each call. Components get it from `MediaAPIContext`, everything else with
 * `dispatch(media()).pause()`.
 */
export const media = (): AppThunk<MediaAPI> => (dispatch, getState) => {
  const onPhone = dispatch(phoneDevice())
  const receiver = () => connectedReceiver(getState())
  /** Another phone may have loaded another episode there: a seek in this phone's episode must not move it. */
  const receiverToMove = () => {
    const episodeID = getReceiversEpisodeID(getState())
    return episodeID && !isCurrentEpisode(getState(), episodeID) ? null : receiver()
  }
  const track = (event: EventName) => dispatch(trackAnalytics(event))
  /** The phone's player tracks play and pause events itself, so `report` is only called for a receiver. */
  const sendCommand = async (command: 'play' | 'pause', report: () => void) => {
    const connected = receiver()
    // The phone's own commands do this themselves.
    if (connected && command === 'pause') dispatch(preventAutoplay())
    if (connected && command === 'play') notePlay()
    try {
      await (connected ?? onPhone)[command]()
      if (connected) report()
    } catch (failure) {
      trace(`media -> ${command}: ${errorText(failure)}`)
    }
  }
  const moveTo = (positionSeconds: number, by: 'choice' | 'skip', device = receiverToMove()) => {
    void dispatch(setSeekPosition({seekTs: Math.round(positionSeconds), by, manual: true}))
    void device?.seek(positionSeconds)
  }
  return {
    play: () => sendCommand('play', () => dispatch(trackPlayAnalytics())),
    trackAnalytics: track,
    pause: () => sendCommand('pause', () => track(EVENTS.PLAYER_PAUSE)),
    seek(positionSeconds, by = 'choice') {
      moveTo(positionSeconds, by)
      track(EVENTS.PLAYER_SCRUBEND)
    },
    restart() {
      const device = receiverToMove()
      // Someone else listens on.
      moveTo(0, 'choice', device?.isForUser() ? device : null)
    },
    skipForward(resumeAfter = false) {
      void (receiverToMove() ?? onPhone).skipForward(resumeAfter)
      track(EVENTS.PLAYER_FAST_FORWARD)
    },
    skipBackward(resumeAfter = false) {
      void (receiverToMove() ?? onPhone).skipBackward(resumeAfter)
      track(EVENTS.PLAYER_REWIND)
    },
    loadMedia(loaded) {
      track(EVENTS.PLAYER_ONLOAD)
      const load = async () => (receiver() ?? onPhone).loadMedia({...loaded, playAnalyticCallback: () => dispatch(trackPlayAnalytics())})
      load().catch(failure => warn(`media -> loadMedia: ${errorText(failure)}`))
    },
    async setPlaybackRate(rate) {
      const connected = receiver()
      if (!connected || (await connected.setPlaybackRate(rate))) onPhone.setPlaybackRate(rate)
    },
  }
}

/** Call when the lock screen, a headset or another remote source has played or paused the phone's player. */
export const onRemoteCommand =
  (command: 'play' | 'pause'): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (!connectedReceiver(getState())) {
      // It also applies to the next episode, if that is still being fetched.
      if (command === 'play') notePlay()
      else dispatch(preventAutoplay())
      return
    }
    // Android sends the same command for play and pause: the phone's player is paused and cannot know which one was meant.
    const opposite = isPaused(getState()) ? 'play' : 'pause'
    await dispatch(media())[phone.os === 'android' ? opposite : command]()
  }
