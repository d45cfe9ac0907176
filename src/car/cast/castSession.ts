import {errorMessages} from '#/core/config/texts'
import {errorText, trace, warn} from '#/core/logger/logger'
import {SLEEP_TIMER_OFF} from '#/core/names/player'
import {chromecastAnalytic} from '#/data/analytics/track'
import {watchSignOut} from '#/data/session/currentUser'
import {moduleState, onSignOut} from '#/data/session/signOutHooks'
import type {AsyncAction, RootState} from '#/data/store/rootReducer'
import {getReceiversEpisodeID, isCurrentEpisode, isPaused, isPhonePlaying} from '#/data/store/selectors'
import {AUDIOPLAYER_PLAY, setPercentageCompleted} from '#/data/store/slices/audioPlayer'
import {setClient, setConnected, setMediaStatus, setPositionUpdateDisabled} from '#/data/store/slices/chromecast'
import {cast} from '#/platform/cast/cast'
import type {CastClient, CastSession, MediaStatus} from '#/platform/cast/contract'
import {hasPassed} from '#/platform/clock/clock'
import {phone} from '#/platform/phone/phone'
import {timer} from '#/platform/timer/timer'
import {hasSleepTimerExpired} from '#/playback/player/calculations'
import {mirrorReceiver, setSeekPosition, stopProgressTimer} from '#/playback/player/commands'
import {setCurrentEpisode} from '#/playback/player/loading'
import {media} from '#/playback/player/media'
import {dropExpiredSleepTimer, setSleepTimer} from '#/playback/player/playerState'
import {reportPlaying, saveBookmark} from '#/playback/player/progress/bookmarks'
import {beginListening, catchUpWithOtherDevices} from '#/playback/player/progress/listening'
import {actionsOnPause, skipToNextTrack} from '#/playback/player/stateMachine'
import {chromecastErrorLog, isLoadUnderWay, seek, sendWhatPhoneShows, showReceiversState, tellListener} from './commands'
import {claim, followPlace, isOwn, isSteeredElsewhere, isTakenUp, noteSteering, recogniseOwn, setPos} from './place'

// Phone and receiver show the same episode at the same place: while they are connected the receiver's, before and after that the phone's.

const session = moduleState('user', () => ({
  /** The receiver's episode that the phone has shown, or tried to show. Only another one is news. */
  known: null as string | null,
  /** When the receiver was lost in the middle of playing: if it soon comes back without its episode, it plays on. */
  brokeOffAt: 0,
  isReconnecting: false,
}))

// ---- From the phone to the receiver

/** A session that the system takes up later, as when the listener comes home, begins nothing by itself. */
const SOON_MS = 60_000

/** The device has connected. What the phone plays goes on there, unless the receiver has an episode itself. */
export const meetReceiver =
  (client: CastClient): AsyncAction =>
  async (dispatch, getState) => {
    trace('[Chromecast] - Connected to castDevice')
    const isPlayingHere = isPhonePlaying(getState())
    const playsOn = isPlayingHere || !hasPassed(SOON_MS, session.value.brokeOffAt)
    Object.assign(session.value, {known: null, brokeOffAt: 0})
    void dispatch(saveBookmark())
    dispatch(stopProgressTimer())
    dispatch(setClient({client}))
    dispatch(setConnected(true))
    if (isPlayingHere && phone.os === 'android') void dispatch(mirrorReceiver('pause'))

    const [status] = await Promise.all([client.getMediaStatus(), recogniseOwn()])
    if (getState().chromecast.client !== client) return
    dispatch(followStatus(status))
    const episodeID = getReceiversEpisodeID(getState())
    trace(`[Chromecast] - mediaInfo: ${episodeID} mobile: ${getState().audioPlayer.currentEpisode?.id}`)
    if (episodeID || isLoadUnderWay()) return
    trace('[Chromecast] - Loading Media into chromecast')
    await dispatch(sendWhatPhoneShows(playsOn))
  }

// ---- From the receiver to the phone

