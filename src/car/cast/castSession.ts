import {errorMessages} from '#/core/config/texts'
import {errorText, trace, warn} from '#/core/logger/logger'
import {SLEEP_TIMER_OFF} from '#/core/names/player'
import {chromecastAnalytic} from '#/data/analytics/track'
import {watchSignOut} from '#/data/session/currentUser'
import {moduleState, onSignOut} from '#/data/session/signOutHooks'
import type {AppThunk, RootState} from '#/data/store/rootReducer'
import {getPlayerPhase, getReceiversEpisodeID, isCurrentEpisode, isLoadingEpisode, isPaused, isPhonePlaying} from '#/data/store/selectors'
import {setPercentageCompleted} from '#/data/store/slices/audioPlayer'
import {setClient, setConnected, setMediaStatus, setPositionUpdateDisabled} from '#/data/store/slices/chromecast'
import {cast} from '#/platform/cast/cast'
import type {CastClient, CastSession, MediaStatus} from '#/platform/cast/contract'
import {hasPassed} from '#/platform/clock/clock'
import {phone} from '#/platform/phone/phone'
import {timer} from '#/platform/timer/timer'
import {hasSleepTimerExpired} from '#/playback/player/calculations'
import {mirrorReceiver, preventAutoplay, stopProgressTimer} from '#/playback/player/commands'
import {setCurrentEpisode} from '#/playback/player/loading'
import {notePlay} from '#/playback/player/loadingSession'
import {media} from '#/playback/player/media'
import {dropExpiredSleepTimer, setSleepTimer} from '#/playback/player/playerState'
import {saveBookmark} from '#/playback/player/progress/bookmarks'
import {catchUpWithOtherDevices, onPlaybackStarted, setSeekPosition} from '#/playback/player/progress/position'
import {reportPlaying} from '#/playback/player/progress/progressTimer'
import {arriveAtBase, getBase, hasArrivedAtBase, setBase} from '#/playback/player/progress/saveRules'
import {actionsOnPause, skipToNextTrack} from '#/playback/player/stateMachine'
import {chromecastErrorLog, compareWithReceiver, isLoadPending, sendCurrentEpisode, showCastError, updateReceiverState} from './commands'
import {claim, isControlledByOtherPhone, isOwn, noteForeignCommand, noteReceiversEpisode, restoreOwn, setPos, updateReceiverPosition} from './place'

// Keeps the phone and the receiver at the same episode and position: while connected, the receiver's; before and after that, the phone's.

const session = moduleState('user', () => ({
  /** The last episode of the receiver that was loaded on the phone, so that it is loaded only once. */
  lastLoadedID: null as string | null,
  /** When the connection was lost during playback. If the receiver soon reconnects without its episode, playback continues. */
  lostAt: 0,
  isReconnecting: false,
  /** What the receiver played for this user when it disconnected, and the phone's position then. */
  left: null as {episodeID: string; position: number} | null,
}))

/** The receiver is paused with the episode that it had when it disconnected, and the user has continued on the phone: the phone's position counts. */
function isLeftover({audioPlayer: {currentEpisode, position}}: RootState, {mediaInfo, playerState}: MediaStatus): boolean {
  const {left} = session.value
  if (playerState !== 'paused' || !left || mediaInfo?.customData?.id !== left.episodeID || !currentEpisode) return false
  return currentEpisode.id !== left.episodeID || position !== left.position
}

// ---- From the phone to the receiver

/** A later reconnection, such as when the user comes home, must not start playback. */
const RESUME_WINDOW_MS = 60_000

/** Call when a receiver has connected. Moves the phone's playback there, unless the receiver already has an episode. */
export const onReceiverConnected =
  (client: CastClient): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    trace('[Chromecast] - Connected to castDevice')
    const isPlayingHere = isPhonePlaying(getState())
    const shouldPlay = isPlayingHere || !hasPassed(RESUME_WINDOW_MS, session.value.lostAt)
    Object.assign(session.value, {lastLoadedID: null, lostAt: 0})
    void dispatch(saveBookmark())
    dispatch(stopProgressTimer())
    dispatch(setClient({client}))
    dispatch(setConnected(true))
    if (isPlayingHere && phone.os === 'android') void dispatch(mirrorReceiver('pause'))

    const [status] = await Promise.all([client.getMediaStatus(), restoreOwn()])
    if (getState().chromecast.client !== client) return
    // The phone's own position: the next line replaces it with the receiver's.
    const {percentageCompleted} = getState().audioPlayer
    dispatch(followStatus(status))
    session.value.left = null
    const episodeID = getReceiversEpisodeID(getState())
    trace(`[Chromecast] - mediaInfo: ${episodeID} mobile: ${getState().audioPlayer.currentEpisode?.id}`)
    if (episodeID) return dispatch(compareWithReceiver(percentageCompleted))
    if (isLoadPending()) return
    trace('[Chromecast] - Loading Media into chromecast')
    await dispatch(sendCurrentEpisode(shouldPlay))
  }

