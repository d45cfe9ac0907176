import {errorText, warn} from '#/core/logger/logger'
import {EVENTS} from '#/data/analytics/events'
import {sendEvent} from '#/data/analytics/track'
import {clearUser} from '#/data/session/clearUser'
import {getUserIdSilently} from '#/data/session/currentUser'
import {onSignOut} from '#/data/session/signOutHooks'
import type {AppDispatch, AppThunk} from '#/data/store/rootReducer'
import {userPool} from '#/platform/userPool/userPool'
import {clearUserIdentifiers} from './identifiers'
import {saveFallBackLastLoginMessage} from './lastLogin'

let pendingSignOut: Promise<boolean> | undefined

/** Returns whether every step succeeded. Concurrent calls share one promise, or the second could end the next user's session. */
export function signOut(dispatch: AppDispatch): Promise<boolean> {
  pendingSignOut ??= runSignOut(dispatch).finally(() => {
    pendingSignOut = undefined
  })
  return pendingSignOut
}

const isSignedIn = (): AppThunk<boolean> => (_dispatch, getState) => Boolean(getUserIdSilently()) || getState().startup.showAuthenticatedNavigationStack

async function runSignOut(dispatch: AppDispatch): Promise<boolean> {
  try {
    if (!dispatch(isSignedIn())) {
      await userPool.signOut() // it also cancels a pending sign-in
      return true
    }
    await dispatch(clearUser(closeSession))
    return true
  } catch (failure) {
    warn('signOut', {error: errorText(failure)})
    return false
  }
}

async function closeSession() {
  await userPool.signOut()
  await sendEvent(EVENTS.LOGOUT)
  clearUserIdentifiers()
}

onSignOut({name: 'last login', save: saveFallBackLastLoginMessage})
