import {errorText, trace, warn} from '#/core/logger/logger'
import {TRACK_PLAYER_UI_STATE_PAUSED} from '#/core/names/player'
import type {AsyncAction} from '#/data/store/rootReducer'
import {phone} from '#/platform/phone/phone'
import {changePlaybackRate, pause, resume, setSeekPosition, skipBackward, skipForward} from './commands'
import type {DeviceCommands} from './contexts'
import {play} from './loading'
import {watchLoadingSessions} from './loadingSession'
import {setTrackPlayerUIState} from './playerState'
import {savePlaceChosenInPause} from './progress/bookmarks'

const RESUME_AFTER_MS = 750
let pendingResume: ReturnType<typeof setTimeout> | undefined

/** iOS may leave playback paused after a seek. Plays on once the last of a series of skips is over, unless another episode has come by then. */
const resumeAfterSkips = (): AsyncAction<void> => (dispatch, getState) => {
  if (phone.os !== 'ios') return
  clearTimeout(pendingResume)
  const hasNewLoadBegun = watchLoadingSessions()
  pendingResume = setTimeout(() => {
    if (hasNewLoadBegun() || getState().audioPlayer.isInTransition) return
    dispatch(resume()).catch(failure => warn(`resume after a skip: ${errorText(failure)}`))
  }, RESUME_AFTER_MS)
}

/** The phone's own player, as the device that plays while no other one is connected. */
export const phoneDevice = (): AsyncAction<DeviceCommands> => (dispatch, getState) => ({
  play: () => dispatch(play({manual: true})),
  pause: () => dispatch(pause({manual: true})),
  async seek(positionSeconds) {
    await dispatch(setSeekPosition({seekTs: Math.round(positionSeconds), manual: true}))
    dispatch(savePlaceChosenInPause())
  },
  async skipForward(resumeAfter = false) {
    if (resumeAfter) dispatch(resumeAfterSkips())
    await dispatch(skipForward({seconds: getState().config.audioplayer_jump_ahead_seconds || 30, manual: true}))
    dispatch(savePlaceChosenInPause())
  },
  async skipBackward(resumeAfter = false) {
    if (resumeAfter) dispatch(resumeAfterSkips())
    await dispatch(skipBackward({seconds: getState().config.audioplayer_skip_back_seconds || 15, manual: true}))
    dispatch(savePlaceChosenInPause())
  },
  setPlaybackRate: speed => void dispatch(changePlaybackRate({speed})),
  async loadMedia({autoplay = false, fromAutoplay = false}) {
    if (!autoplay) {
      dispatch(setTrackPlayerUIState(TRACK_PLAYER_UI_STATE_PAUSED))
      return
    }
    trace('Continuous Playback Enabled: Autoplaying Episode ')
    await dispatch(play({fromAutoplay}))
  },
})