// ---- From the receiver to the phone

/** The receiver has started to play, possibly with its own remote control, or after a pause or a buffer underrun. */
const onReceiverPlaying = (): AppThunk => (dispatch, getState) => {
  const episodeID = getReceiversEpisodeID(getState())
  if (!isCurrentEpisode(getState(), episodeID)) return
  // Another user's episode is not tracked as this user's, who listens along and may continue from there.
  if (!isOwn(episodeID)) return setBase(getBase(), {hasArrived: true})
  dispatch(reportPlaying({hasJustStarted: true}))
  dispatch(onPlaybackStarted())
}

/** False while the receiver may still report the position before a seek, or the one that was sent with the episode. */
const canFollowPosition = ({chromecast}: RootState) => !chromecast.positionUpdateDisabled && !isLoadPending()

export const followStatus =
  (reported: MediaStatus | null): AppThunk =>
  (dispatch, getState) => {
    const status = reported && isLeftover(getState(), reported) ? null : reported
    const stateBefore = (getState().chromecast.mediaStatus || null)?.playerState
    const episodeBefore = getReceiversEpisodeID(getState())
    dispatch(setMediaStatus({mediaStatus: status}))
    const episodeID = getReceiversEpisodeID(getState())
    if (isCurrentEpisode(getState(), episodeID)) session.value.lastLoadedID = episodeID
    if (!isLoadPending()) noteReceiversEpisode(episodeID)
    dispatch(updateReceiverState())
    const playerState = status?.playerState
    if (playerState === 'playing' && stateBefore !== 'playing') dispatch(onReceiverPlaying())
    if (status && canFollowPosition(getState())) dispatch(updateReceiverPosition(status.streamPosition))
    if (episodeBefore && !episodeID) dispatch(leaveOtherUsersPosition(episodeBefore))
    // Another phone has replaced or stopped it. A later save would look newer than what the user has played on other devices since.
    if (episodeBefore && episodeID !== episodeBefore) void dispatch(saveBookmark())
    // Many receivers report "buffering" before they resume.
    if (stateBefore === 'paused' && (playerState === 'playing' || playerState === 'buffering')) {
      noteForeignCommand()
      notePlay()
      dispatch(dropExpiredSleepTimer())
    }
    // Also pressed on the receiver's own remote control. It applies to the next episode too, if that is still being fetched.
    if (stateBefore === 'playing' && playerState === 'paused' && !isLoadPending()) dispatch(preventAutoplay())
    if (episodeBefore && !episodeID && status?.idleReason === 'finished') {
      dispatch(onEpisodeFinished(episodeBefore)).catch(failure => warn(`handleTrackFinished: ${errorText(failure)}`))
    }
  }

/** After showing another user's episode, the phone returns to where this user is. */
const leaveOtherUsersPosition =
  (episodeID: string | null): AppThunk =>
  (dispatch, getState) => {
    const isShown = isCurrentEpisode(getState(), episodeID) && getPlayerPhase(getState()) === 'ready'
    // An episode that was paused at an old position may also be this user's.
    if (!isShown || (isOwn(episodeID) && hasArrivedAtBase())) return
    void dispatch(setSeekPosition({seekTs: Math.round(arriveAtBase(getState().audioPlayer.duration)), by: 'app'}))
  }

/** Called every second while the receiver plays. */
export const followPosition =
  (position: number): AppThunk =>
  (dispatch, getState) => {
    if (canFollowPosition(getState())) dispatch(updateReceiverPosition(position))
    if (isPaused(getState()) || !hasSleepTimerExpired(getState().audioPlayer.sleepTimerExpiration)) return
    void dispatch(media()).pause()
    dispatch(setSleepTimer(SLEEP_TIMER_OFF))
  }

const OTHER_PHONE_DELAY_MS = 4000

/** Plays the next episode, unless another phone controls the receiver and does it first. */
const onEpisodeFinished =
  (ended: string): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const isStale = () => !isCurrentEpisode(getState(), ended) || !isOwn(ended)
    if (isStale()) return
    trace('[Chromecast] handleTrackFinished')
    dispatch(setPercentageCompleted({percentageCompleted: 100}))
    if (isControlledByOtherPhone()) {
      await timer.wait(OTHER_PHONE_DELAY_MS)
      if (isStale() || !getState().chromecast.connected || getReceiversEpisodeID(getState())) return
    }
    await dispatch(skipToNextTrack({markAsDone: true}))
  }

/** True when no episode is loading on the phone or the receiver. */
export const canLoadReceiversEpisode = (state: RootState): boolean => {
  // Wait for the user's tier, which decides which episodes may be opened.
  return state.chromecast.connected && !isLoadingEpisode(state) && !isLoadPending() && Boolean(state.customer.customer.entitlement)
}

