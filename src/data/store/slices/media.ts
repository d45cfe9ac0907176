import type {ActionsOf} from './ActionsOf'

export const MEDIA_SET_IS_AIRPLAY = 'MEDIA_SET_IS_AIRPLAY'
export const MEDIA_SET_HAS_ATTACHED_TO_ANDROID_AUTO = 'MEDIA_SET_HAS_ATTACHED_TO_ANDROID_AUTO'
export const MEDIA_SET_ANDROID_AUTO_EVENT = 'MEDIA_SET_ANDROID_AUTO_EVENT'

/** Playback with AirPlay and Android Auto */
export const initialState = {
  isAirplay: false,
  /** Android Auto has controlled playback since this was last reset. */
  hasAttachedToAndroidAuto: false,
  /** Analytics name of the last command that came from Android Auto. */
  lastAndroidAutoEvent: null as string | null,
}
export type MediaState = typeof initialState

export type MediaAction = ActionsOf<{
  [MEDIA_SET_IS_AIRPLAY]: boolean
  [MEDIA_SET_HAS_ATTACHED_TO_ANDROID_AUTO]: {hasAttachedToAndroidAuto: boolean}
  [MEDIA_SET_ANDROID_AUTO_EVENT]: {event: string | null}
}>

export const setIsAirplay = ({isAirplay}: {isAirplay: boolean}) => ({type: MEDIA_SET_IS_AIRPLAY, payload: isAirplay}) as const
export const setHasAttachedToAndroidAuto = (hasAttachedToAndroidAuto: boolean) =>
  ({type: MEDIA_SET_HAS_ATTACHED_TO_ANDROID_AUTO, payload: {hasAttachedToAndroidAuto}}) as const
export const setAndroidAutoEvent = ({event}: {event: string | null}) => ({type: MEDIA_SET_ANDROID_AUTO_EVENT, payload: {event}}) as const

export function mediaReducer(state: MediaState = initialState, action: MediaAction): MediaState {
  switch (action.type) {
    case MEDIA_SET_IS_AIRPLAY:
      return {...state, isAirplay: action.payload}
    case MEDIA_SET_HAS_ATTACHED_TO_ANDROID_AUTO:
      return {...state, ...action.payload}
    case MEDIA_SET_ANDROID_AUTO_EVENT:
      return {...state, lastAndroidAutoEvent: action.payload.event, hasAttachedToAndroidAuto: true}
    default:
      return state
  }
}
