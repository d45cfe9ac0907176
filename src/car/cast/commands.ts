import {currentSession} from '#/accounts/session/currentSession'
import {error, errorText, trace, warn} from '#/core/logger/logger'
import {CAST_PLACE_KEY} from '#/core/storage/keys'
import {getAsyncStorageItem} from '#/core/storage/storage'
import {isEpisodeComplete, isNewer} from '#/data/content/progress'
import {getUserId, watchSignOut} from '#/data/session/currentUser'
import {moduleState} from '#/data/session/signOutHooks'
import type {AppThunk, RootState} from '#/data/store/rootReducer'
import {getPlayerPhase, getReceiversEpisodeID, getSkipSeconds, isCurrentEpisode, isPaused} from '#/data/store/selectors'
import {setAutoPlayOnLoad} from '#/data/store/slices/audioPlayer'
import {setLoading, setPaused, setPositionUpdateDisabled} from '#/data/store/slices/chromecast'
import {showToast} from '#/design/toasts/showToast'
import {latestOnly} from '#/platform/async/staleResponses'
import {getPosition} from '#/playback/player/calculations'
import type {MoveCause, ReceiverCommands} from '#/playback/player/contexts'
import {play as playOnPhone} from '#/playback/player/play'
import {dropExpiredSleepTimer} from '#/playback/player/playerState'
import type {CastPlace} from '#/playback/player/progress/bookmarks'
import {onPlaybackStarted} from '#/playback/player/progress/position'
import {getBase, notePlayed, returnToBase, setBase} from '#/playback/player/progress/saveRules'
import {describeLoad} from './loadRequest'
import {claim, getReceiversLength, getReceiversPercentage, isOwn, setPos, updateLockScreen, updateReceiverPosition} from './place'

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
let pendingLoads = 0

/** True while the receiver has not responded to an episode that the phone has sent. */
export const isLoadPending = () => pendingLoads > 0

/** The state before the receiver unloaded its episode, which it does after a long pause. */
const latest = moduleState('user', () => ({wasPaused: false}))

/** Updates the state of the controls. Without an episode the receiver counts as paused. */
export const updateReceiverState = (): AppThunk => (dispatch, getState) => {
  const {mediaStatus, paused, loading} = getState().chromecast
  const playerState = mediaStatus && getReceiversEpisodeID(getState()) ? mediaStatus.playerState : null
  if (playerState === 'playing' || playerState === 'paused') latest.value.wasPaused = playerState === 'paused'
  const isReceiverPaused = playerState === 'paused' || playerState === null
  const isBusy = isLoadPending() || playerState === 'buffering' || playerState === 'loading'
  if (isReceiverPaused !== paused) dispatch(setPaused(isReceiverPaused))
  if (isBusy !== loading) dispatch(setLoading(isBusy))
}

/** A smaller difference between the positions of the phone and the receiver doesn't matter. */
const TOLERANCE_SECONDS = 10

/**
 * Call when the receiver already has the phone's episode. If it has played on from this phone's last save, such as while the app was closed, the user
 * is there. Otherwise it may have been paused long ago, by anyone: the next play or skip then continues from `percentageCompleted`, the phone's own
 * position.
 */
