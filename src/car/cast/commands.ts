import {currentSession} from '#/accounts/session/currentSession'
import {error, errorText, trace, warn} from '#/core/logger/logger'
import {timeOf} from '#/data/content/progress'
import {getUserId, watchSignOut} from '#/data/session/currentUser'
import {moduleState} from '#/data/session/signOutHooks'
import type {AppThunk, RootState} from '#/data/store/rootReducer'
import {getPlayerPhase, getReceiversEpisodeID, getSkipSeconds, isCurrentEpisode, isPaused} from '#/data/store/selectors'
import {setAutoPlayOnLoad} from '#/data/store/slices/audioPlayer'
import {setLoading, setPaused, setPositionUpdateDisabled} from '#/data/store/slices/chromecast'
import {showToast} from '#/design/toasts/showToast'
import {latestOnly} from '#/platform/async/staleResponses'
import {serverNow} from '#/platform/clock/clock'
import {getPosition} from '#/playback/player/calculations'
import type {MoveCause, ReceiverCommands} from '#/playback/player/contexts'
import {play as playOnPhone} from '#/playback/player/play'
import {dropExpiredSleepTimer} from '#/playback/player/playerState'
import {disownLastSave} from '#/playback/player/progress/lastSave'
import {getSavedPlace, hasArrivedAtBase} from '#/playback/player/progress/saveRules'
import {describeLoad} from './loadRequest'
import {createMark} from './mark'
import {
  followReceiversPosition,
  isOwn,
  isUserThere,
  meetReceiver,
  noteOwnCommand,
  noteOwnLoad,
  returnToUser,
  setPos,
  takeReceiversPosition,
  toReceiversSeconds,
  updateNowPlayingInfo,
  updateReceiverPosition,
} from './place'

// Commands for the cast receiver.

const NO_MEDIA = 'No media session is available'

export const chromecastErrorLog = (text: string) => error(`[Chromecast Error] ${text}`)

/** Shows one toast, even if several commands fail. */
export const showCastError = (text: string) => showToast({type: 'error', text, key: 'cast-error'})

/** Logs a failed command and rethrows the error for callers that need it. */
async function send(name: string, response: Promise<void> | undefined) {
  try {
    await response
  } catch (failure) {
    chromecastErrorLog(`${name} ${errorText(failure)}`)
    throw failure
  }
}

// ---- Loading an episode on the receiver

const loads = latestOnly()
const seeks = latestOnly()
let pendingLoads = 0

/** True while the receiver has not responded to an episode that the phone has sent. */
export const isLoadPending = () => pendingLoads > 0

export const session = moduleState('user', () => ({
  /** The user has chosen the receiver, and it has not been moved to their newest position yet. Otherwise the system or the app restores a connection. */
  isChosen: false,
  /** The last episode of the receiver that the phone has shown. */
  shownID: null as string | null,
  /** The state before the receiver unloaded its episode, which it does after a long pause, or before the connection was lost. */
  wasPlaying: false,
}))

/** Updates the state of the controls. Without an episode the receiver counts as paused. */
export const updateReceiverState = (): AppThunk => (dispatch, getState) => {
  const {mediaStatus, paused, loading} = getState().chromecast
  const playerState = mediaStatus && getReceiversEpisodeID(getState()) ? mediaStatus.playerState : null
  if (playerState === 'playing' || playerState === 'paused') session.value.wasPlaying = playerState === 'playing'
  const isReceiverPaused = playerState === 'paused' || playerState === null
  const isBusy = isLoadPending() || playerState === 'buffering' || playerState === 'loading'
  if (isReceiverPaused !== paused) dispatch(setPaused(isReceiverPaused))
  if (isBusy !== loading) dispatch(setLoading(isBusy))
}

const getPhonePosition = ({audioPlayer}: RootState) => getPosition(audioPlayer.percentageCompleted, audioPlayer.duration)

type Start = {autoplay: boolean; startTime: number}

