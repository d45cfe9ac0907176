import {error, errorText, trace, warn} from '#/core/logger/logger'
import {type AVPlayerEvent, AVPlayerEvents, EVENT_SOURCE, EVENT_TYPE, READY_STATES} from '#/core/names/player'
import {EVENTS} from '#/data/analytics/events'
import type {AppThunk} from '#/data/store/rootReducer'
import {resetEventSource, setAvailableQualities, setDuration, setLanguages, setPresentationMode, setWaitingForMetadata} from '#/data/store/slices/audioPlayer'
import {setPlayerVisibility} from '#/navigation/playerVisibility'
import {phone} from '#/platform/phone/phone'
import type {Handlers, MovedBy} from '#/platform/player/contract'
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
import {onPausedDueToBuffering} from '../stallHandler'
import {handlePlaybackStateChange} from '../stateMachine'
import {restoreLanguages} from './languages'

const ENGAGED_SECONDS = 60
const SAME_END_MS = 5000

// Module state, because the media outlives the view that plays it.
let lastEndEventTime: number | null = null
const engagement = {isReported: false, seconds: 0}

/**
 * Maps the events of the phone's player to state, analytics and, while casting, to commands for the receiver: the lock screen and headsets
 * only control the phone's player.
 */
export const createPlayerEvents = (): AppThunk<Handlers> => (dispatch, getState) => {
  const {loadMedia, skipForward, skipBackward, seek} = dispatch(media())
  let lastActiveBandwidth = 0
  let restoreLanguage = restoreLanguages()
  let lastSeek: {seekStartValue: number; by: MovedBy; source: string} | null = null
  let hasPlayed = false // since the last seek, after which an empty buffer is no surprise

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

  function forwardSeek(jump: number, to: number, by: MovedBy) {
    if (by === 'app') return
    if (by === 'choice') seek(to)
    else if (jump === SKIP_SECONDS.forward) skipForward()
    else if (jump === -SKIP_SECONDS.back) skipBackward()
    // Relative to the receiver, whose position differs from the phone's.
    else seek(getState().audioPlayer.position + jump, 'skip')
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
      if (isRemote) void dispatch(onRemoteCommand('pause'))
      // Ignore the pause of a player that was cleared, and of the previous episode while the next one is loading.
      if (!PlayerControl.getPlayer()?.source || waitingForMetadata) return
      trace(`[Theoplayer] - onPause: ${isRemote ? EVENT_SOURCE.REMOTE : pauseSource}`)
      if (!isCasting()) dispatch(trackAnalytics(EVENTS.PLAYER_PAUSE))
      dispatch(resetEventSource({eventType: EVENT_TYPE.EVENT_PAUSE}))
      changeState(AVPlayerEvents.Paused)
    },
    onTimeChanged({currentTime}) {
      countEngagement()
      hasPlayed = true
      if (!isCasting()) dispatch(updatePosition({currentTime: Math.round(currentTime / 1000), by: 'play'}))
    },
    onEnd({date}) {
      const isRepeated = lastEndEventTime !== null && date - lastEndEventTime < SAME_END_MS
      lastEndEventTime = date
      if (isRepeated) trace('[Theoplayer] - OnEnd Fired Incorrectly, Ignore')
      // While casting, the receiver reports the end of an episode.
      else if (!isCasting()) changeState(AVPlayerEvents.PlaybackActiveTrackChanged)
    },
    onError(failure) {
      error('[Theoplayer] Error', {...failure, code: getPlaybackError(failure)})
      if (dispatch(playStreamInstead(failure))) return
      dispatch(showPlaybackErrorAlert())
      // iOS loads the stream again when the user returns to the app, and would play on.
      adapter.pause().catch(problem => warn(`onError -> pause: ${errorText(problem)}`))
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
      if (hasPlayed && !isCasting()) dispatch(onPausedDueToBuffering()).catch(failure => warn(`onPausedDueToBuffering: ${errorText(failure)}`))
    },
    onLoadStart: () => trace('[Theoplayer] - onLoadStart'),
    onCanPlay: () => trace('[Theoplayer] - onCanPlay'),
    onLoadedData: () => trace('[TheoPlayer] - onLoadedData'),
    onSeeking({initialSeekVal, by}) {
      const source = getState().audioPlayer.seekSource
      trace(`[TheoPlayer] - Seeking: ${source}`)
      dispatch(resetEventSource({eventType: EVENT_TYPE.EVENT_SEEK}))
      lastSeek = {seekStartValue: initialSeekVal, by, source}
      hasPlayed = false
      // Seeks on the lock screen bypass the app's own commands, which update the position themselves.
      if (by !== 'app' && !isCasting()) dispatch(updatePosition({currentTime: Math.round(adapter.getProgress()), by}))
    },
    onSeeked({finalSeekValue}) {
      trace('[TheoPlayer] - Seeked')
      lastEndEventTime = null
      if (!lastSeek?.seekStartValue) return
      const {seekStartValue, by, source} = lastSeek
      lastSeek = null
      const jump = Math.round(finalSeekValue - seekStartValue)
      if (isCasting()) forwardSeek(jump, finalSeekValue, by)
      else if (jump !== 0 && source !== EVENT_SOURCE.FROM_APP_IGNORE) dispatch(trackAnalytics(jump > 0 ? EVENTS.PLAYER_FAST_FORWARD : EVENTS.PLAYER_REWIND))
    },
    onPreviousPress: () => skipBackward(),
    onPresentationModeChange({presentationMode, previousPresentationMode}) {
      trace(`[TheoPlayer] - onPresentationModeChange ${previousPresentationMode} -> ${presentationMode}`)
      dispatch(setPresentationMode(presentationMode))
      phone.lockOrientation(presentationMode === 'fullscreen' ? 'landscape' : 'portrait')
      const comesBack = previousPresentationMode === 'picture-in-picture' && presentationMode === 'inline'
      if (comesBack && getState().audioPlayer.currentEpisode) dispatch(setPlayerVisibility(true))
    },
    onSourceChange() {
      trace('[TheoPlayer] - onSourceChange')
      hasPlayed = false
      lastActiveBandwidth = 0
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
      if (bandwidth === lastActiveBandwidth) return
      lastActiveBandwidth = bandwidth
      trace(`[ABR]: ${Math.round(bandwidth / 10000)} kbps`)
    },
  }
}
