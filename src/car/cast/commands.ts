import {currentSession} from '#/accounts/session/currentSession'
import {error, errorText, trace, warn} from '#/core/logger/logger'
import {getUserId, watchSignOut} from '#/data/session/currentUser'
import {moduleState} from '#/data/session/signOutHooks'
import type {AsyncAction} from '#/data/store/rootReducer'
import {getReceiversEpisodeID, getSkipSeconds, isCurrentEpisode, isPaused} from '#/data/store/selectors'
import {AUDIOPLAYER_PLAY} from '#/data/store/slices/audioPlayer'
import {setLoading, setPaused, setPositionUpdateDisabled} from '#/data/store/slices/chromecast'
import {showToast} from '#/design/toasts/showToast'
import {latestOnly} from '#/platform/async/staleResponses'
import {getPosition} from '#/playback/player/calculations'
import type {ReceiverCommands} from '#/playback/player/contexts'
import {play as playOnPhone} from '#/playback/player/play'
import {dropExpiredSleepTimer} from '#/playback/player/playerState'
import {describeLoad} from './loadRequest'
import {claim, followPlace, getReceiversLength, isTakenUp, tellLockScreen} from './place'

// What a cast receiver can be told.

const NO_MEDIA = 'No media session is available'

export const chromecastErrorLog = (text: string) => error(`[Chromecast Error] ${text}`)

/** One word for the listener, however often it fails. */
export const tellListener = (text: string) => showToast({type: 'error', text, key: 'cast-error'})

/** What the receiver refuses is in the log; who has to know waits for the answer. */
async function ask(name: string, answer: Promise<void> | undefined) {
  try {
    await answer
  } catch (failure) {
    chromecastErrorLog(`${name} ${errorText(failure)}`)
    throw failure
  }
}

// ---- An episode for the receiver

const loads = latestOnly()
let loadsUnderWay = 0

/** The phone has sent an episode that the receiver has not answered yet. */
export const isLoadUnderWay = () => loadsUnderWay > 0

/** How it stood with its latest episode, which a receiver drops after a long pause. */
const latest = moduleState('user', () => ({wasPaused: false}))

/** What the controls show: without an episode the receiver waits for a press on play. */
export const showReceiversState = (): AsyncAction<void> => (dispatch, getState) => {
  const {mediaStatus, paused, loading} = getState().chromecast
  const playerState = mediaStatus && getReceiversEpisodeID(getState()) ? mediaStatus.playerState : null
  if (playerState === 'playing' || playerState === 'paused') latest.value.wasPaused = playerState === 'paused'
  const isStill = playerState === 'paused' || playerState === null
  const isBusy = isLoadUnderWay() || playerState === 'buffering' || playerState === 'loading'
  if (isStill !== paused) dispatch(setPaused(isStill))
  if (isBusy !== loading) dispatch(setLoading(isBusy))
}

type Load = Parameters<ReceiverCommands['loadMedia']>[0]

/** Puts the phone's episode on the receiver, unless it is there. Rejects when the receiver does not take it, which the listener has been told. */
const loadMedia =
  ({autoplay: isWanted = true, fromAutoplay = false, startTime = 0, playAnalyticCallback}: Load): AsyncAction =>
  async (dispatch, getState) => {
    const {currentEpisode, fromTransition} = getState().audioPlayer
    const episodeID = currentEpisode?.id
    if (!episodeID) return
    const isAsleep = isWanted && fromAutoplay && dispatch(dropExpiredSleepTimer()) && fromTransition
    const autoplay = isWanted && !isAsleep
    const {pos} = getState().chromecast
    const isThere = getReceiversEpisodeID(getState()) === episodeID && !isLoadUnderWay()
    // The phone has taken it over from there, and has put it where the listener once was.
    if (isThere) {
      dispatch(followPlace(pos ?? 0))
      if (autoplay && isPaused(getState())) await dispatch(play())
    } else if (!(await dispatch(sendEpisode(episodeID, {autoplay, startTime})))) return
    if (autoplay) playAnalyticCallback?.()
    dispatch(tellLockScreen(startTime, autoplay))
  }

/** False when a newer load has taken its place. */
const sendEpisode =
  (episodeID: string, start: {autoplay: boolean; startTime: number}): AsyncAction<Promise<boolean>> =>
  async (dispatch, getState) => {
    const isNewest = loads.begin()
    const hasSignedOut = watchSignOut()
    const isWanted = () => isNewest() && !hasSignedOut()
    trace(`[Chromecast] - loadMedia ${episodeID} at position ${start.startTime} with duration ${getState().audioPlayer.duration}`)
    loadsUnderWay++
    dispatch(showReceiversState())
    try {
      const describe = describeLoad(getState(), start)
      if (!describe) throw new Error('There is no stream for a receiver')
      const session = await currentSession().catch(failure => {
        error(`[Chromecast] - failed to get session tokens: ${errorText(failure)}`)
        return null
      })
      const {client} = getState().chromecast
      if (!isWanted() || !client) return false
      claim(episodeID)
      await client.loadMedia(describe({session, userId: getUserId()}))
      return isWanted()
    } catch (failure) {
      if (!isWanted()) return false
      chromecastErrorLog(`loadMedia ${errorText(failure)}`)
      tellListener('Your cast device could not play this episode, please try again')
      throw failure
    } finally {
      loadsUnderWay--
      dispatch(showReceiversState())
    }
  }

