import {analyticsLogout} from '#/data/analytics/identity'
import {FORGET_LISTENER} from '../store/ownership'
import type {AsyncAction} from '../store/rootReducer'
import {type CurrentUser, clearCachedUserData, getUserIdSilently} from './currentUser'
import {runSignOutHooks} from './signOutHooks'

/**
 * Ends everything that runs for the listener and leaves nothing of them behind: slices, stored keys and features declare what was theirs.
 * `closeSession` is given while the session still holds. Its failure ends the work there.
 */
export const clearUser =
  (closeSession?: () => Promise<void>): AsyncAction =>
  async dispatch => {
    const saved = closeSession && runSignOutHooks('save', dispatch)
    await Promise.all([saved, runSignOutHooks('end', dispatch)])
    await closeSession?.()
    analyticsLogout() // what happens on the signed-out screens is not theirs
    const cleared = clearCachedUserData()
    dispatch({type: FORGET_LISTENER})
    await cleared
    await runSignOutHooks('forget', dispatch)
  }

/** For whoever knows the next listener: tells whether there was a former one to forget. */
export const makeRoomFor =
  (next: CurrentUser, closeSession?: () => Promise<void>): AsyncAction<Promise<boolean>> =>
  async dispatch => {
    const former = getUserIdSilently()
    if (!former || former === next.username) return false
    await dispatch(clearUser(closeSession))
    return true
  }
