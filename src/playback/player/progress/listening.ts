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
import {findNewerPlace, type SettledPlace} from './place'
import {counts, listening, noteHeard} from './position'

// Every beginning of sound goes on where the user left the episode, on whichever device: when it is opened, and when one that is already
// loaded is played on, whoever pressed play.

/** Moves a receiver to this second of the phone's player. */
type SeekReceiver = (seconds: number) => Promise<void>

/** Moves the player to a place. A finished episode starts over. Returns the second. */
const moveTo =
  ({percentageCompleted}: Place, isKept = false, seekReceiver?: SeekReceiver): AsyncAction<Promise<number>> =>
  async (dispatch, getState) => {
    const startsOver = !isKept && isEpisodeComplete({percentageCompleted})
    const percentage = startsOver ? 0 : (percentageCompleted ?? 0)
    const seconds = getPosition(percentage, getState().audioPlayer.duration)
    trace(`moveTo: saved ${percentageCompleted} %, starts over ${startsOver}, second ${seconds}`)
    dispatch(setPercentageCompleted({percentageCompleted: percentage}))
    if (seekReceiver) await seekReceiver(seconds)
    else await dispatch(setSeekPosition({seekTs: Math.round(seconds), isChosen: false}))
    return seconds
  }

/** Puts an episode that has just been loaded where the user left it. Returns the second. */
export const takeUp =
  ({place, isConfirmed = false, isKept}: SettledPlace, seekReceiver?: SeekReceiver): AsyncAction<Promise<number>> =>
  async dispatch => {
    // An episode that was loaded again is still heard as before.
    if (!isKept)
      listening.value = {place, isNew: !place && isConfirmed, seconds: 0, questions: 0, lastKnownAt: isConfirmed ? Date.now() : Number.NEGATIVE_INFINITY}
    return place ? dispatch(moveTo(place, isKept, seekReceiver)) : 0
  }

/** After a skip or a stall, or right after the question of an opening, no other device can have gone on. */
const SHORT_PAUSE_MS = 2000

/** Sound begins, here or at a receiver. It does not wait for the question whether the user has gone on with the episode elsewhere. */
export const beginListening =
  (seekReceiver?: SeekReceiver): AsyncAction =>
  async (dispatch, getState) => {
    const {currentEpisode, playheadStartPosition} = getState().audioPlayer
    if (playheadStartPosition == null) return
    const {isNew, seconds, lastKnownAt} = listening.value
    if (hasPassed(SHORT_PAUSE_MS, lastKnownAt)) {
      Object.assign(listening.value, {isNew: isNew && seconds === 0, seconds: counts() ? 0 : seconds})
      await dispatch(catchUpWithOtherDevices(seekReceiver))
      if (getState().audioPlayer.currentEpisode !== currentEpisode) return
    }
    dispatch(noteHeard())
    // A pause that was quicker than the answer had nothing to save yet.
    if (isPaused(getState())) await dispatch(saveBookmark())
  }

/** Nothing newer has been heard or chosen here. */
const isOpenToNews = (state: RootState) => !state.audioPlayer.heardAt && (isPaused(state) || !counts())

/**
 * Asks the server whether the user has gone on elsewhere with the loaded episode, and moves the player there, also while it plays. An episode
 * that was finished elsewhere makes room while it is paused, unless the user is looking at it.
 */
export const catchUpWithOtherDevices =
  (seekReceiver?: SeekReceiver): AsyncAction =>
  async (dispatch, getState) => {
    const {currentEpisode, playheadStartPosition} = getState().audioPlayer
    // A connected receiver only moves when the user's own episode starts to play on it.
    const canMove = () => getState().chromecast.connected === Boolean(seekReceiver) && isOpenToNews(getState())
    if (!currentEpisode || playheadStartPosition == null || !canMove()) return
    const run = listening.value
    run.questions++
    const place = await dispatch(findNewerPlace(currentEpisode, run.place))
    run.questions--
    const {audioPlayer} = getState()
    if (place === 'unheard') run.isNew = true
    if (!place || place === 'unheard' || audioPlayer.currentEpisode !== currentEpisode || !canMove()) return
    const {percentageCompleted, updatedAt} = place
    dispatch(setEpisodes({currentEpisode, percentageCompleted: percentageCompleted ?? 0, updatedAt}))
    if (!seekReceiver && audioPlayer.paused && !audioPlayer.playerVisible && isEpisodeComplete({percentageCompleted})) return dispatch(reset())
    dispatch(setPlayheadStartPosition(await dispatch(takeUp({place, isConfirmed: true}, seekReceiver))))
  }
