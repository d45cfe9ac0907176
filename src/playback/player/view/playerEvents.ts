import {error, errorText, trace, warn} from '#/core/logger/logger'
import {type AVPlayerEvent, AVPlayerEvents, EVENT_SOURCE, EVENT_TYPE, READY_STATES} from '#/core/names/player'
import {EVENTS} from '#/data/analytics/events'
import type {AppThunk} from '#/data/store/rootReducer'
import {
  resetEventSource,
  setAvailableQualities,
  setDuration,
  setIsSeeking,
  setLanguages,
  setPresentationMode,
  setWaitingForMetadata,
} from '#/data/store/slices/audioPlayer'
import {setPlayerVisibility} from '#/navigation/playerVisibility'
import {phone} from '#/platform/phone/phone'
import type {Handlers} from '#/platform/player/contract'
import {PlayerControl} from '#/platform/player/playerControl'
import {SKIP_SECONDS, TIME_STEP_SECONDS} from '#/platform/player/timeSteps'
import {timer} from '#/platform/timer/timer'
import {resumeEngine, TIME_TO_RESUME_DOWNLOADS_AFTER_TRACK_LOADED} from '#/playback/downloads/commands'
import * as adapter from '../adapter'
import {getPlaybackError, sortAvailableQualities} from '../calculations'
import {setPentheraDisableAutoAnalytics} from '../commands'
import {onLoad} from '../loading'
import {media, onRemoteCommand} from '../media'
import {trackAnalytics, trackPlayAnalytics} from '../playerAnalytics'
import {showPlaybackErrorAlert} from '../playerState'
import {updatePosition} from '../progress/position'
import {playStreamInstead} from '../reload'
import {isPausedDueToBuffering} from '../stallHandler'
import {handlePlaybackStateChange} from '../stateMachine'
import {restoreLanguages} from './languages'

const ENGAGED_SECONDS = 60
const SAME_END_MS = 5000
const SAME_SEEK_MS = 750 // Android sends some seek events twice
const ARRIVED_SECONDS = 5

/** The lock screen reports its skip buttons as seeks. Those of iOS may skip by other intervals than ours, so any short seek counts as a skip. */
const isSkip = (seconds: number) => Math.abs(seconds) <= SKIP_SECONDS.forward

// Module state, because the media outlives the view that plays it.
let lastEndDate: number | null = null
const engagement = {isReported: false, seconds: 0}

/**
 * Maps the events of the phone's player to state, analytics and, while casting, to commands for the receiver: the lock screen and headsets
 * only control the phone's player.
 */
