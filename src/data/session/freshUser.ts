import {trace, warn} from '#/core/logger/logger'
import {timeout} from '#/core/timeout'
import {setShowAuthenticatedNavigationStack} from '#/data/store/actions/startup'
import type {AppThunk} from '#/data/store/rootReducer'
import {setHasAuthedUser} from '#/data/store/slices/startup'
import {latestOnly} from '#/platform/async/staleResponses'
import {isRecent} from '#/platform/clock/recent'
import {network} from '#/platform/network/network'
import {userPool} from '#/platform/userPool/userPool'
import {clearPreviousUser} from './clearUser'
import {type CurrentUser, getCurrentUser, getUserIdSilently, updateCachedUserData, watchSignOut} from './currentUser'
import {moduleState} from './signOutHooks'

// Asks the user pool whether the cached user is still signed in.

export const INVALID_ACCESS_TOKEN = 'INVALID ACCESS TOKEN'
export const NOT_AUTHENTICATED = 'The user is not authenticated'

/** The developer menu sets this to simulate an expired token, for one check only. In seconds. */
export const DEBUG_TOKEN = {exp: Date.now() / 1000, clockDrift: 0, useDebugToken: false}

/** Seconds until the access token expires: negative if it has expired, NaN if the user has no expiry. */
export function getAccessTokenExpiry({user}: {user?: CurrentUser}): number {
  const now = Math.round(Date.now() / 1000)
  const {useDebugToken} = DEBUG_TOKEN
  if (useDebugToken) trace('[ACCESS TOKEN] - USING DEBUG TOKEN')
  const session = user?.signInUserSession
  const drift = useDebugToken ? DEBUG_TOKEN.clockDrift : session?.clockDrift || 0
  const expiry = useDebugToken ? DEBUG_TOKEN.exp : Number(session?.accessToken?.payload?.exp)
  DEBUG_TOKEN.useDebugToken = false
  const remaining = expiry - (now - drift)
  if (remaining < 0) {
    warn('[ACCESS TOKEN] Expired Token:', {currentTime: String(now), tokenExpiryTime: String(expiry), clockDrift: String(drift)})
  }
  return remaining
}

/** Returns a check for use after an `await`: true if the response is stale, because the user has signed out or another one has signed in. */
function watchUserChange() {
  const hasSignedOut = watchSignOut()
  const idBefore = getUserIdSilently()
  return (response?: CurrentUser): boolean => {
    const id = getUserIdSilently()
    return hasSignedOut() || (id !== idBefore && id !== response?.username)
  }
}

/** If the session belongs to another user than the cached one, clears that user's data and mounts the screens again. */
const updateUser =
  (user?: CurrentUser): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const wereScreensShown = getState().startup.showAuthenticatedNavigationStack
    const isOther = user && (await dispatch(clearPreviousUser(user)))
    await updateCachedUserData(user)
    if (!isOther) return
    warn('The user pool returned another user than the one stored on the device')
    dispatch(setShowAuthenticatedNavigationStack(wereScreensShown))
  }

const confirmedAt = moduleState('user', () => 0)
const confirmations = latestOnly()

/** Call it when the session may have expired in the background. The next check then sends a request, and ignores earlier and pending responses. */
export function recheckSession() {
  confirmations.end()
  confirmedAt.value = 0
}

/** Returns the user if the pool has confirmed them a moment ago, and the session on the device is still theirs. */
async function getRecentlyConfirmedUser(): Promise<CurrentUser | undefined> {
  if (!isRecent(confirmedAt.value) || DEBUG_TOKEN.useDebugToken) return undefined
  const {username} = await userPool.currentUser({bypassCache: false})
  return username === getUserIdSilently() ? getCurrentUser() : undefined
}

/** Rejects with the pool's error or `INVALID_ACCESS_TOKEN`. Returns undefined if the response or error is stale, because the user has changed. */
export const fetchCurrentUserAndUpdateCache = (): AppThunk<Promise<CurrentUser | undefined>> => async dispatch => {
  const isStale = watchUserChange()
  const isStillConfirmed = confirmations.watch()
  try {
    const confirmed = await getRecentlyConfirmedUser()
    if (confirmed) return isStale(confirmed) ? undefined : confirmed
    let user: CurrentUser | undefined = await userPool.currentUser({bypassCache: true})
    const isComplete = Boolean(user.attributes)
    if (!isComplete && !(await network.fetchState()).isInternetReachable) user = await userPool.currentUser({bypassCache: false})
    if (isStale(user)) return undefined
    if (isComplete && getAccessTokenExpiry({user}) < 0) throw new Error(INVALID_ACCESS_TOKEN)
    await dispatch(updateUser(user))
    if (isComplete) {
      if (isStillConfirmed()) confirmedAt.value = Date.now()
      dispatch(setHasAuthedUser(true))
    } else DEBUG_TOKEN.useDebugToken = false
    return user
  } catch (failure) {
    if (isStale()) return undefined
    throw failure
  }
}

/** Resolves with the user, "TIMEOUT" or the error message. */
export const fetchCurrentUserTestNetworkSpeed =
  (timeoutValue: number): AppThunk<Promise<CurrentUser | string | undefined>> =>
  dispatch => {
    trace('fetchCurrentUserTestNetworkSpeed')
    return timeout({timeoutValue, name: 'fetchCurrentUserAndUpdateCache', callback: () => dispatch(fetchCurrentUserAndUpdateCache())})
  }
