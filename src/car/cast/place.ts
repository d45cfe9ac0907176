import {errorText, warn} from '#/core/logger/logger'
import {CAST_EPISODE_KEY} from '#/core/storage/keys'
import {getAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import {moduleState} from '#/data/session/signOutHooks'
import type {AsyncAction, RootState} from '#/data/store/rootReducer'
import {getReceiversEpisodeID, isCurrentEpisode, isPaused} from '#/data/store/selectors'
import {CHROMECAST_UPDATE_POS} from '#/data/store/slices/chromecast'
import {cast} from '#/platform/cast/cast'
import {hasPassed} from '#/platform/clock/clock'
import {phone} from '#/platform/phone/phone'
import {reportPlaying, saveBookmark, saveWhenDue} from '#/playback/player/progress/bookmarks'
import {updatePosition} from '#/playback/player/progress/position'

// Where the receiver is becomes where the listener is, as long as it plays what the phone shows.

// ---- Whose listening it is. Another phone's is shown and can be steered, but is no place of this listener.

/** Undefined until this run knows: a session that was found again may be the listener's own. */
const own = moduleState('user', () => undefined as string | null | undefined)

/** Two phones may have steered one receiver: the one that did so last goes on with the next episode. */
const steering = moduleState('user', () => ({at: 0, isElsewhere: false}))
/** What the receiver does that soon after a command is its answer. */
const ANSWER_MS = 5000
/** Further than a report that was held up. */
const JUMP_SECONDS = 10

/** The receiver plays on after a pause, or stands somewhere else. */
export function noteSteering() {
  if (hasPassed(ANSWER_MS, steering.value.at)) steering.value.isElsewhere = true
}

export const isSteeredElsewhere = () => steering.value.isElsewhere

/** The listener plays or moves this episode on the receiver. */
export function claim(episodeID: string | null) {
  steering.value = {at: Date.now(), isElsewhere: false}
  if (own.value === episodeID) return
  own.value = episodeID
  void setAsyncStorageItem(CAST_EPISODE_KEY, episodeID)
}

/** For a session that an earlier run began. */
export async function recogniseOwn() {
  const stored = await getAsyncStorageItem<string>(CAST_EPISODE_KEY)
  if (own.value === undefined) own.value = stored
}

export const isOwn = (episodeID: string | null): boolean => episodeID !== null && own.value === episodeID

// ---- Seconds

/** The receiver may have another version of the episode, with advertisements or without. */
export function getReceiversLength({audioPlayer, chromecast}: RootState): number {
  return (chromecast.mediaStatus || null)?.mediaInfo?.streamDuration || audioPlayer.duration
}

/** iOS shows on its lock screen where the receiver is. */
export const tellLockScreen =
  (position: number | null, isPlaying: boolean): AsyncAction<void> =>
  (_dispatch, getState) => {
    if (phone.os === 'ios') cast.updateNowPlaying(position ?? 0, isPlaying ? getState().audioPlayer.speed : 0)
  }

export const setPos =
  ({pos}: {pos: number | null}): AsyncAction<void> =>
  (dispatch, getState) => {
    if (pos === getState().chromecast.pos) return
    dispatch(tellLockScreen(pos, !isPaused(getState())))
    dispatch({type: CHROMECAST_UPDATE_POS, payload: pos})
  }

/** The phone's player has this episode and has put it where the listener was. */
export const isTakenUp = ({audioPlayer}: Pick<RootState, 'audioPlayer'>): boolean =>
  Boolean(audioPlayer.currentEpisode) && audioPlayer.playheadStartPosition != null

/** Takes the receiver's second over, and saves it as often as the phone saves its own. `isChosen` says that the user has moved it there. */
export const followPlace =
  (pos: number, isChosen = false): AsyncAction<void> =>
  (dispatch, getState) => {
    const {pos: formerPos} = getState().chromecast
    if (formerPos && Math.abs(pos - formerPos) > JUMP_SECONDS) noteSteering()
    dispatch(setPos({pos}))
    const state = getState()
    const episodeID = getReceiversEpisodeID(state)
    const {duration} = state.audioPlayer
    if (!duration || !isCurrentEpisode(state, episodeID) || !isTakenUp(state)) return
    const currentTime = Math.round((pos / getReceiversLength(state)) * duration)
    dispatch(updatePosition({currentTime, isChosen, isHeardElsewhere: isOwn(episodeID)}))
    if (isPaused(state)) return void dispatch(saveBookmark()).catch(failure => warn(`followPlace: ${errorText(failure)}`))
    if (isOwn(episodeID)) dispatch(reportPlaying())
    dispatch(saveWhenDue())
  }
