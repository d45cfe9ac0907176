import type {AsyncAction} from '#/data/store/rootReducer'
import {type AppMode, SET_APPMODE, SET_APPMODE_ENABLED} from '#/data/store/slices/appMode'
import {rehydrateSearchHistory} from '#/search/history/searchHistory'

export const setAppModeEnabled =
  (enabled: boolean): AsyncAction<void> =>
  (dispatch, getState) => {
    if (getState().appMode.enabled !== enabled) dispatch({type: SET_APPMODE_ENABLED, payload: {enabled}})
  }

export const setAppMode =
  (mode: AppMode): AsyncAction<void> =>
  (dispatch, getState) => {
    const {enabled, mode: currentMode} = getState().appMode
    if (mode === currentMode) return
    dispatch({type: SET_APPMODE, payload: {mode}})
    // Each mode has recent searches of its own.
    if (enabled) void dispatch(rehydrateSearchHistory())
  }
