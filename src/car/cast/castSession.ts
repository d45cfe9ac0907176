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
import {latestOnly} from '#/platform/async/staleResponses'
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
import {restoreLastSave} from '#/playback/player/progress/lastSave'
import {catchUpWithOtherDevices, onPlaybackStarted, setSeekPosition} from '#/playback/player/progress/position'
import {reportPlaying} from '#/playback/player/progress/progressTimer'
import {storeFollowingEpisode} from '#/playback/player/progress/recentEpisode'
import {arriveAtBase} from '#/playback/player/progress/saveRules'
import {actionsOnPause, skipToNextTrack} from '#/playback/player/stateMachine'
import {chromecastErrorLog, isLoadPending, play, sendCurrentEpisode, session, showCastError, updateReceiverState} from './commands'
import {
  followReceiversPosition,
  getLoaded,
  holdsNewest,
  isControlledByOtherPhone,
  isOwn,
  isUserThere,
  meetReceiver,
  noteForeignCommand,
  recognize,
  returnToUser,
  setPos,
} from './place'

// Keeps the phone and the receiver at the same episode and position: while connected, the receiver's; before and after that, the phone's.

const connection = moduleState('user', () => ({
  isReconnecting: false,
  /** When the connection was lost during playback. */
  lostAt: 0,
}))

// ---- From the phone to the receiver

/** If the receiver is back within this time without its episode, playback continues. Later, such as when the user comes home, it must not start. */
const RESUME_WINDOW_MS = 60_000

const connections = latestOnly()

/** Moves the phone's playback to the receiver, unless the receiver plays for someone else or is where the user went last. */
const onReceiverConnected =
  (client: CastClient): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const isNewest = connections.begin()
    // The phone plays on until the receiver has told what it plays.
    const [status] = await Promise.all([client.getMediaStatus(), restoreLastSave()])
    await recognize(status)
    if (!isNewest()) return
    trace('[Chromecast] - Connected to castDevice')
    const isPlayingHere = isPhonePlaying(getState())
    const {lostAt} = connection.value
    connection.value.lostAt = 0
    session.value.shownID = null
    const {isChosen} = session.value
    void dispatch(saveBookmark())
    dispatch(stopProgressTimer())
    dispatch(setClient({client}))
    dispatch(setConnected(true))
    if (isPlayingHere && phone.os === 'android') void dispatch(mirrorReceiver('pause'))

    const {chromecast} = getState()
    const reported = {...getState(), chromecast: {...chromecast, mediaStatus: status, pos: status?.streamPosition ?? null}}
    const hasJustPlayedThere = !hasPassed(RESUME_WINDOW_MS, lostAt)
    const isReplaced = (isPlayingHere || isChosen || hasJustPlayedThere) && isOwn(status) && !holdsNewest(reported)
    dispatch(followStatus(isReplaced ? null : status, {isNews: false}))
    const episodeID = getReceiversEpisodeID(getState())
    trace(`[Chromecast] - mediaInfo: ${episodeID} mobile: ${getState().audioPlayer.currentEpisode?.id}`)
    // Otherwise the phone first loads the receiver's episode.
    if (!episodeID || isCurrentEpisode(getState(), episodeID)) session.value.isChosen = false
    if (episodeID) {
      if (isPlayingHere && isUserThere(getState()) && isPaused(getState())) await dispatch(play())
      return
    }
    if (isLoadPending()) return
    trace('[Chromecast] - Loading Media into chromecast')
    const isPlayingThere = isReplaced && status?.playerState === 'playing'
    await dispatch(sendCurrentEpisode(isPlayingHere || isPlayingThere || hasJustPlayedThere))
  }

// ---- From the receiver to the phone

/** The receiver has started to play, possibly with its own remote control, or after a pause or a buffer underrun. */
const onReceiverPlaying =
  (isNews: boolean): AppThunk =>
  (dispatch, getState) => {
    const {audioPlayer, chromecast} = getState()
    if (!isCurrentEpisode(getState(), getReceiversEpisodeID(getState()))) return
    // The user listens along with someone else, and may continue from there.
    if (!isOwn(chromecast.mediaStatus || null)) return void arriveAtBase(audioPlayer.duration)
    dispatch(reportPlaying({hasJustStarted: true}))
    if (isNews) dispatch(onPlaybackStarted())
  }

/** False while the receiver may still report the position before a seek, or the one that was sent with the episode. */
const canFollowPosition = ({chromecast}: RootState) => !chromecast.positionUpdateDisabled && !isLoadPending()