export const compareWithReceiver =
  (percentageCompleted: number): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const {currentEpisode, duration} = getState().audioPlayer
    const episodeID = getReceiversEpisodeID(getState())
    if (!isCurrentEpisode(getState(), episodeID)) return
    const saved = isOwn(episodeID) ? await getAsyncStorageItem<CastPlace>(CAST_PLACE_KEY) : null
    if (getState().audioPlayer.currentEpisode !== currentEpisode || getPlayerPhase(getState()) !== 'ready') return
    const last = saved?.episodeID === episodeID ? saved : null
    const base = getBase()
    // What this phone has sent may have reached the server much later, and looks newer then.
    const isNewest = !base || (last && (isNewer(last, base) || last.percentageCompleted === base.percentageCompleted))
    const lastPercentage = last?.percentageCompleted ?? 0
    const percentage = getReceiversPercentage(getState())
    const hasStartedOver = isEpisodeComplete({percentageCompleted: lastPercentage}) && !isEpisodeComplete({percentageCompleted: percentage})
    const playedSeconds = ((percentage - (hasStartedOver ? 0 : lastPercentage)) / 100) * duration
    if (!isNewest || playedSeconds < -TOLERANCE_SECONDS) {
      if (isPaused(getState())) returnToBase(percentageCompleted)
      return
    }
    setBase(last, {hasArrived: true})
    if (!isOwn(episodeID) || playedSeconds < TOLERANCE_SECONDS) return
    notePlayed(playedSeconds)
    dispatch(onPlaybackStarted())
  }

type Load = Parameters<ReceiverCommands['loadMedia']>[0]

/** Loads the phone's episode on the receiver, unless it is there already. Rejects when the receiver refuses it; the user has then seen a toast. */
const loadMedia =
  ({autoplay: isRequested = true, fromAutoplay = false, startTime = 0, playAnalyticCallback}: Load): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const {currentEpisode, fromTransition} = getState().audioPlayer
    const episodeID = currentEpisode?.id
    if (!episodeID) return
    const hasSleepTimerEnded = isRequested && fromAutoplay && dispatch(dropExpiredSleepTimer()) && fromTransition
    const autoplay = isRequested && !hasSleepTimerEnded
    const {pos} = getState().chromecast
    const isLoaded = getReceiversEpisodeID(getState()) === episodeID && !isLoadPending()
    // The episode came from the receiver, so the phone moves to the receiver's position, not the other way round.
    if (isLoaded) {
      await dispatch(compareWithReceiver(getState().audioPlayer.percentageCompleted))
      if (getState().audioPlayer.currentEpisode !== currentEpisode) return
      dispatch(updateReceiverPosition(pos ?? 0))
      if (autoplay && isPaused(getState())) await dispatch(play())
      // Another user is playing it: this one has joined.
      else if (autoplay) claim(episodeID)
    } else if (!(await dispatch(sendEpisode(episodeID, {autoplay, startTime})))) return
    if (autoplay) playAnalyticCallback?.()
    dispatch(updateLockScreen(startTime, autoplay))
  }

const getPhonePosition = ({audioPlayer}: RootState) => getPosition(audioPlayer.percentageCompleted, audioPlayer.duration)

/** Resolves to false when a newer load has replaced this one. */
const sendEpisode =
  (episodeID: string, start: {autoplay: boolean; startTime: number}): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const isNewest = loads.begin()
    const hasSignedOut = watchSignOut()
    const isCurrent = () => isNewest() && !hasSignedOut()
    trace(`[Chromecast] - loadMedia ${episodeID} at position ${start.startTime} with duration ${getState().audioPlayer.duration}`)
    pendingLoads++
    dispatch(updateReceiverState())
    try {
      const describe = describeLoad(getState(), start)
      if (!describe) throw new Error('There is no stream for a receiver')
      const session = await currentSession().catch(failure => {
        error(`[Chromecast] - failed to get session tokens: ${errorText(failure)}`)
        return null
      })
      const {client} = getState().chromecast
      if (!isCurrent() || !client) return false
      claim(episodeID)
      await client.loadMedia(describe({session, userId: getUserId()}))
      if (!isCurrent()) return false
      // Newer progress from another device may have arrived meanwhile.
      const position = getPhonePosition(getState())
      dispatch(setPos({pos: position}))
      if (Math.abs(position - start.startTime) > 1) await dispatch(seekTo(position))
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

/** Loads the phone's current episode on the receiver, at its current position. */
export const sendCurrentEpisode =
  (autoplay: boolean): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const phase = getPlayerPhase(getState())
    // After an error the phone reloads the episode first, and then loads it on the receiver.
    if (phase === 'failed') await dispatch(playOnPhone({manual: true}))
    else if (phase === 'ready') await dispatch(loadMedia({autoplay, startTime: getPhonePosition(getState())}))
    // The phone is still loading the episode: it is sent to the receiver afterwards.
    else if (autoplay) dispatch(setAutoPlayOnLoad(true))
  }

