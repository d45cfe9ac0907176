import {EVENTS, type EventName} from '#/core/analytics/events'
import {errorText, trace, warn} from '#/core/logger/logger'
import {EVENT_SOURCE, EVENT_TYPE} from '#/core/names/player'
import type {AsyncAction} from '#/data/store/rootReducer'
import {isPaused} from '#/data/store/selectors'
import {setEventSource} from '#/data/store/slices/audioPlayer'
import {phone} from '#/platform/phone/phone'
import type {MediaAPI} from './contexts'
import {phoneDevice} from './phoneDevice'
import {trackAnalytics, trackPlayAnalytics} from './playerAnalytics'
import {getConnectedReceiver} from './receiver'

/**
 * What a listener can tell the device that plays, whichever that is at the moment of the command. Screens find it in `MediaAPIContext`,
 * everybody else asks for it: `dispatch(media()).pause()`.
 */
export const media = (): AsyncAction<MediaAPI> => (dispatch, getState) => {
  const onPhone = dispatch(phoneDevice())
  const receiver = () => getConnectedReceiver(getState())
  const track = (event: EventName) => dispatch(trackAnalytics(event))
  /** The phone's player reports by itself when it plays or pauses. */
  const tell = async (command: 'play' | 'pause', report: () => void) => {
    const connected = receiver()
    try {
      await (connected ?? onPhone)[command]()
      if (connected) report()
    } catch (failure) {
      trace(`media -> ${command}: ${errorText(failure)}`)
    }
  }
  return {
    play: () => tell('play', () => dispatch(trackPlayAnalytics())),
    trackAnalytics: track,
    pause: () => tell('pause', () => track(EVENTS.PLAYER_PAUSE)),
    seek(positionSeconds) {
      void onPhone.seek(positionSeconds)
      const connected = receiver()
      if (connected) {
        // The phone's player reports this seek, which must not go to the receiver once more.
        dispatch(setEventSource({eventType: EVENT_TYPE.EVENT_SEEK, eventSource: EVENT_SOURCE.FROM_APP_IGNORE}))
        connected.seek(positionSeconds)
      }
      track(EVENTS.PLAYER_SCRUBEND)
    },
    skipForward(resumeAfter = false) {
      void (receiver() ?? onPhone).skipForward(resumeAfter)
      track(EVENTS.PLAYER_FAST_FORWARD)
    },
    skipBackward(resumeAfter = false) {
      void (receiver() ?? onPhone).skipBackward(resumeAfter)
      track(EVENTS.PLAYER_REWIND)
    },
    loadMedia(loaded) {
      track(EVENTS.PLAYER_ONLOAD)
      const load = async () => (receiver() ?? onPhone).loadMedia({...loaded, playAnalyticCallback: () => dispatch(trackPlayAnalytics())})
      load().catch(failure => warn(`media -> loadMedia: ${errorText(failure)}`))
    },
    async setPlaybackRate(rate) {
      const connected = receiver()
      if (!connected || (await connected.setPlaybackRate(rate))) onPhone.setPlaybackRate(rate)
    },
  }
}

/** A play or pause from the lock screen, a headset or another remote source. */
export const remoteCommand =
  (command: 'play' | 'pause'): AsyncAction =>
  async (dispatch, getState) => {
    // A receiver on Android is told the same for both: the phone's player stands still and cannot know which one was meant.
    const isToggled = phone.os === 'android' && getConnectedReceiver(getState())
    await dispatch(media())[isToggled ? (isPaused(getState()) ? 'play' : 'pause') : command]()
  }
