import {screen as screenBreadcrumb} from '#/core/logger/logger'
import {EVENTS} from '#/data/analytics/events'
import {trackEvent, trackScreenViewedEvent} from '#/data/analytics/track'
import type {AppThunk} from '#/data/store/rootReducer'
import {CARPLAY_SCREEN_SET_CURRENT_SCREEN, SCREEN_SET_APP_STATE, SCREEN_SET_CURRENT_SCREEN} from '#/data/store/slices/screen'
import type {AppState} from '#/platform/phone/contract'

export const handleAppStateChange =
  (appState: AppState): AppThunk =>
  dispatch => {
    const isLeaving = appState !== 'active'
    dispatch({type: SCREEN_SET_APP_STATE, payload: isLeaving ? {appState, appStateBackgroundTime: Date.now()} : {appState}})
    if (appState === 'active') trackEvent(EVENTS.APPLICATION_FOREGROUND)
    if (appState === 'background') trackEvent(EVENTS.APPLICATION_BACKGROUND)
  }

/** Stores and tracks the visible screen. `previousScreen` does not change if it is the same screen again. */
export const setCurrentScreen =
  (currentScreen: string): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const previousScreen = getState().screen.currentScreen
    dispatch({
      type: SCREEN_SET_CURRENT_SCREEN,
      payload: previousScreen === currentScreen ? {currentScreen} : {currentScreen, previousScreen},
    })
    trackScreenViewedEvent(currentScreen)
    screenBreadcrumb(currentScreen)
  }

export const setCurrentCarPlayScreen =
  (currentCarPlayScreen: string): AppThunk<Promise<void>> =>
  async dispatch => {
    dispatch({type: CARPLAY_SCREEN_SET_CURRENT_SCREEN, payload: {currentCarPlayScreen}})
    screenBreadcrumb(currentCarPlayScreen)
  }
