import {EVENTS} from '#/data/analytics/events'
import {updateHeartbeatRounded} from '#/data/analytics/playerAttributes'
import type {Place} from '#/data/content/progress'
import {moduleState} from '#/data/session/signOutHooks'
import type {AsyncAction} from '#/data/store/rootReducer'
import {setPercentageCompleted, setPosition, updateHeartbeatIntervals} from '#/data/store/slices/audioPlayer'
import {hasPassed, serverDate} from '#/platform/clock/clock'
import {getHeartbeatDecile, trackAnalytics} from '../playerAnalytics'

// Where the player is, and whether that becomes the user's place. The server keeps the newest place of all devices, so one second of
// playback at an old place must not replace an hour that was heard on another device.

const COUNTS_AFTER_SECONDS = 10

/** How the loaded episode is being heard. Nothing renders it, so it is not in the store. */
export const listening = moduleState('user', () => ({
  /** Where the episode was taken up. */
  place: null as Place | null,
  /** The server says that no device has heard it before: there is no place to lose. */
  isNew: false,
  /** Heard since the newest place that is known. */
  seconds: 0,
  /** How many times the server is being asked for a newer place. */
  questions: 0,
  /** When it last sounded here, or the server last confirmed the place: a `Date.now()`, since the phone may sleep before the next play. */
  lastKnownAt: Number.NEGATIVE_INFINITY,
}))

/** What is heard now becomes the user's place. */
export const counts = () => listening.value.questions === 0 && (listening.value.isNew || listening.value.seconds >= COUNTS_AFTER_SECONDS)

/** From here on the episode is at the user's newest place. */
function countFromHere() {
  listening.value = {...listening.value, questions: 0, seconds: COUNTS_AFTER_SECONDS}
}

const JUST_NOW_MS = 3000
export const hasJustSounded = () => !hasPassed(JUST_NOW_MS, listening.value.lastKnownAt)

function addSeconds(seconds: number) {
  listening.value.lastKnownAt = Date.now()
  // Anything longer is a jump.
  if (seconds > 0 && seconds < COUNTS_AFTER_SECONDS) listening.value.seconds += seconds
}

/** What was heard up to now counts, if it was enough: a pause that follows saves it. */
export const noteHeard = (): AsyncAction<void> => (dispatch, getState) => {
  const {position} = getState().audioPlayer
  if (position > 0 && counts()) dispatch(setPosition({position, heardAt: serverDate()}))
}

type TimeUpdate = {
  /** Whole seconds. */
  currentTime: number
  fromPlayer?: boolean
  /** The listener went there, playing or not. */
  isChosen?: boolean
  /** A receiver played up to there for the listener. */
  isHeardElsewhere?: boolean
}

/** Only what was heard or chosen here becomes the user's place: a player that was merely moved says nothing about them. */
export const updatePosition =
  ({currentTime, fromPlayer = false, isChosen = false, isHeardElsewhere = false}: TimeUpdate): AsyncAction<void> =>
  (dispatch, getState) => {
    const {duration, position, waitingForMetadata, isPlaying, playheadStartPosition} = getState().audioPlayer
    // Until the new episode's duration is there, the player still tells of the former one.
    if ((fromPlayer && waitingForMetadata) || (currentTime === position && !isChosen) || !duration || !Number.isFinite(currentTime)) return

    const isPlayed = isHeardElsewhere || (fromPlayer && isPlaying && playheadStartPosition != null)
    if (isChosen) countFromHere()
    else if (isPlayed) addSeconds(currentTime - position)
    const percentage = (currentTime / duration) * 100
    dispatch(setPercentageCompleted({percentageCompleted: percentage}))
    dispatch(setPosition({position: currentTime, ...((isChosen || (isPlayed && currentTime > 0 && counts())) && {heardAt: serverDate()})}))
    if ((isChosen || isPlayed) && percentage > 10) dispatch(reportHeartbeat(getHeartbeatDecile(percentage)))
  }

/** Each tenth of an episode is reported once, when playback first lands in it. */
const reportHeartbeat =
  (decile: number): AsyncAction<void> =>
  (dispatch, getState) => {
    const {heartbeatIntervals} = getState().audioPlayer
    if (heartbeatIntervals[decile]) return
    dispatch(updateHeartbeatIntervals(updateHeartbeatRounded(decile, heartbeatIntervals)))
    dispatch(trackAnalytics(EVENTS.PLAYER_HEARTBEAT_DECILES))
  }
