import type {ActionsOf} from './ActionsOf'

export const MEDIA_SET_IS_CASTING = 'MEDIA_SET_IS_CASTING'
export const MEDIA_SET_IS_AIRPLAY = 'MEDIA_SET_IS_AIRPLAY'
export const MEDIA_SET_IS_PLAYING = 'MEDIA_SET_IS_PLAYING'
export const MEDIA_SET_PAUSED = 'MEDIA_SET_PAUSED'
export const MEDIA_SET_HAS_ATTACHED_TO_ANDROID_AUTO = 'MEDIA_SET_HAS_ATTACHED_TO_ANDROID_AUTO'
export const MEDIA_SET_ANDROID_AUTO_EVENT = 'MEDIA_SET_ANDROID_AUTO_EVENT'

/** How the episode is being played, whichever device plays it. */
export const initialState = {
  isPlaying: false,
  paused: true,
  isAirplay: false,
  isCasting: false,
  /** Android Auto has driven playback since this was last reset. */
  hasAttachedToAndroidAuto: false,
  /** Analytics name of the last command that came from Android Auto. */
  lastAndroidAutoEvent: null as string | null,
}
export type MediaState = typeof initialState

export type MediaAction = ActionsOf<{
  [MEDIA_SET_IS_CASTING]: boolean
  [MEDIA_SET_IS_AIRPLAY]: boolean
  [MEDIA_SET_IS_PLAYING]: boolean
  [MEDIA_SET_PAUSED]: boolean
  [MEDIA_SET_HAS_ATTACHED_TO_ANDROID_AUTO]: {hasAttachedToAndroidAuto: boolean}
  [MEDIA_SET_ANDROID_AUTO_EVENT]: {event: string | null}
}>

export const setIsCasting = ({isCasting}: {isCasting: boolean}) => ({type: MEDIA_SET_IS_CASTING, payload: isCasting}) as const
export const setIsAirplay = ({isAirplay}: {isAirplay: boolean}) => ({type: MEDIA_SET_IS_AIRPLAY, payload: isAirplay}) as const
export const setIsPlaying = ({isPlaying}: {isPlaying: boolean}) => ({type: MEDIA_SET_IS_PLAYING, payload: isPlaying}) as const
export const setPaused = ({paused}: {paused: boolean}) => ({type: MEDIA_SET_PAUSED, payload: paused}) as const
export const setHasAttachedToAndroidAuto = (hasAttachedToAndroidAuto: boolean) =>
  ({type: MEDIA_SET_HAS_ATTACHED_TO_ANDROID_AUTO, payload: {hasAttachedToAndroidAuto}}) as const
export const setAndroidAutoEvent = ({event}: {event: string | null}) => ({type: MEDIA_SET_ANDROID_AUTO_EVENT, payload: {event}}) as const

export function mediaReducer(state: MediaState = initialState, action: MediaAction): MediaState {
  switch (action.type) {
    case MEDIA_SET_IS_CASTING:
      return {...state, isCasting: Boolean(action.payload)}
    case MEDIA_SET_IS_AIRPLAY:
      return {...state, isAirplay: Boolean(action.payload)}
    case MEDIA_SET_IS_PLAYING:
      return {...state, isPlaying: Boolean(action.payload)}
    case MEDIA_SET_PAUSED:
      return {...state, paused: Boolean(action.payload)}
    case MEDIA_SET_HAS_ATTACHED_TO_ANDROID_AUTO:
      return {...state, ...action.payload}
    case MEDIA_SET_ANDROID_AUTO_EVENT:
      return {...state, lastAndroidAutoEvent: action.payload.event, hasAttachedToAndroidAuto: true}
    default:
      return state
  }
}