/** Sends the phone's episode to the receiver, even if it is there already. Resolves to false when a newer load has replaced this one. */
const sendEpisode =
  ({autoplay, startTime}: Start): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const isNewest = loads.begin()
    const hasSignedOut = watchSignOut()
    const isCurrent = () => isNewest() && !hasSignedOut()
    const {currentEpisode, duration} = getState().audioPlayer
    trace(`[Chromecast] - loadMedia ${currentEpisode?.id} at position ${startTime} with duration ${duration}`)
    // A seek in the previous episode must not reach this one.
    seeks.end()
    dispatch(setPositionUpdateDisabled(false))
    pendingLoads++
    dispatch(updateReceiverState())
    try {
      const describe = describeLoad(getState(), {autoplay, startTime})
      if (!describe) throw new Error('There is no stream for a receiver')
      const session = await currentSession().catch(failure => {
        error(`[Chromecast] - failed to get session tokens: ${errorText(failure)}`)
        return null
      })
      const userId = getUserId()
      const mark = await createMark(userId ?? '', {at: serverNow(), knownAt: timeOf(getSavedPlace() ?? {})})
      const {client} = getState().chromecast
      if (!isCurrent() || !client) return false
      noteOwnCommand()
      dispatch(noteOwnLoad(mark, startTime))
      await client.loadMedia(describe({session, userId, mark}))
      if (!isCurrent()) return false
      dispatch(setPos({pos: startTime}))
      // Newer progress from another device may have arrived meanwhile.
      const position = getPhonePosition(getState())
      const seeking = Math.abs(position - startTime) > 1 && dispatch(seekTo(position))
      dispatch(setPos({pos: position}))
      await seeking
      dispatch(updateNowPlayingInfo(startTime, autoplay))
      return true
    } catch (failure) {
      if (!isCurrent()) return false
      chromecastErrorLog(`loadMedia ${errorText(failure)}`)
      showCastError('Your cast device could not play this episode, please try again')
      throw failure
    } finally {
      pendingLoads--
      dispatch(updateReceiverState())
    }
  }

/** Sends the phone's episode to the receiver at the user's position, or reloads it on the phone first if necessary. */
export const sendCurrentEpisode =
  (autoplay: boolean): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const phase = getPlayerPhase(getState())
    // After an error the phone reloads the episode first, and then loads it on the receiver.
    if (phase === 'failed') await dispatch(playOnPhone({manual: true}))
    else if (phase === 'ready') await dispatch(sendEpisode({autoplay, startTime: getPhonePosition(getState())}))
    // The phone is still loading the episode: it is sent to the receiver afterwards.
    else if (autoplay) dispatch(setAutoPlayOnLoad(true))
  }

/**
 * The phone has connected while it was loading another episode, and the user has not seen yet what the receiver plays. Only their own episode there
 * is replaced.
 */
const isUnseen = (state: RootState, autoplay: boolean): boolean =>
  getReceiversEpisodeID(state) !== null && session.value.shownID === null && !(autoplay && isOwn(state.chromecast.mediaStatus || null))

/** Moves the receiver to the phone's position. The user has seen a toast if it refuses the episode. */
const moveByLoading =
  (autoplay: boolean): AppThunk<Promise<void>> =>
  dispatch =>
    dispatch(sendCurrentEpisode(autoplay)).catch(failure => warn(`seek -> sendCurrentEpisode: ${errorText(failure)}`))

type Load = Parameters<ReceiverCommands['loadMedia']>[0]

/** Call when the phone has loaded an episode. Rejects when the receiver refuses it; the user has then seen a toast. */
const loadMedia =
  ({autoplay: isRequested = true, fromAutoplay = false, startTime = 0, playAnalyticCallback}: Load): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const {currentEpisode, fromTransition} = getState().audioPlayer
    if (!currentEpisode?.id) return
    const hasSleepTimerEnded = isRequested && fromAutoplay && dispatch(dropExpiredSleepTimer()) && fromTransition
    const autoplay = isRequested && !hasSleepTimerEnded
    if (isCurrentEpisode(getState(), getReceiversEpisodeID(getState())) && !isLoadPending()) {
      await dispatch(meetReceiver())
      if (getState().audioPlayer.currentEpisode !== currentEpisode) return
      dispatch(followReceiversPosition(getState().chromecast.pos ?? 0))
      const isPlaying = !isPaused(getState())
      const shouldPlay = autoplay || (session.value.isChosen && isPlaying)
      session.value.isChosen = false
      if (shouldPlay && !(isPlaying && isUserThere(getState()))) await dispatch(play())
    } else if (isUnseen(getState(), autoplay) || !(await dispatch(sendEpisode({autoplay, startTime})))) return
    if (autoplay) playAnalyticCallback?.()
  }

// ---- Seeking

const seekTo =
  (position: number): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const distance = Math.abs(position - (getState().chromecast.pos ?? 0))
    trace(`[Chromecast] - seek to ${position}`)
    try {
      await send('seek', getState().chromecast.client?.seek({position}))
    } catch (failure) {
      if ((failure as {code?: string} | null)?.code === NO_MEDIA) return dispatch(moveByLoading(session.value.wasPlaying))
      // The receiver plays on from where the user was before.
      if (distance > 1) disownLastSave()
    }
  }

