import {EVENTS} from '#/core/analytics/events'
import {updateHeartbeatRounded} from '#/core/analytics/playerAttributes'
import type {AsyncAction} from '#/data/store/rootReducer'
import {setPercentageCompleted, setPosition, updateHeartbeatIntervals} from '#/data/store/slices/audioPlayer'
import {getHeartbeatDecile, trackAnalytics} from '../playerAnalytics'

/** One time update, in whole seconds. */
export const updatePosition =
  ({currentTime, fromPlayer = false}: {currentTime: number; fromPlayer?: boolean}): AsyncAction<void> =>
  (dispatch, getState) => {
    const {duration, position, waitingForMetadata} = getState().audioPlayer
    // Until the new episode's duration is there, the player still tells of the former one.
    if ((fromPlayer && waitingForMetadata) || currentTime === position || !duration || !Number.isFinite(currentTime)) return

    const percentage = (currentTime / duration) * 100
    dispatch(setPercentageCompleted({percentageCompleted: percentage}))
    dispatch(setPosition({position: currentTime}))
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
