import {EVENTS} from '#/data/analytics/events'
import {updateHeartbeatRounded} from '#/data/analytics/playerAttributes'
import type {Place} from '#/data/content/progress'
import {moduleState} from '#/data/session/signOutHooks'
import type {AsyncAction} from '#/data/store/rootReducer'
import {setPercentageCompleted, setPosition, updateHeartbeatIntervals} from '#/data/store/slices/audioPlayer'
import {serverDate} from '#/platform/clock/clock'
import {getHeartbeatDecile, trackAnalytics} from '../playerAnalytics'

// Tracks the player's position, and whether it becomes the user's saved position. The server keeps the newest position of all devices, so one
// second of playback at an old position must not replace an hour played on another device.

const COUNTS_AFTER_SECONDS = 10

/** Playback of the loaded episode. No component renders it, so it is not in the store. */
export const listening = moduleState('user', () => ({
  /** Where playback resumed. */
  place: null as Place | null,
  /** The server has no progress for the episode from any device, so there is none to overwrite. */
  isNew: false,
  /** Seconds played since the newest known position. */
  seconds: 0,
  /** Number of pending requests for newer progress. */
  requests: 0,
  /** When it last played here, or the server last confirmed the position. From `Date.now()`, since the phone may sleep before the next play. */
  lastKnownAt: Number.NEGATIVE_INFINITY,
}))

export const hasPlayedLongEnough = () => listening.value.seconds >= COUNTS_AFTER_SECONDS

/** True once the current playback may replace the user's saved position. */
const countsAsHeard = () => listening.value.requests === 0 && (listening.value.isNew || hasPlayedLongEnough())

/** Call after a seek by the user: this is now their newest position. */
function countFromHere() {
  listening.value = {...listening.value, requests: 0, seconds: COUNTS_AFTER_SECONDS}
}

function addSeconds(seconds: number) {
  listening.value.lastKnownAt = Date.now()
  // A larger difference is a seek.
  if (seconds > 0 && seconds < COUNTS_AFTER_SECONDS) listening.value.seconds += seconds
}

/** Marks the current position as played by the user, if playback was long enough or has reached the end, so that the next save includes it. */
export const markAsHeard =
  ({isAtEnd = false} = {}): AsyncAction<void> =>
  (dispatch, getState) => {
    const {position} = getState().audioPlayer
    if (position > 0 && (isAtEnd || countsAsHeard())) dispatch(setPosition({position, heardAt: serverDate()}))
  }

type TimeUpdate = {
  /** Whole seconds. */
  currentTime: number
  fromPlayer?: boolean
  /** The user has seeked there, while playing or paused. */
  isChosen?: boolean
  /** A receiver has played up to there. */
  isHeardElsewhere?: boolean
}

/** Updates the position. It only becomes the user's saved position after playback or a seek, not when the app itself moves the player. */
export const updatePosition =
  ({currentTime, fromPlayer = false, isChosen = false, isHeardElsewhere = false}: TimeUpdate): AsyncAction<void> =>
  (dispatch, getState) => {
    const {duration, position, waitingForMetadata, isPlaying, playheadStartPosition} = getState().audioPlayer
    // Until the new episode's duration is known, the player still reports the previous one.
    if ((fromPlayer && waitingForMetadata) || (currentTime === position && !isChosen) || !duration || !Number.isFinite(currentTime)) return

    const isPlayed = isHeardElsewhere || (fromPlayer && isPlaying && playheadStartPosition != null)
    if (isChosen) countFromHere()
    else if (isPlayed) addSeconds(currentTime - position)
    const percentage = (currentTime / duration) * 100
    dispatch(setPercentageCompleted({percentageCompleted: percentage}))
    dispatch(setPosition({position: currentTime, ...((isChosen || (isPlayed && currentTime > 0 && countsAsHeard())) && {heardAt: serverDate()})}))
    // Until the server has said whether there is a newer place, another device may have played and reported this tenth already.
    const isReportable = isChosen || (isPlayed && listening.value.requests === 0)
    if (isReportable && percentage > 10) dispatch(reportHeartbeat(getHeartbeatDecile(percentage)))
  }

/** Tracks each tenth of an episode once, when playback first reaches it. */
const reportHeartbeat =
  (decile: number): AsyncAction<void> =>
  (dispatch, getState) => {
    const {heartbeatIntervals} = getState().audioPlayer
    if (heartbeatIntervals[decile]) return
    dispatch(updateHeartbeatIntervals(updateHeartbeatRounded(decile, heartbeatIntervals)))
    dispatch(trackAnalytics(EVENTS.PLAYER_HEARTBEAT_DECILES))
  }
