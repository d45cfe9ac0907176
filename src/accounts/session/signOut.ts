import {errorText, warn} from '#/core/logger/logger'
import {EVENTS} from '#/data/analytics/events'
import {sendEvent} from '#/data/analytics/track'
import {clearUser} from '#/data/session/clearUser'
import {getUserIdSilently} from '#/data/session/currentUser'
import {onSignOut} from '#/data/session/signOutHooks'
import type {AppDispatch, AsyncAction} from '#/data/store/rootReducer'
import {userPool} from '#/platform/userPool/userPool'
import {clearUserIdentifiers} from './identifiers'
import {saveFallBackLastLoginMessage} from './lastLogin'

let signOutUnderWay: Promise<boolean> | undefined

/** Tells whether every step was done. Calls that overlap share one run, or the second would end the next listener's session. */
export function signOut(dispatch: AppDispatch): Promise<boolean> {
  signOutUnderWay ??= leave(dispatch).finally(() => {
    signOutUnderWay = undefined
  })
  return signOutUnderWay
}

const isAnybodyIn = (): AsyncAction<boolean> => (_dispatch, getState) => Boolean(getUserIdSilently()) || getState().startup.showAuthenticatedNavigationStack

async function leave(dispatch: AppDispatch): Promise<boolean> {
  try {
    if (!dispatch(isAnybodyIn())) {
      await userPool.signOut() // it also ends a sign-in under way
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