/** Ignores position updates during the seek, since the receiver still reports the old position. */
const seekWithoutUpdates =
  (...positions: number[]): AppThunk<Promise<void>> =>
  async dispatch => {
    const isNewest = seeks.begin()
    dispatch(setPositionUpdateDisabled(true))
    for (const position of positions) if (isNewest()) await dispatch(seekTo(position))
    if (isNewest()) dispatch(setPositionUpdateDisabled(false))
  }

/**
 * True if the user is where the receiver is, so that it can play on or seek. Otherwise it plays for someone else or holds an old position: the phone
 * returns to the user's position, from which the episode has to be loaded again.
 */
const meetsUser = (): AppThunk<boolean> => (dispatch, getState) => {
  if (isUserThere(getState())) return true
  const isShown = isCurrentEpisode(getState(), getReceiversEpisodeID(getState()))
  if (isShown && !hasArrivedAtBase()) dispatch(returnToUser())
  return false
}

/** `wanted` is in the receiver's seconds. The last second is always left to play, since only playback ends an episode. */
const moveTo =
  (wanted: number, by: MoveCause, canSeek: boolean): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const length = toReceiversSeconds(getState().audioPlayer.duration, getState())
    const isAtEnd = Math.round(wanted) >= Math.round(length)
    const target = Math.max(0, isAtEnd ? Math.min(wanted, length) - 1 : wanted)
    noteOwnCommand()
    // A receiver that has unloaded its episode refuses, and then gets it again.
    const seeking = (canSeek || !getReceiversEpisodeID(getState())) && dispatch(seekWithoutUpdates(target))
    dispatch(updateReceiverPosition(target, by))
    await (seeking || dispatch(moveByLoading(!isPaused(getState()))))
  }

const seek =
  (seconds: number): AppThunk<Promise<void>> =>
  (dispatch, getState) =>
    dispatch(moveTo(toReceiversSeconds(seconds, getState()), 'app', isUserThere(getState())))

const skip =
  (seconds: number): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const canSeek = dispatch(meetsUser())
    await dispatch(moveTo((getState().chromecast.pos ?? 0) + seconds, 'skip', canSeek))
  }

// ---- Play, pause and speed

export const play = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  dispatch(dropExpiredSleepTimer())
  const state = getState()
  const {client, mediaStatus, pos} = state.chromecast
  const episodeID = getReceiversEpisodeID(state)
  // Someone else is playing it: the user listens along.
  if (isCurrentEpisode(state, episodeID) && !isOwn(mediaStatus || null) && !isPaused(state)) return
  if (state.audioPlayer.currentEpisode && !dispatch(meetsUser())) return dispatch(sendCurrentEpisode(true))
  if (!episodeID) return
  noteOwnCommand()
  const isSameLoad = loads.watch()
  if (pos) await dispatch(seekWithoutUpdates(Math.max(0, pos - 1), pos))
  if (!isSameLoad()) return
  trace('[Chromecast] - play')
  dispatch(updateNowPlayingInfo(pos, true))
  await send('Play', client?.play())
}

const pause = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const {client, pos} = getState().chromecast
  dispatch(updateNowPlayingInfo(pos, false))
  if (!getReceiversEpisodeID(getState())) return
  trace('[Chromecast] - pause')
  await send('Pause', client?.pause())
}

const setPlaybackRate =
  (rate: number): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const {client, loading, pos} = getState().chromecast
    if (loading) return false
    // Without an episode there is nothing to change: the next one is sent with the new speed.
    if (getReceiversEpisodeID(getState())) await send('setPlaybackRate', client?.setPlaybackRate(rate))
    dispatch(updateNowPlayingInfo(pos, !isPaused(getState())))
    return true
  }

/** The receiver, with the same commands as the phone's player. */
export const receiverDevice = (): AppThunk<ReceiverCommands> => (dispatch, getState) => ({
  play: () => dispatch(play()),
  pause: () => dispatch(pause()),
  async skipForward() {
    trace('[Chromecast] - skipForward')
    await dispatch(skip(getSkipSeconds(getState(), 'forward')))
  },
  async skipBackward() {
    if (getState().chromecast.loading) return
    trace('[Chromecast] - skipBackward')
    await dispatch(skip(-getSkipSeconds(getState(), 'back')))
  },
  seek: seconds => dispatch(seek(seconds)),
  reload: () => dispatch(moveByLoading(!isPaused(getState()))),
  loadMedia: loaded => dispatch(loadMedia(loaded)),
  takePosition: skippedSeconds => dispatch(takeReceiversPosition(skippedSeconds)),
  isForUser: () => isOwn(getState().chromecast.mediaStatus || null),
  setPlaybackRate: rate => dispatch(setPlaybackRate(rate)).catch(() => false),
})
