import {EVENTS} from '#/core/analytics/events'
import {updateHeartbeatRounded} from '#/core/analytics/playerAttributes'
import type {AsyncAction} from '#/data/store/rootReducer'
import {setPercentageCompleted, setPosition, updateHeartbeatIntervals} from '#/data/store/slices/audioPlayer'
import {serverDate} from '#/platform/clock/clock'
import {getHeartbeatDecile, trackAnalytics} from '../playerAnalytics'

/** Playback has begun: from now on the episode is one that was heard here, however soon it is paused. */
export const noteListening = (): AsyncAction<void> => (dispatch, getState) => {
  const {position, playheadStartPosition} = getState().audioPlayer
  if (playheadStartPosition != null) dispatch(setPosition({position, heardAt: serverDate()}))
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

/** Only what was heard or chosen here becomes the listener's place: a player that is merely put somewhere says nothing about them. */
export const updatePosition =
  ({currentTime, fromPlayer = false, isChosen = false, isHeardElsewhere = false}: TimeUpdate): AsyncAction<void> =>
  (dispatch, getState) => {
    const {duration, position, waitingForMetadata, isPlaying, playheadStartPosition} = getState().audioPlayer
    // Until the new episode's duration is there, the player still tells of the former one.
    if ((fromPlayer && waitingForMetadata) || (currentTime === position && !isChosen) || !duration || !Number.isFinite(currentTime)) return

    const percentage = (currentTime / duration) * 100
    dispatch(setPercentageCompleted({percentageCompleted: percentage}))
    const isHeard = isChosen || isHeardElsewhere || (fromPlayer && isPlaying && playheadStartPosition != null)
    dispatch(setPosition({position: currentTime, ...(isHeard && {heardAt: serverDate()})}))
    if (percentage > 10) dispatch(reportHeartbeat(getHeartbeatDecile(percentage)))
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
