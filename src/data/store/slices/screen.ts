import type {AppState} from '#/platform/phone/contract'
import type {ActionsOf} from './ActionsOf'

export const SCREEN_SET_APP_STATE = 'SCREEN_SET_APP_STATE'
export const SCREEN_SET_CURRENT_SCREEN = 'SCREEN_SET_CURRENT_SCREEN'
export const CARPLAY_SCREEN_SET_CURRENT_SCREEN = 'CARPLAY_SCREEN_SET_CURRENT_SCREEN'

export const initialState = {
  currentCarPlayScreen: null as string | null,
  /** Route name of the screen shown now. */
  currentScreen: null as string | null,
  previousScreen: null as string | null,
  appState: 'active' as AppState,
  /** When the app last left the foreground, in milliseconds. Not reset when it returns. */
  appStateBackgroundTime: null as number | null,
}
export type ScreenState = typeof initialState

export type ScreenAction = ActionsOf<{
  [SCREEN_SET_APP_STATE]: {appState: AppState; appStateBackgroundTime?: number}
  [SCREEN_SET_CURRENT_SCREEN]: {currentScreen: string | null; previousScreen?: string | null}
  [CARPLAY_SCREEN_SET_CURRENT_SCREEN]: {currentCarPlayScreen: string | null}
}>

export function screenReducer(state: ScreenState = initialState, action: ScreenAction): ScreenState {
  switch (action.type) {
    case SCREEN_SET_APP_STATE:
    case SCREEN_SET_CURRENT_SCREEN:
    case CARPLAY_SCREEN_SET_CURRENT_SCREEN:
      return {...state, ...action.payload}
    default:
      return state
  }
}