// ---- Seeking

const seekTo =
  (position: number): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    trace(`[Chromecast] - seek to ${position}`)
    try {
      await send('seek', getState().chromecast.client?.seek({position}))
    } catch (failure) {
      if ((failure as {code?: string} | null)?.code !== NO_MEDIA) return
      await dispatch(sendCurrentEpisode(!latest.value.wasPaused)).catch(refusal => warn(`seek -> sendCurrentEpisode: ${errorText(refusal)}`))
    }
  }

const seeks = latestOnly()

/** Ignores position updates during the seek, since the receiver still reports the old position. */
const seekWithoutUpdates =
  (...positions: number[]): AppThunk<Promise<void>> =>
  async dispatch => {
    const isNewest = seeks.begin()
    dispatch(setPositionUpdateDisabled(true))
    for (const position of positions) await dispatch(seekTo(position))
    if (isNewest()) dispatch(setPositionUpdateDisabled(false))
  }

/** `wanted` is in the receiver's seconds. The last second is always left to play, since only playback ends an episode. */
const moveTo =
  (wanted: number, by: MoveCause): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const length = getReceiversLength(getState())
    const isAtEnd = Math.round(wanted) >= Math.round(length)
    const target = Math.max(0, isAtEnd ? Math.min(wanted, length) - 1 : wanted)
    claim(getReceiversEpisodeID(getState()))
    const seeking = dispatch(seekWithoutUpdates(target))
    dispatch(updateReceiverPosition(target, by))
    await seeking
  }

const seek =
  (seconds: number): AppThunk<Promise<void>> =>
  (dispatch, getState) =>
    dispatch(moveTo(seconds * (getReceiversLength(getState()) / (getState().audioPlayer.duration || 1)), 'app'))

const skip =
  (seconds: number): AppThunk<Promise<void>> =>
  (dispatch, getState) =>
    dispatch(moveTo((getState().chromecast.pos ?? 0) + seconds, 'skip'))

// ---- Play, pause and speed

const play = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  dispatch(dropExpiredSleepTimer())
  const {client, pos} = getState().chromecast
  const episodeID = getReceiversEpisodeID(getState())
  if (getState().audioPlayer.currentEpisode && !isCurrentEpisode(getState(), episodeID)) return dispatch(sendCurrentEpisode(true))
  if (!episodeID) return
  claim(episodeID)
  if (pos) await dispatch(seekWithoutUpdates(Math.max(0, pos - 1), pos))
  trace('[Chromecast] - play')
  dispatch(updateLockScreen(pos, true))
  await send('Play', client?.play())
}

const pause = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const {client, pos} = getState().chromecast
  dispatch(updateLockScreen(pos, false))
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
    dispatch(updateLockScreen(pos, !isPaused(getState())))
    return true
  }

/** The receiver, with the same commands as the phone's player. */
export const receiverDevice = (): AppThunk<ReceiverCommands> => (dispatch, getState) => ({
  play: () => dispatch(play()),
  pause: () => dispatch(pause()),
  skipForward: () => dispatch(skip(getSkipSeconds(getState(), 'forward'))),
  async skipBackward() {
    if (!getState().chromecast.loading) await dispatch(skip(-getSkipSeconds(getState(), 'back')))
  },
  seek: seconds => dispatch(seek(seconds)),
  loadMedia: loaded => dispatch(loadMedia(loaded)),
  setPlaybackRate: rate => dispatch(setPlaybackRate(rate)).catch(() => false),
})
