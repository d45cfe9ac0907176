import {getModeInForce} from '#/data/content/appMode'
import type {AppThunk, RootState} from '#/data/store/rootReducer'
import {type AppMode, type AppModeAction, SET_APPMODE, SET_APPMODE_ENABLED} from '#/data/store/slices/appMode'
import {createListeners} from '#/platform/listeners'

const changes = createListeners()

/**
 * Calls back when kids mode starts or ends, so that features can close what doesn't suit the new mode. Runs before a link that changes the mode
 * opens its screen. Returns a function that unsubscribes.
 */
export const onModeChange = changes.add

/** Empty until the home page has loaded, so that the first mode doesn't count as a change. */
export const getKnownMode = ({appMode}: Pick<RootState, 'appMode'>) => appMode.mode && getModeInForce(appMode)

const change =
  (action: AppModeAction): AppThunk =>
  (dispatch, getState) => {
    const previous = getKnownMode(getState())
    dispatch(action)
    if (previous && getKnownMode(getState()) !== previous) changes.notify()
  }

export const setAppModeEnabled =
  (enabled: boolean): AppThunk =>
  (dispatch, getState) => {
    if (getState().appMode.enabled !== enabled) dispatch(change({type: SET_APPMODE_ENABLED, payload: {enabled}}))
  }

export const setAppMode =
  (mode: AppMode): AppThunk =>
  (dispatch, getState) => {
    if (mode !== getState().appMode.mode) dispatch(change({type: SET_APPMODE, payload: {mode}}))
  }
