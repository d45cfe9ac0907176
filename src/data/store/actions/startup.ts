import {trace} from '#/core/logger/logger'
import type {AsyncAction} from '../rootReducer'
import {SET_SHOW_AUTHENTICATED_NAVIGATION_STACK} from '../slices/startup'

export const setShowAuthenticatedNavigationStack =
  (show: unknown): AsyncAction<void> =>
  dispatch => {
    trace(`Set show authenticated navigation stack: ${show}`)
    dispatch({type: SET_SHOW_AUTHENTICATED_NAVIGATION_STACK, payload: show})
  }