/** Loads the receiver's episode on the phone, if another phone has cast it or it was playing before this phone connected. */
export const loadReceiversEpisode = (): AppThunk => (dispatch, getState) => {
  const episodeID = getReceiversEpisodeID(getState())
  if (!episodeID || episodeID === session.value.lastLoadedID || !canLoadReceiversEpisode(getState())) return
  session.value.lastLoadedID = episodeID
  if (isCurrentEpisode(getState(), episodeID)) return
  trace(`[Chromecast] - Resynching with episode ${episodeID} at ${getState().chromecast.pos}`)
  dispatch(setCurrentEpisode({episodeID, autoPlayOnLoad: false, showError: false})).catch(failure => warn(`loadReceiversEpisode: ${errorText(failure)}`))
}

/** Call when the receiver has disconnected, for any reason: leaves the phone paused at the receiver's position. */
export const onReceiverDisconnected = (): AppThunk => (dispatch, getState) => {
  if (!getState().chromecast.connected) return
  trace('[Chromecast] - Disconnected from castDevice')
  session.value.lostAt = isPaused(getState()) ? 0 : Date.now()
  const episodeID = getReceiversEpisodeID(getState())
  dispatch(leaveOtherUsersPosition(episodeID))
  const {currentEpisode, position} = getState().audioPlayer
  // While still connected, so that it is saved as the receiver's position, not the phone's.
  void dispatch(saveBookmark())
  dispatch(setConnected(false))
  dispatch(setClient({client: null}))
  dispatch(setMediaStatus({mediaStatus: null}))
  dispatch(setPositionUpdateDisabled(false))
  dispatch(setPos({pos: null}))
  if (!currentEpisode) return
  // Also cancels the autoplay of an episode that was still loading for the receiver.
  dispatch(preventAutoplay())
  if (getPlayerPhase(getState()) === 'loading') return
  session.value.left = episodeID && isOwn(episodeID) ? {episodeID, position} : null
  trace(`[Chromecast] - sessionEnding syncing mobile with position ${position}`)
  // The order matters: on iOS the phone has played along muted, and must not save its own position.
  void dispatch(setSeekPosition({seekTs: position, by: 'app'}))
  void dispatch(mirrorReceiver('pause'))
  dispatch(actionsOnPause())
}

// ---- The session

export const onSessionStarting = () => {
  if (!session.value.isReconnecting) session.value.lostAt = 0
  chromecastAnalytic('Session Starting', 'connected')
}

export const onStartFailed = (): AppThunk => (_dispatch, getState) => {
  const text = getState().config.error_messages.chromecast_connect_failed || errorMessages.chromecast_connect_failed
  chromecastErrorLog(text)
  // During automatic retries, only the last failure is shown.
  if (!session.value.isReconnecting) showCastError(text)
}

const NETWORK_ERRORS = ['Network connection timed out', 'Network connection error']

export const onSessionEnded =
  (ended: CastSession, failure?: string): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    dispatch(onReceiverDisconnected())
    chromecastAnalytic('Session Ending', 'disconnected')
    if (!failure) {
      trace('[Chromecast] - session ended without error')
      // After a network failure the receiver may keep playing for this user; after a normal end it no longer does.
      return claim(null)
    }
    chromecastErrorLog(`sessionEnding: ${failure}`)
    const episodeId = getState().audioPlayer.currentEpisode?.id
    if (!episodeId || !NETWORK_ERRORS.includes(failure)) return
    const {deviceId} = await ended.getCastDevice()
    await dispatch(reconnectWithRetries({retries: 3, deviceId, episodeId}))
  }

const RETRY_MS = 5000

/** Reconnects to the receiver after a network failure, unless the user has signed out, reconnected or opened another episode. */
const reconnectWithRetries =
  ({retries, deviceId, episodeId}: {retries: number; deviceId: string; episodeId: string}): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const hasSignedOut = watchSignOut()
    const isStale = () => hasSignedOut() || getState().chromecast.connected || !isCurrentEpisode(getState(), episodeId)
    session.value.isReconnecting = true
    try {
      for (let left = retries; !isStale(); left--) {
        trace(`[Chromecast] - reconnectWithRetries: ${left}`)
        try {
          await dispatch(catchUpWithOtherDevices())
          if (isStale()) return
          await cast.sessionManager()?.startSession(deviceId)
          return trace('[Chromecast] - reconnectWithRetries succeeded')
        } catch (failure) {
          chromecastErrorLog(errorText(failure))
        }
        if (left === 0) break
        await timer.wait(RETRY_MS)
      }
    } finally {
      session.value.isReconnecting = false
    }
    if (!isStale()) dispatch(onStartFailed())
  }

const stopReceiver = (): AppThunk<Promise<void>> => async (_dispatch, getState) => {
  if (getState().chromecast.connected) await cast.stop()
}

onSignOut({name: 'cast', end: dispatch => dispatch(stopReceiver())})
