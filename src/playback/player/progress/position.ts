import {errorText, trace, warn} from '#/core/logger/logger'
import {EVENT_SOURCE, EVENT_TYPE} from '#/core/names/player'
import {EVENTS} from '#/data/analytics/events'
import {updateHeartbeatRounded} from '#/data/analytics/playerAttributes'
import {isEpisodeComplete, type Place} from '#/data/content/progress'
import type {PlayerEpisode} from '#/data/content/records'
import {setEpisodes} from '#/data/store/actions/episodeList'
import type {AppThunk} from '#/data/store/rootReducer'
import {getPlayerPhase, getReceiversEpisodeID, isCurrentEpisode, isInView, isPaused, isPhonePlaying} from '#/data/store/selectors'
import {
  setCaughtUpWithBufferCount,
  setEventSource,
  setPercentageCompleted,
  setPlayheadStartPosition,
  setPosition,
  updateHeartbeatIntervals,
} from '#/data/store/slices/audioPlayer'
import {setEpisodeDataForCarplayRefetch} from '#/data/store/slices/carplay'
import * as adapter from '../adapter'
import {getPosition} from '../calculations'
import {commandFromApp, reset} from '../commands'
import type {MoveCause} from '../contexts'
import {getHeartbeatDecile, trackAnalytics} from '../playerAnalytics'
import {connectedReceiver} from '../receiver'
import {saveBookmark} from './bookmarks'
import {syncListeningHistory} from './historyQueue'
import {findNewerPlace, type StartPlace} from './place'
import * as rules from './saveRules'

// The player's position. Playback always continues where the user left off, on any device: when an episode is opened, and when a loaded one is
// played or skipped, from the app, the lock screen, a car or a receiver.

type Move = {
  /** In whole seconds. */
  currentTime: number
  by: MoveCause
}

/** Every change of the position goes through this function, on the phone and on a receiver. */
export const updatePosition =
  ({currentTime, by}: Move): AppThunk =>
  (dispatch, getState) => {
    const {duration, position} = getState().audioPlayer
    // Until the duration of a new episode is known, the player still reports the previous one.
    if (!duration || !Number.isFinite(currentTime)) return
    // A finished episode that starts over is already at 0, but still has its percentage.
    if (currentTime === position && (by === 'play' || by === 'skip')) return

    const percentage = (currentTime / duration) * 100
    dispatch(setPercentageCompleted({percentageCompleted: percentage}))
    dispatch(setPosition({position: currentTime}))
    const isPausedNow = isPaused(getState())
    const isLoading = getPlayerPhase(getState()) === 'loading'
    if (by === 'app' || (by === 'play' && (isPausedNow || isLoading))) return

    const seconds = currentTime - position
    if (by === 'choice') rules.chooseBase(percentage)
    const isCheckDue = by === 'skip' ? rules.noteSkip(seconds) : by === 'play' && rules.notePlayed(seconds)
    // While the episode is loading, its newest position is being fetched anyway.
    if (isCheckDue && !isLoading) void dispatch(checkOtherDevices())
    if (by === 'skip' && !isLoading && !rules.hasArrivedAtBase()) void dispatch(seekToBase())
    // The app may be closed before the next regular save.
    if (by === 'choice' || (by === 'skip' && !isLoading)) void dispatch(saveBookmark())
    // Another device may have played and reported this tenth already.
    if (percentage > 10 && !rules.isCheckPending()) dispatch(reportHeartbeat(getHeartbeatDecile(percentage)))
  }

/** Tracks each tenth of an episode once, when playback first reaches it. */
const reportHeartbeat =
  (decile: number): AppThunk =>
  (dispatch, getState) => {
    const {heartbeatIntervals} = getState().audioPlayer
    if (heartbeatIntervals[decile]) return
    dispatch(updateHeartbeatIntervals(updateHeartbeatRounded(decile, heartbeatIntervals)))
    dispatch(trackAnalytics(EVENTS.PLAYER_HEARTBEAT_DECILES))
  }

// ---- Seeking

type Seek = {
  /** In whole seconds. */
  seekTs: number
  by: MoveCause
  /** The user has pressed a control. */
  manual?: boolean
}

/** Seeks the phone's player only: to seek the device that is playing, call `media().seek`. Never rejects. */
export const setSeekPosition =
  ({seekTs, by, manual = false}: Seek): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    dispatch(setCaughtUpWithBufferCount(0))
    const {EVENT_SEEK} = EVENT_TYPE
    // While casting, the player's own event would seek the receiver a second time.
    const isIgnored = by === 'app' || getState().chromecast.connected
    dispatch(isIgnored ? setEventSource({eventType: EVENT_SEEK, eventSource: EVENT_SOURCE.FROM_APP_IGNORE}) : commandFromApp(EVENT_SEEK, manual))
    // First, because the position may be saved at once, and is then read from the player.
    const seeking = adapter.seek({seekToTime: seekTs}).catch(failure => warn(`setSeekPosition -> seek: ${errorText(failure)}`))
    dispatch(updatePosition({currentTime: seekTs, by}))
    await seeking
  }