export const createPlayerEvents = (): AppThunk<Handlers> => (dispatch, getState) => {
  const {loadMedia, skipForward, skipBackward, seek} = dispatch(media())
  let lastBandwidth = 0
  let restoreLanguage = restoreLanguages()
  let seekStart: number | null = null
  let seekSource: string = EVENT_SOURCE.REMOTE
  let lastSeekDate: number | null = null

  const isCasting = () => getState().chromecast.connected
  const changeState = (state: AVPlayerEvent) =>
    void dispatch(handlePlaybackStateChange({state})).catch(failure => warn(`Player -> ${state}: ${errorText(failure)}`))

  function countEngagement() {
    if (engagement.isReported) return
    if (engagement.seconds < ENGAGED_SECONDS) {
      engagement.seconds += TIME_STEP_SECONDS[phone.os] / (getState().audioPlayer.speed || 1)
      return
    }
    trace('[Engagement] 60 seconds of listening reached for Engagement-Listen')
    dispatch(trackAnalytics(EVENTS.ENGAGED_LISTEN))
    engagement.isReported = true
  }

  function followPosition(currentTime: number) {
    const {isSeeking, seekTo} = getState().audioPlayer
    // While a seek is in progress the player still reports the old position.
    if (isSeeking && Math.abs(currentTime - (seekTo ?? 0)) > ARRIVED_SECONDS) return
    dispatch(updatePosition({currentTime, by: 'play'}))
    if (isSeeking) dispatch(setIsSeeking({isSeeking: false, seekTo: null}))
  }

  function forwardSeek(jump: number, to: number) {
    if (jump === SKIP_SECONDS.forward) skipForward()
    else if (jump === -SKIP_SECONDS.back) skipBackward()
    // Relative to the receiver, whose position differs from the phone's.
    else if (isSkip(jump)) seek(getState().audioPlayer.position + jump, 'skip')
    else seek(to)
  }

  return {
    onPlay({isRemote}) {
      trace(`[Theoplayer] - onPlay: ${isRemote ? EVENT_SOURCE.REMOTE : getState().audioPlayer.playSource}`)
      if (!isCasting()) dispatch(trackPlayAnalytics())
      if (isRemote) void dispatch(onRemoteCommand('play'))
      dispatch(resetEventSource({eventType: EVENT_TYPE.EVENT_PLAY}))
      changeState(AVPlayerEvents.Play)
    },
    onPlaying() {
      changeState(AVPlayerEvents.Playing)
      dispatch(setPentheraDisableAutoAnalytics(false))
      if (phone.os === 'ios') timer.setTimeout(() => dispatch(resumeEngine()), TIME_TO_RESUME_DOWNLOADS_AFTER_TRACK_LOADED)
    },
    onPause({isRemote}) {
      const {pauseSource, waitingForMetadata} = getState().audioPlayer
      if (isRemote && !isPausedDueToBuffering()) void dispatch(onRemoteCommand('pause'))
      // Ignore the pause of a player that was cleared, and of the previous episode while the next one is loading.
      if (!PlayerControl.getPlayer()?.source || waitingForMetadata) return
      trace(`[Theoplayer] - onPause: ${isRemote ? EVENT_SOURCE.REMOTE : pauseSource}`)
      if (!isCasting()) dispatch(trackAnalytics(EVENTS.PLAYER_PAUSE))
      dispatch(resetEventSource({eventType: EVENT_TYPE.EVENT_PAUSE}))
      changeState(AVPlayerEvents.Paused)
    },
    onTimeChanged({currentTime}) {
      countEngagement()
      if (!isCasting()) followPosition(Math.round(currentTime / 1000))
    },
    onEnd({date}) {
      const isRepeated = lastEndDate !== null && date - lastEndDate < SAME_END_MS
      lastEndDate = date
      if (isRepeated) trace('[Theoplayer] - OnEnd Fired Incorrectly, Ignore')
      // While casting, the receiver reports the end of an episode.
      else if (!isCasting()) changeState(AVPlayerEvents.PlaybackActiveTrackChanged)
    },
    onError(failure) {
      error('[Theoplayer] Error', {...failure, code: getPlaybackError(failure)})
      if (!dispatch(playStreamInstead(failure))) dispatch(showPlaybackErrorAlert())
    },
    onDurationChange({duration}) {
      if (duration === 0) return
      trace(`[Theoplayer] - Duration Change - ${duration / 1000}`)
      dispatch(setDuration({duration: duration / 1000}))
      if (!getState().audioPlayer.waitingForMetadata) return
      dispatch(onLoad(loadMedia)).catch(failure => warn(`Player -> onLoad: ${errorText(failure)}`))
      dispatch(setWaitingForMetadata(false))
    },
    onReadyStateChange: ({readyState = 0}) => trace(`[Theoplayer] - Ready State: ${READY_STATES[readyState]}`),
    onWaiting() {
      trace('[Theoplayer] - Waiting')
      changeState(AVPlayerEvents.Buffering)
    },
    onLoadStart: () => trace('[Theoplayer] - onLoadStart'),
    onCanPlay: () => trace('[Theoplayer] - onCanPlay'),
    onLoadedData: () => trace('[TheoPlayer] - onLoadedData'),
    onSeeking({initialSeekVal, eventData: {date}}) {
      const source = getState().audioPlayer.seekSource
      dispatch(resetEventSource({eventType: EVENT_TYPE.EVENT_SEEK}))
      // A second seek by the app itself has its own source.
      const isRepeated = phone.os === 'android' && source === EVENT_SOURCE.REMOTE && lastSeekDate !== null && date - lastSeekDate < SAME_SEEK_MS
      lastSeekDate = date
      if (isRepeated) {
        trace('Invalid Android double onSeeking event')
        return
      }
      trace(`[TheoPlayer] - Seeking: ${source}`)
      seekSource = source
      seekStart = initialSeekVal
      if (source !== EVENT_SOURCE.REMOTE || isCasting()) return
      // Seeks on the lock screen bypass the app's own commands, which update the position themselves.
      const position = adapter.getProgress()
      dispatch(updatePosition({currentTime: Math.round(position), by: isSkip(position - initialSeekVal) ? 'skip' : 'choice'}))
    },
    onSeeked({finalSeekValue}) {
      trace('[TheoPlayer] - Seeked')
      lastEndDate = null
      // During playback, the next time update ends the seek.
      if (!getState().audioPlayer.isPlaying) dispatch(setIsSeeking({isSeeking: false, seekTo: null}))
      if (!seekStart) return
      const jump = Math.round(finalSeekValue - seekStart)
      if (!isCasting()) {
        if (jump !== 0 && seekSource !== EVENT_SOURCE.FROM_APP_IGNORE) dispatch(trackAnalytics(jump > 0 ? EVENTS.PLAYER_FAST_FORWARD : EVENTS.PLAYER_REWIND))
      } else if (seekSource !== EVENT_SOURCE.FROM_APP_IGNORE) forwardSeek(jump, finalSeekValue)
    },
    onPresentationModeChange({presentationMode, previousPresentationMode}) {
      trace(`[TheoPlayer] - onPresentationModeChange ${previousPresentationMode} -> ${presentationMode}`)
      dispatch(setPresentationMode(presentationMode))
      phone.lockOrientation(presentationMode === 'fullscreen' ? 'landscape' : 'portrait')
      const comesBack = previousPresentationMode === 'picture-in-picture' && presentationMode === 'inline'
      if (comesBack && getState().audioPlayer.currentEpisode) dispatch(setPlayerVisibility(true))
    },
    onSourceChange() {
      trace('[TheoPlayer] - onSourceChange')
      lastBandwidth = 0
      restoreLanguage = restoreLanguages()
      Object.assign(engagement, {isReported: false, seconds: 0})
    },
    onMediaTrackList({subType, trackType, track}) {
      if (subType === 'add' && trackType === 'video') dispatch(setAvailableQualities(sortAvailableQualities({track})))
    },
    onLanguagesChange(languages) {
      dispatch(setLanguages(languages))
      restoreLanguage(languages)
    },
    onActiveQualityChanged({qualities: {bandwidth}}) {
      if (bandwidth === lastBandwidth) return
      lastBandwidth = bandwidth
      trace(`[ABR]: ${Math.round(bandwidth / 10000)} kbps`)
    },
  }
}
