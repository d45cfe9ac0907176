import type {Report} from '#/platform/network/contract'
import type {ActionsOf} from './ActionsOf'

export const NETINFO_SET_CONNECTED_AND_INTERNET_REACHABLE = 'NETINFO_SET_CONNECTED_AND_INTERNET_REACHABLE'
export const NETINFO_SET_NETWORK_TYPE = 'NETINFO_SET_NETWORK_TYPE'
export const NETINFO_SET_IS_OFFLINE_BUFFERED = 'NETINFO_SET_IS_OFFLINE_BUFFERED'
export const NETINFO_SET_DETAILS = 'NETINFO_SET_DETAILS'
export const NETINFO_SET_FORCED_OFFLINE = 'NETINFO_SET_FORCED_OFFLINE'

export const initialState = {
  hasInitializedNetInfoState: false,
  /** Null until both are known. */
  isConnectedAndInternetReachable: null as boolean | null,
  /** From the last network event. Ignores forced offline. */
  isOffline: false,
  /** The device has been offline for a while, and a request to our own server has failed too. */
  isOfflineBuffered: false,
  networkType: null as Report['type'] | null,
  details: null as Report['details'],
  /** The app behaves as if offline, although the device reports a network. */
  isForcedOffline: false,
}
export type NetInfoState = typeof initialState

export type NetInfoAction = ActionsOf<{
  [NETINFO_SET_CONNECTED_AND_INTERNET_REACHABLE]: {isConnectedAndInternetReachable: boolean}
  [NETINFO_SET_NETWORK_TYPE]: {networkType: Report['type']}
  [NETINFO_SET_IS_OFFLINE_BUFFERED]: {isOfflineBuffered: boolean}
  [NETINFO_SET_DETAILS]: {details: Report['details']}
  [NETINFO_SET_FORCED_OFFLINE]: {isForcedOffline: boolean}
}>

export const setIsConnectedAndInternetReachable = (report: {isConnectedAndInternetReachable: boolean}) =>
  ({type: NETINFO_SET_CONNECTED_AND_INTERNET_REACHABLE, payload: report}) as const
export const setNetworkType = (networkType: Report['type']) => ({type: NETINFO_SET_NETWORK_TYPE, payload: {networkType}}) as const
export const setIsOfflineBuffered = (isOfflineBuffered: boolean) => ({type: NETINFO_SET_IS_OFFLINE_BUFFERED, payload: {isOfflineBuffered}}) as const
export const setDetails = (details: Report['details']) => ({type: NETINFO_SET_DETAILS, payload: {details}}) as const
export const setForcedOffline = (isForcedOffline: boolean) => ({type: NETINFO_SET_FORCED_OFFLINE, payload: {isForcedOffline}}) as const

export function netInfoReducer(state: NetInfoState = initialState, action: NetInfoAction): NetInfoState {
  switch (action.type) {
    case NETINFO_SET_CONNECTED_AND_INTERNET_REACHABLE: {
      const {isConnectedAndInternetReachable} = action.payload
      return {...state, isConnectedAndInternetReachable, isOffline: !isConnectedAndInternetReachable, hasInitializedNetInfoState: true}
    }
    case NETINFO_SET_FORCED_OFFLINE:
      return {...state, isForcedOffline: action.payload.isForcedOffline, hasInitializedNetInfoState: true}
    case NETINFO_SET_NETWORK_TYPE:
    case NETINFO_SET_IS_OFFLINE_BUFFERED:
    case NETINFO_SET_DETAILS:
      return {...state, ...action.payload}
    default:
      return state
  }
}
