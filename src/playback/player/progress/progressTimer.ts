import {debug, errorText, trace, warn} from '#/core/logger/logger'
import {SLEEP_TIMER_OFF, TRACK_PLAYER_UI_STATE_PAUSED} from '#/core/names/player'
import {EVENTS} from '#/data/analytics/events'
import {moduleState} from '#/data/session/signOutHooks'
import type {AppThunk, RootState} from '#/data/store/rootReducer'
import {AUDIOPLAYER_SET_LAST_SAVED_BOOKMARK_TIME, AUDIOPLAYER_START_PROGRESS_TIMER} from '#/data/store/slices/audioPlayer'
import {steadyNow} from '#/platform/clock/clock'
import {timer} from '#/platform/timer/timer'
import {hasSleepTimerExpired} from '../calculations'
import {pause, stopProgressTimer} from '../commands'
import {trackAnalytics} from '../playerAnalytics'
import {setSleepTimer} from '../playerState'
import {saveBookmark} from './bookmarks'
import {getSaveDate} from './saveRules'

// During playback: saves progress regularly, tracks that an episode is playing, and ends an expired sleep timer.

const TICK_MS = 1000

const isDue = ({config}: RootState, last: number | null) => last === null || steadyNow() - last > config.audioplayer_save_progress_interval_seconds * 1000

const reported = moduleState('user', () => ({episodeID: '', at: null as number | null}))

/** Tracks that an episode is playing, on the phone or a receiver: when it starts, then once per interval. */
export const reportPlaying =
  ({hasJustStarted = false} = {}): AppThunk =>
  (dispatch, getState) => {
    const episodeID = getState().audioPlayer.currentEpisode?.id ?? ''
    if (!hasJustStarted && reported.value.episodeID === episodeID && !isDue(getState(), reported.value.at)) return
    reported.value = {episodeID, at: steadyNow()}
    dispatch(trackAnalytics(EVENTS.PLAYER_PLAYING))
  }

/** Saves if the configured interval has passed since the last save. */
export const saveWhenDue = (): AppThunk => (dispatch, getState) => {
  if (getSaveDate() && isDue(getState(), getState().audioPlayer.lastSavedBookmarkTime)) void dispatch(saveBookmark({usePlayerInProgress: true}))
}

/** Runs every second: ends an expired sleep timer, and saves when due. */
const tick = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  if (hasSleepTimerExpired(getState().audioPlayer.sleepTimerExpiration)) {
    debug('Sleep timer expired')
    await dispatch(pause()).catch(failure => warn(`startProgressTimer -> pause: ${errorText(failure)}`))
    dispatch(setSleepTimer(SLEEP_TIMER_OFF))
  }
  const {shouldRetryOnPlay, trackPlayerUIState} = getState().audioPlayer
  if (shouldRetryOnPlay && trackPlayerUIState === TRACK_PLAYER_UI_STATE_PAUSED) {
    // The stream was interrupted, which sends no "paused" event.
    void dispatch(saveBookmark())
    dispatch(stopProgressTimer())
  } else {
    dispatch(reportPlaying())
    dispatch(saveWhenDue())
  }
}

export const startProgressTimer = (): AppThunk => (dispatch, getState) => {
  const {audioPlayer, chromecast} = getState()
  if (audioPlayer.progressTimer !== null || chromecast.connected || !audioPlayer.currentEpisode?.id) return
  // Null after a reset: the same episode may have been loaded again within the interval.
  if (audioPlayer.lastSavedBookmarkTime === null) dispatch(reportPlaying({hasJustStarted: true}))
  const runTick = () => void dispatch(tick())
  runTick()
  trace(`Starting new progress timer, id: ${timer.idCounter}`)
  const progressTimer = timer.setInterval(runTick, TICK_MS)
  dispatch({type: AUDIOPLAYER_SET_LAST_SAVED_BOOKMARK_TIME, payload: {lastSavedBookmarkTime: steadyNow()}})
  dispatch({type: AUDIOPLAYER_START_PROGRESS_TIMER, payload: {progressTimer}})
}