/** Seeks a loaded episode to where the user left off. Resolves to the position in seconds. */
export const restorePosition =
  ({place, confirmedAt, isReload = false}: StartPlace): AppThunk<Promise<number>> =>
  async (dispatch, getState) => {
    const {currentEpisode, duration} = getState().audioPlayer
    if (!isReload) rules.setBase(place, {confirmedAt})
    // A reload resumes at the same second, unless a response has brought a newer position meanwhile. That can also happen during the seek.
    let seconds = getPosition(place?.percentageCompleted ?? 0, duration)
    do {
      if (!rules.hasArrivedAtBase()) seconds = rules.arriveAtBase(duration)
      trace(`onLoad - savedPercentageCompleted: ${place?.percentageCompleted}`)
      trace(`onLoad - shouldRestartEpisode: ${seconds === 0 && Boolean(place?.percentageCompleted)}`)
      trace(`onLoad - seekTo: ${seconds}`)
      if (place || seconds > 0) await dispatch(setSeekPosition({seekTs: Math.round(seconds), by: 'app'}))
      if (getState().audioPlayer.currentEpisode !== currentEpisode) return seconds
    } while (!rules.hasArrivedAtBase())
    dispatch(setPlayheadStartPosition(seconds))
    return seconds
  }

// ---- Other devices

/** Call when playback starts, on the phone or a receiver. It plays at once, while the server is asked for a newer position. */
export const onPlaybackStarted = (): AppThunk => (dispatch, getState) => {
  // If another episode could not be opened, the lock screen or a receiver can still play this one.
  if (!['ready', 'failed'].includes(getPlayerPhase(getState()))) return
  const arrive = () => {
    if (!rules.hasArrivedAtBase()) void dispatch(seekToBase())
  }
  const {connected} = getState().chromecast
  if (!connected) arrive()
  const check = rules.noteStart() ? dispatch(checkOtherDevices()) : Promise.resolve()
  // Another phone that has started the receiver has moved it by then.
  if (connected) void check.then(arrive)
}

/** Asks the server for a newer position from the user's other devices, and seeks there, however late the response arrives. */
const checkOtherDevices = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const {currentEpisode} = getState().audioPlayer
  if (!currentEpisode) return
  const endCheck = rules.beginCheck()
  const newer = await dispatch(findNewerPlace(currentEpisode, rules.getBase())).catch(() => undefined)
  if (!endCheck(newer)) return
  if (newer) await dispatch(moveTo(newer, currentEpisode))
  // The user may have skipped or paused before the response arrived.
  void dispatch(saveBookmark())
  // The server responds, possibly for the first time in a while.
  void syncListeningHistory()
}

const moveTo =
  ({percentageCompleted: percentage, updatedAt}: Place, currentEpisode: PlayerEpisode): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const percentageCompleted = percentage ?? 0
    dispatch(setEpisodes({currentEpisode, percentageCompleted, updatedAt}))
    dispatch(setEpisodeDataForCarplayRefetch({episodeID: currentEpisode.id, percentageCompleted}))
    const {playerVisible} = getState().audioPlayer
    const receiver = connectedReceiver(getState())
    // Finished on another device: nothing is left to continue.
    if (!receiver && !isPhonePlaying(getState()) && !playerVisible && isEpisodeComplete({percentageCompleted})) return dispatch(reset())
    // While the episode is being reloaded, `restorePosition` follows. Another phone may have saved what this receiver plays.
    if (getPlayerPhase(getState()) !== 'loading' && !receiver?.takePosition(rules.getSkippedSeconds())) await dispatch(seekToBase())
  }

/** Seeks the device that is playing. A receiver may have been paused at an old position long before this phone connected. */
const seekToBase = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const seconds = rules.arriveAtBase(getState().audioPlayer.duration)
  dispatch(setPlayheadStartPosition(seconds))
  const seeking = dispatch(setSeekPosition({seekTs: Math.round(seconds), by: 'app'}))
  // Otherwise the receiver is still loading the episode, or has unloaded it, and gets the position with it.
  if (isCurrentEpisode(getState(), getReceiversEpisodeID(getState()))) await connectedReceiver(getState())?.reload()
  await seeking
}

/** Seeks to a newer position from another device: while paused where the user can see it, or if the server could not be reached when playback started. */
export const catchUpWithOtherDevices = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  // A connected receiver is only moved when the user plays or skips.
  if (getState().chromecast.connected || getPlayerPhase(getState()) !== 'ready') return
  if (isPhonePlaying(getState()) ? rules.hasCheckFailed() : isInView(getState())) await dispatch(checkOtherDevices())
}
