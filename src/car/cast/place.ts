import {errorText, warn} from '#/core/logger/logger'
import {CAST_EPISODE_KEY} from '#/core/storage/keys'
import {getAsyncStorageItem} from '#/core/storage/storage'
import {getUserIdSilently} from '#/data/session/currentUser'
import {moduleState} from '#/data/session/signOutHooks'
import type {AppThunk, RootState} from '#/data/store/rootReducer'
import {getPlayerPhase, getReceiversEpisodeID, isCurrentEpisode, isPaused} from '#/data/store/selectors'
import {CHROMECAST_UPDATE_POS} from '#/data/store/slices/chromecast'
import {cast} from '#/platform/cast/cast'
import type {MediaStatus} from '#/platform/cast/contract'
import {hasPassed, serverNow, steadyNow} from '#/platform/clock/clock'
import {phone} from '#/platform/phone/phone'
import {getPosition, roundProgress} from '#/playback/player/calculations'
import type {MoveCause} from '#/playback/player/contexts'
import {saveBookmark} from '#/playback/player/progress/bookmarks'
import {getLastSave, setLastSave} from '#/playback/player/progress/lastSave'
import {onPlaybackStarted, setSeekPosition, updatePosition} from '#/playback/player/progress/position'
import {reportPlaying, saveWhenDue} from '#/playback/player/progress/progressTimer'
import * as rules from '#/playback/player/progress/saveRules'
import {isMarkOf, readMark} from './mark'
import {continuesNewest} from './newestPosition'

// The phone shows the receiver's position. It is also the user's, and saved, if one of their phones has loaded the episode there and the receiver
// continues their newest position.

const getStatus = ({chromecast}: RootState): MediaStatus | null => chromecast.mediaStatus || null
const getMark = (status: MediaStatus | null) => status?.mediaInfo?.customData?.mark

// ---- Whose episode it is

/** The mark of what was loaded on the receiver, or the episode's id if it was loaded without one. */
export function getLoaded(status: MediaStatus | null): string | null {
  const {id, mark} = status?.mediaInfo?.customData ?? {}
  return mark ?? id ?? null
}

/** What this user's phones have loaded on the receiver. */
const own = moduleState('user', () => ({loaded: null as string | null}))

/** Call when the receiver continues the newest position that this phone knows. `mark` is of the receiver's episode. */
const noteContinued =
  (mark: string | undefined, second: number): AppThunk =>
  (_dispatch, getState) => {
    const {currentEpisode, duration} = getState().audioPlayer
    const percentageCompleted = roundProgress((second / duration) * 100)
    if (currentEpisode && duration) setLastSave({...rules.getSavedPlace(), percentageCompleted, episodeID: currentEpisode.id, mark})
  }

/** Call when this phone loads its episode on the receiver. */
export const noteOwnLoad =
  (mark: string, second: number): AppThunk =>
  dispatch => {
    own.value = {loaded: mark}
    dispatch(noteContinued(mark, second))
  }

export const isOwn = (status: MediaStatus | null): boolean => status !== null && status.playerState !== 'idle' && getLoaded(status) === own.value.loaded

/** Finds out whether another phone of this user has loaded the episode, or this one before a restart. */
export async function recognize(status: MediaStatus | null): Promise<void> {
  const {value} = own
  const {id, mark} = status?.mediaInfo?.customData ?? {}
  const isRecognized = mark ? await isMarkOf(getUserIdSilently() ?? '', mark) : id && id === (await getAsyncStorageItem(CAST_EPISODE_KEY))
  if (isRecognized && own.value === value) own.value = {loaded: getLoaded(status)}
}

// ---- Whether the user is there

/** The receiver's version of the episode may have a different length, because of ads. */
const getReceiversLength = (state: RootState): number => getStatus(state)?.mediaInfo?.streamDuration || state.audioPlayer.duration
export const toReceiversSeconds = (seconds: number, state: RootState): number => seconds * (getReceiversLength(state) / (state.audioPlayer.duration || 1))
const toPhonesSeconds = (seconds: number, state: RootState): number => seconds * (state.audioPlayer.duration / (getReceiversLength(state) || 1))

/** Whether the receiver continues the user's newest position. */
export function holdsNewest(state: RootState, skippedSeconds = 0): boolean {
  const status = getStatus(state)
  if (!isOwn(status)) return false
  const {duration, speed} = state.audioPlayer
  const episodeID = getReceiversEpisodeID(state) ?? ''
  const second = getReceiversSecond(state) - skippedSeconds
  const stoodStillMs = status?.playerState === 'paused' ? steadyNow() - status.reportedAt : 0
  const onReceiver = {episodeID, mark: getMark(status), second, duration, speed: Math.max(status?.playbackRate ?? 1, speed), stoodStillMs}
  // The phone knows where the user is in its own episode.
  return continuesNewest(onReceiver, isCurrentEpisode(state, episodeID) ? rules.getSavedPlace() : null, getLastSave())
}

/** The receiver's position, in seconds of the phone's version of the episode. */
const getReceiversSecond = (state: RootState): number => toPhonesSeconds(state.chromecast.pos ?? 0, state)

/** True if the receiver's position is the user's. */
export const isUserThere = (state: RootState): boolean =>
  isOwn(getStatus(state)) && isCurrentEpisode(state, getReceiversEpisodeID(state)) && rules.hasArrivedAtBase()

/**
 * Takes over the receiver's position if it continues the user's newest one. Otherwise returns false. What the receiver has played since then counts,
 * even if it is paused at once.
 */
