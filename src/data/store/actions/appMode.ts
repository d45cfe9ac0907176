import {getModeInForce} from '#/data/content/appMode'
import type {AsyncAction, RootState} from '#/data/store/rootReducer'
import {type AppMode, type AppModeAction, SET_APPMODE, SET_APPMODE_ENABLED} from '#/data/store/slices/appMode'
import {createListeners} from '#/platform/listeners'

const changes = createListeners()

/**
 * Calls back when children get the phone and when they give it back: what is open or plays makes room. A link that changes the mode opens
 * its screen after these calls. Returns the function that ends them.
 */
export const onModeChange = changes.add

/** Empty until the home page is known: the first mode is not a change. */
export const getKnownMode = ({appMode}: Pick<RootState, 'appMode'>) => appMode.mode && getModeInForce(appMode)

const change =
  (action: AppModeAction): AsyncAction<void> =>
  (dispatch, getState) => {
    const former = getKnownMode(getState())
    dispatch(action)
    if (former && getKnownMode(getState()) !== former) changes.notify()
  }

export const setAppModeEnabled =
  (enabled: boolean): AsyncAction<void> =>
  (dispatch, getState) => {
    if (getState().appMode.enabled !== enabled) dispatch(change({type: SET_APPMODE_ENABLED, payload: {enabled}}))
  }

export const setAppMode =
  (mode: AppMode): AsyncAction<void> =>
  (dispatch, getState) => {
    if (mode !== getState().appMode.mode) dispatch(change({type: SET_APPMODE, payload: {mode}}))
  }
