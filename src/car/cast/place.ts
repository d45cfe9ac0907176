import {errorText, warn} from '#/core/logger/logger'
import {CAST_EPISODE_KEY, CAST_PLACE_KEY} from '#/core/storage/keys'
import {getAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import {moduleState} from '#/data/session/signOutHooks'
import type {AppThunk, RootState} from '#/data/store/rootReducer'
import {getPlayerPhase, getReceiversEpisodeID, isCurrentEpisode, isPaused} from '#/data/store/selectors'
import {CHROMECAST_UPDATE_POS} from '#/data/store/slices/chromecast'
import {cast} from '#/platform/cast/cast'
import {hasPassed} from '#/platform/clock/clock'
import {phone} from '#/platform/phone/phone'
import type {MoveCause} from '#/playback/player/contexts'
import {type CastPlace, saveBookmark} from '#/playback/player/progress/bookmarks'
import {updatePosition} from '#/playback/player/progress/position'
import {reportPlaying, saveWhenDue} from '#/playback/player/progress/progressTimer'
import {getSavedPlace} from '#/playback/player/progress/saveRules'

// Copies the receiver's position to the phone's player, as long as both have the same episode.

// ---- Ownership: another user's episode is shown and can be controlled, but its position is not saved for this user

/** The ID of the episode that this user casts. Undefined until the stored value has been read: the session may be from the last app start. */
const own = moduleState('user', () => undefined as string | null | undefined)

/** When several phones control one receiver, the one with the latest command plays the next episode. */
const lastCommand = moduleState('user', () => ({at: 0, isForeign: false}))
/** A change on the receiver within this time is the result of this phone's command. */
const RESPONSE_MS = 5000
/** A larger difference than that of a delayed position update. */
const SEEK_SECONDS = 10

/** Call when the receiver has resumed or seeked: if this phone has not caused it, another one has. */
export function noteForeignCommand() {
  if (hasPassed(RESPONSE_MS, lastCommand.value.at)) lastCommand.value.isForeign = true
}

export const isControlledByOtherPhone = () => lastCommand.value.isForeign

function setOwn(episodeID: string | null) {
  if (own.value === episodeID) return
  own.value = episodeID
  void setAsyncStorageItem(CAST_EPISODE_KEY, episodeID)
}

/** Call when this user plays or seeks the episode on the receiver. */
export function claim(episodeID: string | null) {
  lastCommand.value = {at: Date.now(), isForeign: false}
  setOwn(episodeID)
  const place = getSavedPlace()
  if (!episodeID || !place) return
  // The app may be closed before the next save.
  const castPlace: CastPlace = {...place, episodeID}
  void setAsyncStorageItem(CAST_PLACE_KEY, castPlace)
}

/** Call when the receiver reports its episode. If another phone has replaced this user's, it may later load that one again, at another position. */
export function noteReceiversEpisode(episodeID: string | null) {
  if (episodeID && own.value && own.value !== episodeID) setOwn(null)
}

/** Restores the ownership of a cast session that was started before the app was closed. */
export async function restoreOwn() {
  const stored = await getAsyncStorageItem<string>(CAST_EPISODE_KEY)
  if (own.value === undefined) own.value = stored
}

export const isOwn = (episodeID: string | null): boolean => episodeID !== null && own.value === episodeID

// ---- Position

/** The receiver's version of the episode may have a different length, because of ads. */
export function getReceiversLength({audioPlayer, chromecast}: RootState): number {
  return (chromecast.mediaStatus || null)?.mediaInfo?.streamDuration || audioPlayer.duration
}

export const getReceiversPercentage = (state: RootState): number => ((state.chromecast.pos ?? 0) / getReceiversLength(state)) * 100

/** Updates the position on the lock screen of iOS. */
export const updateLockScreen =
  (position: number | null, isPlaying: boolean): AppThunk =>
  (_dispatch, getState) => {
    if (phone.os === 'ios') cast.updateNowPlaying(position ?? 0, isPlaying ? getState().audioPlayer.speed : 0)
  }

export const setPos =
  ({pos}: {pos: number | null}): AppThunk =>
  (dispatch, getState) => {
    if (pos === getState().chromecast.pos) return
    dispatch(updateLockScreen(pos, !isPaused(getState())))
    dispatch({type: CHROMECAST_UPDATE_POS, payload: pos})
  }

/** Applies the receiver's position and saves it when due. */
export const updateReceiverPosition =
  (pos: number, by: MoveCause = 'play'): AppThunk =>
  (dispatch, getState) => {
    const {pos: previousPos} = getState().chromecast
    if (previousPos && Math.abs(pos - previousPos) > SEEK_SECONDS) noteForeignCommand()
    dispatch(setPos({pos}))
    const state = getState()
    const episodeID = getReceiversEpisodeID(state)
    const {duration} = state.audioPlayer
    // After a long pause the receiver has no episode: a skip then moves the phone, which loads the episode there again.
    const isFollowed = episodeID ? isCurrentEpisode(state, episodeID) : by === 'skip'
    if (!duration || !isFollowed || getPlayerPhase(state) === 'loading') return
    const currentTime = Math.round((pos / getReceiversLength(state)) * duration)
    dispatch(updatePosition({currentTime, by: isOwn(episodeID) || !episodeID ? by : 'app'}))
    if (isPaused(state)) return void dispatch(saveBookmark()).catch(failure => warn(`updateReceiverPosition: ${errorText(failure)}`))
    // While an episode loads, the receiver is not paused and does not play either.
    if (isOwn(episodeID) && (state.chromecast.mediaStatus || null)?.playerState === 'playing') dispatch(reportPlaying())
    dispatch(saveWhenDue())
  }
