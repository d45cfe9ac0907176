import {analyticsLogout} from '#/data/analytics/identity'
import {FORGET_USER} from '../store/ownership'
import type {AppThunk} from '../store/rootReducer'
import {type CurrentUser, clearCachedUserData, getUserIdSilently} from './currentUser'
import {runSignOutHooks} from './signOutHooks'

/**
 * Stops everything that runs for the user and clears their data. Store slices, storage keys and `onSignOut` hooks declare what belongs to a user.
 * `closeSession` ends the session once unsaved data has been sent. If it rejects, nothing is cleared.
 */
export const clearUser =
  (closeSession?: () => Promise<void>): AppThunk<Promise<void>> =>
  async dispatch => {
    const saved = closeSession && runSignOutHooks('save', dispatch)
    await Promise.all([saved, runSignOutHooks('end', dispatch)])
    await closeSession?.()
    analyticsLogout() // events on the signed-out screens don't belong to the user
    const cleared = clearCachedUserData()
    dispatch({type: FORGET_USER})
    await cleared
    await runSignOutHooks('forget', dispatch)
  }

/** Clears the previous user if another one signs in. Returns true if there was one. */
export const clearPreviousUser =
  (next: CurrentUser, closeSession?: () => Promise<void>): AppThunk<Promise<boolean>> =>
  async dispatch => {
    const previous = getUserIdSilently()
    if (!previous || previous === next.username) return false
    await dispatch(clearUser(closeSession))
    return true
  }
