import {trace} from '#/core/logger/logger'
import {isEpisodeComplete, type Place} from '#/data/content/progress'
import {setEpisodes} from '#/data/store/actions/episodeList'
import type {AsyncAction, RootState} from '#/data/store/rootReducer'
import {isPaused} from '#/data/store/selectors'
import {setPercentageCompleted, setPlayheadStartPosition} from '#/data/store/slices/audioPlayer'
import {hasPassed} from '#/platform/clock/clock'
import {getPosition} from '../calculations'
import {reset, setSeekPosition} from '../commands'
import {saveBookmark} from './bookmarks'
import {findNewerPlace, type StartPlace} from './place'
import {hasPlayedLongEnough, listening, markAsHeard} from './position'

// Playback always resumes where the user left off, on any device: when an episode is opened, and when a loaded one is played, from the app,
// the lock screen or a car.

/** Seeks the receiver, in seconds. */
type SeekReceiver = (seconds: number) => Promise<void>

/** Seeks to a position; a finished episode starts over. Resolves to the position in seconds. */
const moveTo =
  ({percentageCompleted}: Place, isReload = false, seekReceiver?: SeekReceiver): AsyncAction<Promise<number>> =>
  async (dispatch, getState) => {
    const startsOver = !isReload && isEpisodeComplete({percentageCompleted})
    const percentage = startsOver ? 0 : (percentageCompleted ?? 0)
    const seconds = getPosition(percentage, getState().audioPlayer.duration)
    trace(`moveTo: saved ${percentageCompleted} %, starts over ${startsOver}, second ${seconds}`)
    dispatch(setPercentageCompleted({percentageCompleted: percentage}))
    if (seekReceiver) await seekReceiver(seconds)
    else await dispatch(setSeekPosition({seekTs: Math.round(seconds), isChosen: false}))
    return seconds
  }

/** Seeks a loaded episode to where the user left off. Resolves to the position in seconds. */
export const restorePosition =
  ({place, isConfirmed = false, isReload}: StartPlace, seekReceiver?: SeekReceiver): AsyncAction<Promise<number>> =>
  async dispatch => {
    // A reload continues the same playback, so its state stays.
    if (!isReload)
      listening.value = {place, isNew: !place && isConfirmed, seconds: 0, requests: 0, lastKnownAt: isConfirmed ? Date.now() : Number.NEGATIVE_INFINITY}
    return place ? dispatch(moveTo(place, isReload, seekReceiver)) : 0
  }

/** After a pause this short (a skip, a buffer underrun, or a position that was just fetched) other devices need no check. */
const SHORT_PAUSE_MS = 2000

/** Call when playback starts, on the phone or a receiver. It plays at once, while newer progress from other devices is still being fetched. */
export const onPlaybackStarted =
  (seekReceiver?: SeekReceiver): AsyncAction =>
  async (dispatch, getState) => {
    const {currentEpisode, playheadStartPosition} = getState().audioPlayer
    if (playheadStartPosition == null) return
    const {isNew, seconds, lastKnownAt} = listening.value
    if (hasPassed(SHORT_PAUSE_MS, lastKnownAt)) {
      // A new episode may have been played elsewhere by now.
      Object.assign(listening.value, {isNew: false, seconds: isNew || hasPlayedLongEnough() ? 0 : seconds})
      await dispatch(catchUpWithOtherDevices(seekReceiver))
      if (getState().audioPlayer.currentEpisode !== currentEpisode) return
    }
    dispatch(markAsHeard())
    // The user paused before the response arrived, when there was nothing to save yet.
    if (isPaused(getState())) await dispatch(saveBookmark())
  }

/** True while the user has neither played nor seeked here since the last save. */
const canFollowOtherDevices = (state: RootState) => !state.audioPlayer.heardAt && (isPaused(state) || !hasPlayedLongEnough())

/**
 * Fetches newer progress from the user's other devices and seeks the loaded episode to it, even during playback. If the episode was finished
 * elsewhere, it is removed from the player while paused, unless the player is open.
 */
export const catchUpWithOtherDevices =
  (seekReceiver?: SeekReceiver): AsyncAction =>
  async (dispatch, getState) => {
    const {currentEpisode, playheadStartPosition} = getState().audioPlayer
    // A connected receiver is only moved when it starts to play this user's episode.
    const canMove = () => getState().chromecast.connected === Boolean(seekReceiver) && canFollowOtherDevices(getState())
    if (!currentEpisode || playheadStartPosition == null || !canMove()) return
    const run = listening.value
    run.requests++
    // Nothing is saved while a request is pending, so a failure must end it too.
    const place = await dispatch(findNewerPlace(currentEpisode, run.place)).finally(() => run.requests--)
    const {audioPlayer} = getState()
    if (place === 'unheard') run.isNew = true
    if (!place || place === 'unheard' || audioPlayer.currentEpisode !== currentEpisode || !canMove()) return
    const {percentageCompleted, updatedAt} = place
    dispatch(setEpisodes({currentEpisode, percentageCompleted: percentageCompleted ?? 0, updatedAt}))
    if (!seekReceiver && audioPlayer.paused && !audioPlayer.playerVisible && isEpisodeComplete({percentageCompleted})) return dispatch(reset())
    const seconds = await dispatch(restorePosition({place, isConfirmed: true}, seekReceiver))
    if (getState().audioPlayer.currentEpisode === currentEpisode) dispatch(setPlayheadStartPosition(seconds))
  }