/** `isNews` is false for what the receiver has done before this phone connected. */
const followStatus =
  (status: MediaStatus | null, {isNews = true} = {}): AppThunk =>
  (dispatch, getState) => {
    const before = getState()
    if (!before.chromecast.connected) return
    const statusBefore = before.chromecast.mediaStatus || null
    const stateBefore = statusBefore?.playerState
    const episodeBefore = getReceiversEpisodeID(before)
    const wasUserThere = isUserThere(before)
    const isReplaced = getLoaded(status) !== getLoaded(statusBefore)
    // A later save would look newer than what the user has played on other devices since.
    if (episodeBefore && isReplaced) void dispatch(saveBookmark())
    dispatch(setMediaStatus({mediaStatus: status}))
    const episodeID = getReceiversEpisodeID(getState())
    if (isCurrentEpisode(getState(), episodeID)) session.value.shownID = episodeID
    if (episodeBefore && !episodeID && !wasUserThere && isCurrentEpisode(getState(), episodeBefore)) dispatch(returnToUser())
    if (status && isReplaced && !isLoadPending()) {
      dispatch(setPos({pos: status.streamPosition}))
      void dispatch(meetReceiver())
    }
    const follow = () => {
      if (status && canFollowPosition(getState())) dispatch(followReceiversPosition(status.streamPosition))
    }
    // What it has played before a pause counts, even if the phone was asleep meanwhile.
    if (stateBefore === 'playing' && !isReplaced) follow()
    dispatch(updateReceiverState())
    const playerState = status?.playerState
    if (playerState === 'playing' && stateBefore !== 'playing') dispatch(onReceiverPlaying(isNews))
    follow()
    // Many receivers report "buffering" before they resume.
    if (stateBefore === 'paused' && (playerState === 'playing' || playerState === 'buffering')) {
      noteForeignCommand()
      notePlay()
      dispatch(dropExpiredSleepTimer())
    }
    // Also pressed on the receiver's own remote control. It applies to the next episode too, if that is still being fetched.
    if (stateBefore === 'playing' && playerState === 'paused' && !isLoadPending()) dispatch(preventAutoplay())
    if (episodeBefore && wasUserThere && status?.idleReason === 'finished') {
      dispatch(onEpisodeFinished(episodeBefore)).catch(failure => warn(`handleTrackFinished: ${errorText(failure)}`))
    }
  }

/** Called every second while the receiver plays. */
const followPosition =
  (position: number): AppThunk =>
  (dispatch, getState) => {
    if (!getState().chromecast.connected) return
    if (canFollowPosition(getState())) dispatch(followReceiversPosition(position))
    if (isPaused(getState()) || !hasSleepTimerExpired(getState().audioPlayer.sleepTimerExpiration)) return
    void dispatch(media()).pause()
    dispatch(setSleepTimer(SLEEP_TIMER_OFF))
  }

const OTHER_PHONE_DELAY_MS = 4000

/** Plays the next episode, unless another phone controls the receiver and does it first. */
const onEpisodeFinished =
  (ended: string): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    trace('[Chromecast] handleTrackFinished')
    dispatch(setPercentageCompleted({percentageCompleted: 100}))
    const {currentEpisode} = getState().audioPlayer
    if (currentEpisode) void dispatch(storeFollowingEpisode(currentEpisode))
    if (isControlledByOtherPhone()) {
      await timer.wait(OTHER_PHONE_DELAY_MS)
      if (!isCurrentEpisode(getState(), ended) || !getState().chromecast.connected || getReceiversEpisodeID(getState())) return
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
  if (!episodeID || episodeID === session.value.shownID || !canLoadReceiversEpisode(getState())) return
  session.value.shownID = episodeID
  if (isCurrentEpisode(getState(), episodeID)) return
  trace(`[Chromecast] - Resynching with episode ${episodeID} at ${getState().chromecast.pos}`)
  dispatch(setCurrentEpisode({episodeID, autoPlayOnLoad: false, showError: false})).catch(failure => warn(`loadReceiversEpisode: ${errorText(failure)}`))
}

/** The receiver has disconnected, for any reason: leaves the phone paused where the user is. */
const onReceiverDisconnected = (): AppThunk => (dispatch, getState) => {
  connections.end()
  if (!getState().chromecast.connected) return
  trace('[Chromecast] - Disconnected from castDevice')
  const isThere = isUserThere(getState())
  connection.value.lostAt = isThere && !isPaused(getState()) ? Date.now() : 0
  if (!isThere && isCurrentEpisode(getState(), getReceiversEpisodeID(getState()))) dispatch(returnToUser())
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
  trace(`[Chromecast] - sessionEnding syncing mobile with position ${position}`)
  // The order matters: on iOS the phone has played along muted, and must not save its own position.
  void dispatch(setSeekPosition({seekTs: position, by: 'app'}))
  void dispatch(mirrorReceiver('pause'))
  dispatch(actionsOnPause())
}

/** Call when a receiver has connected. The returned function ends it. */
export const followReceiver =
  (client: CastClient): AppThunk<() => void> =>
  dispatch => {
    const stopWatching = client.watch({
      onStatus: status => dispatch(followStatus(status)),
      onPosition: position => dispatch(followPosition(position)),
    })
    dispatch(onReceiverConnected(client)).catch(failure => warn(`onReceiverConnected: ${errorText(failure)}`))
    return () => {
      stopWatching()
      dispatch(onReceiverDisconnected())
    }
  }

// ---- The session

export const onSessionStarting = () => {
  session.value.isChosen = !connection.value.isReconnecting
  if (session.value.isChosen) connection.value.lostAt = 0
  chromecastAnalytic('Session Starting', 'connected')
}

export const onStartFailed = (): AppThunk => (_dispatch, getState) => {
  const text = getState().config.error_messages.chromecast_connect_failed || errorMessages.chromecast_connect_failed
  chromecastErrorLog(text)
  session.value.isChosen = false
  // During automatic retries, only the last failure is shown.
  if (!connection.value.isReconnecting) showCastError(text)
}

const NETWORK_ERRORS = ['Network connection timed out', 'Network connection error']

export const onSessionEnded =
  (ended: CastSession, failure?: string): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    dispatch(onReceiverDisconnected())
    chromecastAnalytic('Session Ending', 'disconnected')
    trace('[Chromecast] Session Ending')
    if (!failure) return trace('[Chromecast] - session ended without error')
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
    connection.value.isReconnecting = true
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
      connection.value.isReconnecting = false
    }
    if (!isStale()) dispatch(onStartFailed())
  }

const stopReceiver = (): AppThunk<Promise<void>> => async (_dispatch, getState) => {
  if (getState().chromecast.connected) await cast.stop()
}

onSignOut({name: 'cast', end: dispatch => dispatch(stopReceiver())})
