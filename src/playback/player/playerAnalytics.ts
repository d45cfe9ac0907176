import {EVENT_SOURCE} from '#/core/names/player'
import {roundDownToClosestTens} from '#/core/values'
import {ATTRIBUTES, EVENTS, type EventName} from '#/data/analytics/events'
import {setAnalyticsUserAttributes} from '#/data/analytics/identity'
import type {QueryIdType} from '#/data/analytics/origin'
import {getDefaultPlayerAttributes} from '#/data/analytics/playerAttributes'
import {trackEvent} from '#/data/analytics/track'
import {COMPLETE_PERCENTAGE_FOR_HEARTBEAT} from '#/data/content/progress'
import {SCREEN_PLAYER} from '#/data/screens'
import type {AppThunk, RootState} from '#/data/store/rootReducer'
import {isPlayerScreen, isPlus} from '#/data/store/selectors'
import type {AudioPlayerState} from '#/data/store/slices/audioPlayer'
import {type MediaState, setAndroidAutoEvent, setHasAttachedToAndroidAuto} from '#/data/store/slices/media'
import {phone} from '#/platform/phone/phone'

/** Rounds a percentage to the decile that is tracked. */
export const getHeartbeatDecile = (percentage: number): number => (percentage >= COMPLETE_PERCENTAGE_FOR_HEARTBEAT ? 100 : roundDownToClosestTens(percentage))

function trackEventPlayer(moment: Parameters<typeof getDefaultPlayerAttributes>[0]): void {
  const {event, state} = moment
  const properties = getDefaultPlayerAttributes(moment)
  // Screens mark an episode opened from search results with either the result type or `true`.
  const mark: QueryIdType | boolean | undefined = state.currentEpisode?.includeQueryID
  const queryIdType = typeof mark === 'string' ? mark : undefined

  if (event === EVENTS.PLAYER_PLAY_AD_SUPPORTED) {
    const {screen_name, series_title, episode_title} = properties ?? {}
    trackEvent(event, {screen_name, series_title, episode_title}, queryIdType)
    return
  }
  if (event === EVENTS.PLAYER_ONLOAD || event === EVENTS.ENGAGED_LISTEN) {
    void setAnalyticsUserAttributes([
      {key: ATTRIBUTES.LAST_SERIES_ID, value: properties?.series_id},
      {key: ATTRIBUTES.LAST_SERIES_TITLE, value: properties?.series_title},
    ])
  }
  const heartbeat = event === EVENTS.PLAYER_HEARTBEAT_DECILES && {heartbeat_percentage: getHeartbeatDecile(properties?.percent_complete ?? 0)}
  trackEvent(event, {...properties, ...heartbeat}, queryIdType)
}

// ---- Android Auto

const CONTROL_EVENTS: readonly string[] = [
  EVENTS.PLAYER_PLAY,
  EVENTS.PLAYER_PAUSE,
  EVENTS.PLAYER_FAST_FORWARD,
  EVENTS.PLAYER_REWIND,
  EVENTS.PLAYER_SCRUBSTART,
  EVENTS.PLAYER_SCRUBEND,
  EVENTS.PLAYER_ONLOAD,
]

/** True when the user triggered the event with a control in the app. */
function isFromApp(event: EventName, {playSource, pauseSource, seekSource}: AudioPlayerState): boolean {
  switch (event) {
    case EVENTS.PLAYER_PLAY:
      return playSource === EVENT_SOURCE.FROM_APP_MANUAL
    case EVENTS.PLAYER_PAUSE:
      return pauseSource === EVENT_SOURCE.FROM_APP_MANUAL
    case EVENTS.PLAYER_SCRUBSTART:
    case EVENTS.PLAYER_REWIND:
    case EVENTS.PLAYER_FAST_FORWARD:
      return seekSource === EVENT_SOURCE.FROM_APP_MANUAL
    default:
      return event === EVENTS.PLAYER_ONLOAD
  }
}

type Attribution = 'phone' | 'car' | 'carCommand' | 'backToPhone'

/** What started in the car is attributed to the car until the user presses a control on the phone. */
export function attributePlayerEvent(event: EventName, media: MediaState, player: AudioPlayerState): Attribution {
  if (!media.hasAttachedToAndroidAuto) return 'phone'
  if (event === media.lastAndroidAutoEvent) return 'carCommand'
  return CONTROL_EVENTS.includes(event) && isFromApp(event, player) ? 'backToPhone' : 'car'
}

const isUsingAndroidAuto =
  (event: EventName): AppThunk<boolean> =>
  (dispatch, getState) => {
    const {media, audioPlayer} = getState()
    const attribution = attributePlayerEvent(event, media, audioPlayer)
    if (attribution === 'carCommand') dispatch(setAndroidAutoEvent({event: null}))
    if (attribution === 'backToPhone') dispatch(setHasAttachedToAndroidAuto(false))
    return attribution === 'car' || attribution === 'carCommand'
  }

// ---- Tracking

/** The store gets the new screen only after the full-screen player has finished opening or closing. */
const getScreenInView = (state: RootState): string | null => {
  if (state.audioPlayer.playerVisible) return SCREEN_PLAYER
  return isPlayerScreen(state) ? state.screen.previousScreen : state.screen.currentScreen
}

/** Tracks a player event with the attributes of the episode and the current playback. */
export const trackAnalytics =
  (event: EventName): AppThunk =>
  (dispatch, getState) => {
    const {audioPlayer, chromecast, customer, downloads, screen, media, settings} = getState()
    trackEventPlayer({
      state: audioPlayer,
      appState: screen.appState,
      currentScreen: getScreenInView(getState()),
      customer: customer.customer,
      downloadedEpisodes: downloads.downloadedEpisodes,
      event,
      isCasting: chromecast.connected,
      isAirplay: media.isAirplay,
      playbackContinuous: settings.settings.playbackContinuous,
      isAndroidAuto: phone.os === 'android' && dispatch(isUsingAndroidAuto(event)),
    })
    if (phone.os === 'android' && media.hasAttachedToAndroidAuto && event === EVENTS.PLAYER_END) dispatch(setHasAttachedToAndroidAuto(false))
  }

export const trackPlayAnalytics = (): AppThunk => (dispatch, getState) => {
  dispatch(trackAnalytics(EVENTS.PLAYER_PLAY))
  if (!isPlus(getState())) dispatch(trackAnalytics(EVENTS.PLAYER_PLAY_AD_SUPPORTED))
}