/** The receiver starts to play, also after a pause or a stall. Its own remote control may have done it. */
const beginSound = (): AsyncAction<void> => (dispatch, getState) => {
  const episodeID = getReceiversEpisodeID(getState())
  // Another phone's episode does not count as this user's.
  if (!isOwn(episodeID) || !isCurrentEpisode(getState(), episodeID)) return
  dispatch(reportPlaying({hasJustBegun: true}))
  dispatch(beginListening(seconds => dispatch(seek(seconds, false)))).catch(failure => warn(`beginListening: ${errorText(failure)}`))
}

export const followStatus =
  (status: MediaStatus | null): AsyncAction<void> =>
  (dispatch, getState) => {
    const stateBefore = (getState().chromecast.mediaStatus || null)?.playerState
    const episodeBefore = getReceiversEpisodeID(getState())
    dispatch(setMediaStatus({mediaStatus: status}))
    const episodeID = getReceiversEpisodeID(getState())
    if (isCurrentEpisode(getState(), episodeID)) session.value.known = episodeID
    dispatch(showReceiversState())
    const playerState = status?.playerState
    if (playerState === 'playing' && stateBefore !== 'playing') dispatch(beginSound())
    if (status && !getState().chromecast.positionUpdateDisabled) dispatch(followPlace(status.streamPosition))
    // Many a receiver fills its buffer before it plays on.
    if (stateBefore === 'paused' && (playerState === 'playing' || playerState === 'buffering')) {
      noteSteering()
      dispatch(dropExpiredSleepTimer())
    }
    if (episodeBefore && !episodeID && status?.idleReason === 'finished') {
      dispatch(moveOn(episodeBefore)).catch(failure => warn(`handleTrackFinished: ${errorText(failure)}`))
    }
  }

/** Once a second while the receiver plays. */
export const followPosition =
  (position: number): AsyncAction<void> =>
  (dispatch, getState) => {
    if (!getState().chromecast.positionUpdateDisabled) dispatch(followPlace(position))
    if (isPaused(getState()) || !hasSleepTimerExpired(getState().audioPlayer.sleepTimerExpiration)) return
    void dispatch(media()).pause()
    dispatch(setSleepTimer(SLEEP_TIMER_OFF))
  }

const OTHERS_TURN_MS = 4000

/** Another phone's episode is followed by whatever that phone puts there. */
const moveOn =
  (ended: string): AsyncAction =>
  async (dispatch, getState) => {
    const isOver = () => !isCurrentEpisode(getState(), ended) || !isOwn(ended)
    if (isOver()) return
    trace('[Chromecast] handleTrackFinished')
    dispatch(setPercentageCompleted({percentageCompleted: 100}))
    if (isSteeredElsewhere()) {
      await timer.wait(OTHERS_TURN_MS)
      if (isOver() || !getState().chromecast.connected || getReceiversEpisodeID(getState())) return
    }
    await dispatch(skipToNextTrack({markAsDone: true}))
  }

/** No episode is on its way into the phone's player, or from there to the receiver. */
export const canTakeEpisode = (state: RootState): boolean => {
  const {currentEpisode, loadingSessionsInProgress, shouldRetryOnPlay} = state.audioPlayer
  const isSettled = loadingSessionsInProgress.length === 0 && (!currentEpisode || isTakenUp(state) || shouldRetryOnPlay)
  // Until the listener's tier is known, nobody can say what may be opened.
  return state.chromecast.connected && isSettled && !isLoadUnderWay() && Boolean(state.customer.customer.entitlement)
}

/** Takes over what somebody else has put on the receiver, or what it played before this phone came. */
export const takeReceiversEpisode = (): AsyncAction<void> => (dispatch, getState) => {
  const episodeID = getReceiversEpisodeID(getState())
  if (!episodeID || episodeID === session.value.known || !canTakeEpisode(getState())) return
  session.value.known = episodeID
  if (isCurrentEpisode(getState(), episodeID)) return
  trace(`[Chromecast] - Resynching with episode ${episodeID} at ${getState().chromecast.pos}`)
  dispatch(setCurrentEpisode({episodeID, autoPlayOnLoad: false, showError: false})).catch(failure => warn(`takeReceiversEpisode: ${errorText(failure)}`))
}