/** The receiver has nothing, or something else: the phone's episode goes on there, from its place. */
export const sendWhatPhoneShows =
  (autoplay: boolean): AsyncAction =>
  async (dispatch, getState) => {
    const {percentageCompleted, duration, shouldRetryOnPlay} = getState().audioPlayer
    // The phone has to load it again itself, and hands it on then.
    if (shouldRetryOnPlay) await dispatch(playOnPhone({manual: true}))
    else if (isTakenUp(getState())) await dispatch(loadMedia({autoplay, startTime: getPosition(percentageCompleted, duration)}))
    // It is still on its way into the phone's player.
    else if (autoplay) dispatch({type: AUDIOPLAYER_PLAY, payload: {autoPlayOnLoad: true}})
  }

// ---- Its place

const seekTo =
  (position: number): AsyncAction =>
  async (dispatch, getState) => {
    trace(`[Chromecast] - seek to ${position}`)
    try {
      await ask('seek', getState().chromecast.client?.seek({position}))
    } catch (failure) {
      if ((failure as {code?: string} | null)?.code !== NO_MEDIA) return
      await dispatch(sendWhatPhoneShows(!latest.value.wasPaused)).catch(refusal => warn(`seek -> sendWhatPhoneShows: ${errorText(refusal)}`))
    }
  }

const moves = latestOnly()

/** Until the receiver has arrived, its reports still tell of where it was. */
const quietly =
  (...positions: number[]): AsyncAction =>
  async dispatch => {
    const isNewest = moves.begin()
    dispatch(setPositionUpdateDisabled(true))
    for (const position of positions) await dispatch(seekTo(position))
    if (isNewest()) dispatch(setPositionUpdateDisabled(false))
  }

/** In the receiver's seconds. An episode ends by being heard, so its last second is left to play. */
const moveTo =
  (wanted: number, isChosen = true): AsyncAction =>
  async (dispatch, getState) => {
    const length = getReceiversLength(getState())
    const isAtEnd = Math.round(wanted) >= Math.round(length)
    const target = Math.max(0, isAtEnd ? Math.min(wanted, length) - 1 : wanted)
    claim(getReceiversEpisodeID(getState()))
    const arrival = dispatch(quietly(target))
    dispatch(followPlace(target, isChosen))
    await arrival
  }

/** In the seconds of the phone's player. */
export const seek =
  (seconds: number, isChosen = true): AsyncAction =>
  (dispatch, getState) =>
    dispatch(moveTo(seconds * (getReceiversLength(getState()) / (getState().audioPlayer.duration || 1)), isChosen))

const skip =
  (seconds: number): AsyncAction =>
  (dispatch, getState) =>
    dispatch(moveTo((getState().chromecast.pos ?? 0) + seconds))

// ---- Play, pause and speed

const play = (): AsyncAction => async (dispatch, getState) => {
  dispatch(dropExpiredSleepTimer())
  const {client, pos} = getState().chromecast
  const episodeID = getReceiversEpisodeID(getState())
  if (getState().audioPlayer.currentEpisode && !isCurrentEpisode(getState(), episodeID)) return dispatch(sendWhatPhoneShows(true))
  if (!episodeID) return
  claim(episodeID)
  if (pos) await dispatch(quietly(Math.max(0, pos - 1), pos))
  trace('[Chromecast] - play')
  dispatch(tellLockScreen(pos, true))
  await ask('Play', client?.play())
}

const pause = (): AsyncAction => async (dispatch, getState) => {
  const {client, pos} = getState().chromecast
  dispatch(tellLockScreen(pos, false))
  if (!getReceiversEpisodeID(getState())) return
  trace('[Chromecast] - pause')
  await ask('Pause', client?.pause())
}

const setPlaybackRate =
  (rate: number): AsyncAction<Promise<boolean>> =>
  async (dispatch, getState) => {
    const {client, loading, pos} = getState().chromecast
    if (loading) return false
    // Without an episode there is nothing to set: the next one is sent with its speed.
    if (getReceiversEpisodeID(getState())) await ask('setPlaybackRate', client?.setPlaybackRate(rate))
    dispatch(tellLockScreen(pos, !isPaused(getState())))
    return true
  }

/** The receiver as a device that plays. */
export const receiverDevice = (): AsyncAction<ReceiverCommands> => (dispatch, getState) => ({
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
