import type {ActionsOf} from './ActionsOf'

export const SET_APPMODE_ENABLED = 'SET_APPMODE_ENABLED'
export const SET_APPMODE = 'SET_APPMODE'

export type AppMode = 'DEFAULT_MODE' | 'KIDS_MODE'

export const initialState = {
  enabled: false,
  /** Empty until the home page has chosen its wordmark. */
  mode: '' as AppMode | '',
}
export type AppModeState = typeof initialState

export type AppModeAction = ActionsOf<{
  [SET_APPMODE_ENABLED]: {enabled: boolean}
  [SET_APPMODE]: {mode: AppMode | ''}
}>

export function appModeReducer(state: AppModeState = initialState, action: AppModeAction): AppModeState {
  switch (action.type) {
    case SET_APPMODE_ENABLED:
    case SET_APPMODE:
      return {...state, ...action.payload}
    default:
      return state
  }
}
