import {trace} from '#/core/logger/logger'
import type {AppThunk} from '../rootReducer'
import {CLEAR_MODALS} from '../slices/modal'
import {SET_SHOW_AUTHENTICATED_NAVIGATION_STACK} from '../slices/startup'

export const setShowAuthenticatedNavigationStack =
  (show: boolean): AppThunk =>
  (dispatch, getState) => {
    trace(`Set show authenticated navigation stack: ${show}`)
    // The signed-in screens unmount, and could no longer close their modals.
    if (!show && getState().startup.showAuthenticatedNavigationStack) dispatch({type: CLEAR_MODALS})
    dispatch({type: SET_SHOW_AUTHENTICATED_NAVIGATION_STACK, payload: show})
  }
