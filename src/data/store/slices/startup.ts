import type {ActionsOf} from './ActionsOf'

export const SET_HAS_CACHED_USER = 'SET_HAS_CACHED_USER'
export const SET_HAS_AUTHED_USER = 'SET_HAS_AUTHED_USER'
export const SET_IS_SPLASH_COMPLETE = 'SET_IS_SPLASH_COMPLETE'
export const SET_SHOW_TOKEN_REFRESH_FAILED_MESSAGE = 'SET_SHOW_TOKEN_REFRESH_FAILED_MESSAGE'
export const SET_SHOW_AUTHENTICATED_NAVIGATION_STACK = 'SET_SHOW_AUTHENTICATED_NAVIGATION_STACK'
export const SET_ONETRUST_INITIALIZED = 'SET_ONETRUST_INITIALIZED'

export const initialState = {
  /** A signed-in user was found on the device at start, or a sign-in was confirmed since. */
  hasCachedUser: false,
  /** The sign-in of the user has been confirmed since the app started. */
  hasAuthedUser: false,
  isSplashComplete: false,
  showTokenRefreshFailedMessage: false,
  showAuthenticatedNavigationStack: false,
  /** The consent SDK has finished starting, successfully or not. */
  oneTrustInitialized: false,
}
export type StartupState = typeof initialState

export type StartupAction = ActionsOf<{
  [SET_HAS_CACHED_USER]: {hasCachedUser: boolean}
  [SET_HAS_AUTHED_USER]: {hasAuthedUser: boolean}
  [SET_IS_SPLASH_COMPLETE]: {isSplashComplete: boolean}
  [SET_SHOW_TOKEN_REFRESH_FAILED_MESSAGE]: boolean
  [SET_SHOW_AUTHENTICATED_NAVIGATION_STACK]: boolean
  [SET_ONETRUST_INITIALIZED]: boolean
}>

export const setHasCachedUser = (hasCachedUser: boolean) => ({type: SET_HAS_CACHED_USER, payload: {hasCachedUser}}) as const
export const setHasAuthedUser = (hasAuthedUser: boolean) => ({type: SET_HAS_AUTHED_USER, payload: {hasAuthedUser}}) as const
export const setIsSplashComplete = (isSplashComplete: boolean) => ({type: SET_IS_SPLASH_COMPLETE, payload: {isSplashComplete}}) as const
export const setShowTokenRefreshFailedMessage = (show: boolean) => ({type: SET_SHOW_TOKEN_REFRESH_FAILED_MESSAGE, payload: show}) as const
export const setOneTrustSDKInitialized = (initialized: boolean) => ({type: SET_ONETRUST_INITIALIZED, payload: initialized}) as const

export function startupReducer(state: StartupState = initialState, action: StartupAction): StartupState {
  switch (action.type) {
    case SET_HAS_CACHED_USER:
    case SET_IS_SPLASH_COMPLETE:
      return {...state, ...action.payload}
    case SET_HAS_AUTHED_USER:
      return {...state, hasAuthedUser: action.payload.hasAuthedUser, hasCachedUser: action.payload.hasAuthedUser}
    case SET_SHOW_TOKEN_REFRESH_FAILED_MESSAGE:
      return {...state, showTokenRefreshFailedMessage: action.payload}
    case SET_SHOW_AUTHENTICATED_NAVIGATION_STACK:
      return {...state, showAuthenticatedNavigationStack: action.payload}
    case SET_ONETRUST_INITIALIZED:
      return {...state, oneTrustInitialized: action.payload}
    default:
      return state
  }
}
