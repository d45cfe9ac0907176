import type {CastClient, MediaStatus} from '#/platform/cast/contract'
import type {ActionsOf} from './ActionsOf'

export const CHROMECAST_UPDATE_POS = 'CHROMECAST_UPDATE_POS'
export const CHROMECAST_UPDATE_MEDIASTATUS = 'CHROMECAST_UPDATE_MEDIASTATUS'
export const CHROMECAST_UPDATE_REMOTEMEDIACLIENT = 'CHROMECAST_UPDATE_REMOTEMEDIACLIENT'
export const CHROMECAST_SET_POSITION_UPDATE_DISABLED = 'CHROMECAST_SET_POSITION_UPDATE_DISABLED'
export const CHROMECAST_SET_PAUSED = 'CHROMECAST_SET_PAUSED'
export const CHROMECAST_SET_LOADING = 'CHROMECAST_SET_LOADING'
export const CHROMECAST_SET_CONNECTED = 'CHROMECAST_SET_CONNECTED'

export const initialState = {
  /** The receiver's position in seconds. */
  pos: 0 as number | null,
  mediaStatus: false as MediaStatus | false | null,
  /** While true, position events of the receiver are ignored. */
  positionUpdateDisabled: false,
  client: null as CastClient | null,
  paused: false,
  loading: false,
  /** While true, media commands go to the receiver. */
  connected: false,
}
export type ChromecastState = typeof initialState

export type ChromecastAction = ActionsOf<{
  [CHROMECAST_UPDATE_POS]: number | null
  [CHROMECAST_UPDATE_MEDIASTATUS]: MediaStatus | false | null
  [CHROMECAST_UPDATE_REMOTEMEDIACLIENT]: CastClient | null
  [CHROMECAST_SET_POSITION_UPDATE_DISABLED]: boolean
  [CHROMECAST_SET_PAUSED]: boolean
  [CHROMECAST_SET_LOADING]: boolean
  [CHROMECAST_SET_CONNECTED]: boolean
}>

export const setMediaStatus = ({mediaStatus}: {mediaStatus: MediaStatus | null}) => ({type: CHROMECAST_UPDATE_MEDIASTATUS, payload: mediaStatus}) as const
export const setClient = ({client}: {client: CastClient | null}) => ({type: CHROMECAST_UPDATE_REMOTEMEDIACLIENT, payload: client}) as const
export const setPositionUpdateDisabled = (disabled: boolean) => ({type: CHROMECAST_SET_POSITION_UPDATE_DISABLED, payload: disabled}) as const
export const setPaused = (paused: boolean) => ({type: CHROMECAST_SET_PAUSED, payload: paused}) as const
export const setLoading = (loading: boolean) => ({type: CHROMECAST_SET_LOADING, payload: loading}) as const
export const setConnected = (connected: boolean) => ({type: CHROMECAST_SET_CONNECTED, payload: connected}) as const

export function chromecastReducer(state: ChromecastState = initialState, action: ChromecastAction): ChromecastState {
  switch (action.type) {
    case CHROMECAST_UPDATE_POS:
      return {...state, pos: action.payload}
    case CHROMECAST_UPDATE_MEDIASTATUS:
      return {...state, mediaStatus: action.payload}
    case CHROMECAST_UPDATE_REMOTEMEDIACLIENT:
      return {...state, client: action.payload}
    case CHROMECAST_SET_POSITION_UPDATE_DISABLED:
      return {...state, positionUpdateDisabled: action.payload}
    case CHROMECAST_SET_PAUSED:
      return {...state, paused: action.payload}
    case CHROMECAST_SET_LOADING:
      return {...state, loading: action.payload}
    case CHROMECAST_SET_CONNECTED:
      return {...state, connected: action.payload}
    default:
      return state
  }
}