export const takeReceiversPosition =
  (skippedSeconds = 0): AppThunk<boolean> =>
  (dispatch, getState) => {
    if (!isCurrentEpisode(getState(), getReceiversEpisodeID(getState())) || !holdsNewest(getState(), skippedSeconds)) return false
    const second = getReceiversSecond(getState()) - skippedSeconds
    const distance = Math.abs(second - getPosition(rules.getSavedPlace()?.percentageCompleted ?? 0, getState().audioPlayer.duration))
    // What another phone has just loaded, it also saves.
    const secondsSinceLoad = (serverNow() - readMark(getMark(getStatus(getState()))).at) / 1000
    rules.joinReceiver(Math.min(distance, secondsSinceLoad))
    dispatch(noteContinued(getMark(getStatus(getState())), second))
    dispatch(onPlaybackStarted())
    return true
  }

/** Call when the phone and the receiver have got the same episode. The user is at `percentageCompleted`, unless the receiver has gone on from there. */
const compare =
  (percentageCompleted: number): AppThunk =>
  (dispatch, getState) => {
    const state = getState()
    if (!isCurrentEpisode(state, getReceiversEpisodeID(state)) || getPlayerPhase(state) !== 'ready' || dispatch(takeReceiversPosition())) return
    // Without a position of their own, the user starts at the receiver's.
    if (!rules.getSavedPlace()) return rules.setBase(null, {hasArrived: true})
    rules.stayAt(percentageCompleted)
    const status = getStatus(state)
    // The user listens along with someone else.
    if (!isOwn(status) && status?.playerState !== 'paused') rules.arriveAtBase(state.audioPlayer.duration)
  }

/** Call when the receiver has got an episode that this phone has not sent, or the phone has loaded the receiver's. */
export const meetReceiver = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const {percentageCompleted} = getState().audioPlayer
  const status = getStatus(getState())
  dispatch(compare(percentageCompleted))
  if (isOwn(status)) return
  await recognize(status)
  if (!isOwn(status) || getLoaded(getStatus(getState())) !== getLoaded(status)) return
  dispatch(compare(percentageCompleted))
  dispatch(followReceiversPosition(getState().chromecast.pos ?? 0))
}

/** The receiver's position has been shown, but the user is elsewhere: shows theirs again. */
export const returnToUser = (): AppThunk => (dispatch, getState) => {
  if (getPlayerPhase(getState()) !== 'ready') return
  const seconds = rules.arriveAtBase(getState().audioPlayer.duration)
  dispatch(setPos({pos: toReceiversSeconds(seconds, getState())}))
  void dispatch(setSeekPosition({seekTs: Math.round(seconds), by: 'app'}))
}

// ---- Several phones that control one receiver: the one with the latest command plays the next episode

const lastCommand = moduleState('user', () => ({at: 0, isForeign: false}))
/** A change on the receiver within this time is the result of this phone's command. */
const RESPONSE_MS = 5000
/** A larger difference than that of a delayed position update. */
const SEEK_SECONDS = 10

export function noteOwnCommand() {
  lastCommand.value = {at: Date.now(), isForeign: false}
}

/** Call when the receiver has resumed or seeked: if this phone has not caused it, another one has. */
export function noteForeignCommand() {
  if (hasPassed(RESPONSE_MS, lastCommand.value.at)) lastCommand.value.isForeign = true
}

export const isControlledByOtherPhone = () => lastCommand.value.isForeign

// ---- Following its position

/** Updates the position on the lock screen of iOS. */
export const updateNowPlayingInfo =
  (position: number | null, isPlaying: boolean): AppThunk =>
  (_dispatch, getState) => {
    if (phone.os === 'ios') cast.updateNowPlaying(position ?? 0, isPlaying ? getState().audioPlayer.speed : 0)
  }

export const setPos =
  ({pos}: {pos: number | null}): AppThunk =>
  (dispatch, getState) => {
    if (pos === getState().chromecast.pos) return
    dispatch(updateNowPlayingInfo(pos, !isPaused(getState())))
    dispatch({type: CHROMECAST_UPDATE_POS, payload: pos})
  }

/** Shows the receiver's position, and saves it when due. `by` is `app` if it is not the user's. */
export const updateReceiverPosition =
  (pos: number, by: MoveCause): AppThunk =>
  (dispatch, getState) => {
    dispatch(setPos({pos}))
    const state = getState()
    const episodeID = getReceiversEpisodeID(state)
    // After a long pause the receiver has no episode: a skip then moves the phone, which loads the episode there again.
    const isFollowed = episodeID ? isCurrentEpisode(state, episodeID) : by === 'skip'
    if (!state.audioPlayer.duration || !isFollowed || getPlayerPhase(state) === 'loading') return
    dispatch(updatePosition({currentTime: Math.round(toPhonesSeconds(pos, state)), by}))
    if (by === 'app') return
    if (isPaused(state)) return void dispatch(saveBookmark()).catch(failure => warn(`updateReceiverPosition: ${errorText(failure)}`))
    // While an episode loads, the receiver is not paused and does not play either.
    if (getStatus(state)?.playerState === 'playing') dispatch(reportPlaying())
    dispatch(saveWhenDue())
  }

/** Call when the receiver reports its position. */
export const followReceiversPosition =
  (pos: number): AppThunk =>
  (dispatch, getState) => {
    const {pos: previousPos} = getState().chromecast
    if (previousPos && Math.abs(pos - previousPos) > SEEK_SECONDS) {
      noteForeignCommand()
      dispatch(setPos({pos}))
      if (isUserThere(getState())) dispatch(noteContinued(getMark(getStatus(getState())), getReceiversSecond(getState())))
      // Another phone of the user may have moved it to their newest position.
      else dispatch(takeReceiversPosition())
    }
    dispatch(updateReceiverPosition(pos, isUserThere(getState()) ? 'play' : 'app'))
  }
