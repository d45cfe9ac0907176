import {trace, warn} from '#/core/logger/logger'
import {timeout} from '#/core/timeout'
import {setShowAuthenticatedNavigationStack} from '#/data/store/actions/startup'
import type {AsyncAction} from '#/data/store/rootReducer'
import {setHasAuthedUser} from '#/data/store/slices/startup'
import {latestOnly} from '#/platform/async/staleResponses'
import {isRecent} from '#/platform/clock/recent'
import {network} from '#/platform/network/network'
import {userPool} from '#/platform/userPool/userPool'
import {makeRoomFor} from './clearUser'
import {type CurrentUser, getCurrentUser, getUserIdSilently, updateCachedUserData, watchSignOut} from './currentUser'
import {moduleState} from './signOutHooks'

// The user pool knows whether the listener on the device is still signed in.

export const INVALID_ACCESS_TOKEN = 'INVALID ACCESS TOKEN'
export const NOT_AUTHENTICATED = 'The user is not authenticated'

/** The developer menu writes here to try an expired token; the next test of a token uses it up. Seconds. */
export const DEBUG_TOKEN = {exp: Date.now() / 1000, clockDrift: 0, useDebugToken: false}

/** Seconds until the access token expires: negative when it has, not a number when the user has no expiry. */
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

/** Tells later whether an answer is about a listener who has signed out since, or whom another one has followed. */
function noticeChangeOfUser() {
  const hasLeft = watchSignOut()
  const idBefore = getUserIdSilently()
  return (answer?: CurrentUser): boolean => {
    const id = getUserIdSilently()
    return hasLeft() || (id !== idBefore && id !== answer?.username)
  }
}

/** Where nobody has signed in, and yet the session is another listener's than the device has kept, the screens start anew for that one. */
const keep =
  (user?: CurrentUser): AsyncAction =>
  async (dispatch, getState) => {
    const wereScreensShown = getState().startup.showAuthenticatedNavigationStack
    const isOther = user && (await dispatch(makeRoomFor(user)))
    await updateCachedUserData(user)
    if (!isOther) return
    warn('The user pool names another listener than the device has kept')
    dispatch(setShowAuthenticatedNavigationStack(wereScreensShown))
  }

const confirmedAt = moduleState('user', () => 0)
const doubts = latestOnly()

/** A session may have ended while nobody looked: the next question goes to the pool, whatever it has answered or still answers to earlier ones. */
export function doubtSession() {
  doubts.end()
  confirmedAt.value = 0
}

/** Who was confirmed a moment ago, as long as the device's session is still theirs. */
async function justConfirmed(): Promise<CurrentUser | undefined> {
  if (!isRecent(confirmedAt.value) || DEBUG_TOKEN.useDebugToken) return undefined
  const {username} = await userPool.currentUser({bypassCache: false})
  return username === getUserIdSilently() ? getCurrentUser() : undefined
}

/** Fails as the pool does, or with `INVALID_ACCESS_TOKEN`. Gives nothing when the answer, good or bad, comes too late for its listener. */
export const fetchCurrentUserAndUpdateCache = (): AsyncAction<Promise<CurrentUser | undefined>> => async dispatch => {
  const isOutdated = noticeChangeOfUser()
  const isUndoubted = doubts.watch()
  try {
    const confirmed = await justConfirmed()
    if (confirmed) return isOutdated(confirmed) ? undefined : confirmed
    let user: CurrentUser | undefined = await userPool.currentUser({bypassCache: true})
    const isComplete = Boolean(user.attributes)
    if (!isComplete && !(await network.fetchState()).isInternetReachable) user = await userPool.currentUser({bypassCache: false})
    if (isOutdated(user)) return undefined
    if (isComplete && getAccessTokenExpiry({user}) < 0) throw new Error(INVALID_ACCESS_TOKEN)
    await dispatch(keep(user))
    if (isComplete) {
      if (isUndoubted()) confirmedAt.value = Date.now()
      dispatch(setHasAuthedUser(true))
    } else DEBUG_TOKEN.useDebugToken = false
    return user
  } catch (failure) {
    if (isOutdated()) return undefined
    throw failure
  }
}

/** Gives the user, "TIMEOUT" or the failure's text. */
export const fetchCurrentUserTestNetworkSpeed =
  (timeoutValue: number): AsyncAction<Promise<CurrentUser | string | undefined>> =>
  dispatch => {
    trace('fetchCurrentUserTestNetworkSpeed')
    return timeout({timeoutValue, name: 'fetchCurrentUserAndUpdateCache', callback: () => dispatch(fetchCurrentUserAndUpdateCache())})
  }