/** The device is gone, for whatever reason: the phone stands where the receiver was, and is silent. */
export const leaveReceiver = (): AsyncAction<void> => (dispatch, getState) => {
  if (!getState().chromecast.connected) return
  trace('[Chromecast] - Disconnected from castDevice')
  session.value.brokeOffAt = isPaused(getState()) ? 0 : Date.now()
  const {currentEpisode, position, percentageCompleted} = getState().audioPlayer
  dispatch(setConnected(false))
  dispatch(setClient({client: null}))
  dispatch(setMediaStatus({mediaStatus: null}))
  dispatch(setPositionUpdateDisabled(false))
  dispatch(setPos({pos: null}))
  if (!currentEpisode) return
  // Nor does an episode begin here that was on its way to the receiver.
  dispatch({type: AUDIOPLAYER_PLAY, payload: {autoPlayOnLoad: false}})
  if (!isTakenUp(getState())) return
  trace(`[Chromecast] - sessionEnding syncing mobile with position ${position} percent ${percentageCompleted}`)
  // In this order: the phone of an iOS listener has played along, and must not tell of its own place.
  void dispatch(setSeekPosition({seekTs: position, isChosen: false}))
  void dispatch(mirrorReceiver('pause'))
  dispatch(actionsOnPause())
}

// ---- The session

export const onSessionStarting = () => {
  if (!session.value.isReconnecting) session.value.brokeOffAt = 0
  chromecastAnalytic('Session Starting', 'connected')
}

export const onStartFailed = (): AsyncAction<void> => (_dispatch, getState) => {
  const text = getState().config.error_messages.chromecast_connect_failed || errorMessages.chromecast_connect_failed
  chromecastErrorLog(text)
  // While the phone tries by itself, only the last failure is worth a word.
  if (!session.value.isReconnecting) tellListener(text)
}

const NETWORK_ERRORS = ['Network connection timed out', 'Network connection error']

export const onSessionEnded =
  (ended: CastSession, failure?: string): AsyncAction =>
  async (dispatch, getState) => {
    dispatch(leaveReceiver())
    chromecastAnalytic('Session Ending', 'disconnected')
    if (!failure) {
      trace('[Chromecast] - session ended without error')
      // After a failure the receiver may play on for this listener; from here on it is anybody's.
      return claim(null)
    }
    chromecastErrorLog(`sessionEnding: ${failure}`)
    const episodeId = getState().audioPlayer.currentEpisode?.id
    if (!episodeId || !NETWORK_ERRORS.includes(failure)) return
    const {deviceId} = await ended.getCastDevice()
    await dispatch(reconnectWithRetries({retries: 3, deviceId, episodeId}))
  }

const RETRY_MS = 5000

/** Meets the receiver again where it is, or puts the episode back there; unless the listener has turned to something else. */
const reconnectWithRetries =
  ({retries, deviceId, episodeId}: {retries: number; deviceId: string; episodeId: string}): AsyncAction =>
  async (dispatch, getState) => {
    const hasSignedOut = watchSignOut()
    const isOver = () => hasSignedOut() || getState().chromecast.connected || !isCurrentEpisode(getState(), episodeId)
    session.value.isReconnecting = true
    try {
      for (let left = retries; !isOver(); left--) {
        trace(`[Chromecast] - reconnectWithRetries: ${left}`)
        try {
          await dispatch(catchUpWithOtherDevices())
          if (isOver()) return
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
    if (!isOver()) dispatch(onStartFailed())
  }

const stopReceiver = (): AsyncAction => async (_dispatch, getState) => {
  if (getState().chromecast.connected) await cast.stop()
}

onSignOut({name: 'cast', end: dispatch => dispatch(stopReceiver())})
