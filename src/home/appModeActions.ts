import type {AsyncAction} from '#/data/store/rootReducer'
import {type AppMode, SET_APPMODE, SET_APPMODE_ENABLED} from '#/data/store/slices/appMode'

export const setAppModeEnabled =
  (enabled: boolean): AsyncAction<void> =>
  (dispatch, getState) => {
    if (getState().appMode.enabled !== enabled) dispatch({type: SET_APPMODE_ENABLED, payload: {enabled}})
  }

export const setAppMode =
  (mode: AppMode): AsyncAction<void> =>
  (dispatch, getState) => {
    if (mode !== getState().appMode.mode) dispatch({type: SET_APPMODE, payload: {mode}})
  }
