import {useSyncExternalStore} from 'react'
import {error, errorText, trace, warn} from '#/core/logger/logger'
import {CACHED_USER_KEY, HAS_SIGNED_IN} from '#/core/storage/keys'
import {clearUserEntries, getAsyncStorageItem, removeAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import {runExclusive} from '#/platform/async/runExclusive'
import {assumeClockIsAhead} from '#/platform/clock/clock'
import {createListeners} from '#/platform/listeners'
import {protectedStore} from '#/platform/protectedStore/protectedStore'
import type {PoolSession, PoolUser} from '#/platform/userPool/contract'
import {userPool} from '#/platform/userPool/userPool'

export type CurrentUser = PoolUser

const NO_CURRENT_USER = 'No current user'

let currentUser: CurrentUser | undefined
let signOuts = 0

const changes = createListeners()
function setCurrentUser(user: CurrentUser | undefined) {
  currentUser = user
  changes.notify()
}

// ---- Who is signed in

export function getCurrentUser(): CurrentUser | undefined {
  if (!currentUser) error('getCurrentUser: no cached user')
  return currentUser
}

export const getUserIdSilently = (): string | undefined => currentUser?.username

export function getUserId(): string | null {
  if (!currentUser?.username) error('getUserId: no cached user')
  return currentUser?.username ?? null
}

/** Returns a check for use after an `await`: true once this user has signed out. */
export function watchSignOut(): () => boolean {
  const before = signOuts
  return () => before !== signOuts
}

/** Re-renders when the user changes, also without a sign-out in between. */
export const useUserId = (): string | undefined => useSyncExternalStore(changes.add, getUserIdSilently)

// ---- The cached user

export async function readCurrentUserFromCache(): Promise<CurrentUser | undefined> {
  try {
    const text = await protectedStore.read(CACHED_USER_KEY)
    if (text) return JSON.parse(text)
    trace('No cached user found in readCurrentUserFromCache')
  } catch (failure) {
    error('readCurrentUserFromCache parse failed', failureProperties(failure))
  }
}

export async function loadCurrentUser(): Promise<CurrentUser | undefined> {
  setCurrentUser(await readCurrentUserFromCache())
  assumeClockIsAhead((currentUser?.signInUserSession.clockDrift ?? 0) * 1000)
  return currentUser
}

const failureProperties = (failure: unknown) => ({error: errorText(failure), code: (failure as {code?: unknown} | null)?.code})

// A mutex, so that a slow write cannot overwrite the empty value that a later sign-out has written.
const write = (text: string): Promise<void> =>
  runExclusive(CACHED_USER_KEY, () =>
    protectedStore.write(CACHED_USER_KEY, text).catch(failure => {
      // On a full disk even an empty string cannot be written, and the next start would restore the signed-out user.
      if (!text) return protectedStore.remove(CACHED_USER_KEY)
      throw failure
    }),
  )

export async function updateCachedUserData(user?: CurrentUser): Promise<void> {
  const isSameWithoutAttributes = !user?.attributes && user?.username === currentUser?.username
  setCurrentUser(user && isSameWithoutAttributes ? {...user, attributes: currentUser?.attributes} : user)
  const hasSignedOut = watchSignOut()
  try {
    await write(currentUser ? JSON.stringify(currentUser) : '')
    // Earlier versions stored the user in the ordinary storage.
    if (await getAsyncStorageItem(CACHED_USER_KEY, null, false)) await removeAsyncStorageItem(CACHED_USER_KEY)
    if (!hasSignedOut()) await setAsyncStorageItem(HAS_SIGNED_IN, new Date().toDateString())
  } catch (failure) {
    error('updateCachedUserData', failureProperties(failure))
  }
}

export async function clearCachedUserData(): Promise<void> {
  signOuts++
  setCurrentUser(undefined)
  try {
    await write('')
    trace('Cleared cached user data.')
  } catch (failure) {
    error('clearCachedUserData', {error: errorText(failure)})
  }
  await clearUserEntries()
}

// ---- Tokens for requests

async function readSession(caller: string, o?: {renewAnyway: boolean}): Promise<PoolSession | undefined> {
  try {
    return await userPool.currentSession(o)
  } catch (failure) {
    const {userPoolWebClientId, userPoolId, identityPoolId} = userPool.settings()
    warn(`${caller} error: ${errorText(failure)}`, {userPoolWebClientId, userPoolId, identityPoolId})
    if (failure === NO_CURRENT_USER && caller === 'getJwtToken') {
      const signedInOn = await getAsyncStorageItem(HAS_SIGNED_IN, null, false)
      if (signedInOn) warn('getJwtToken : Cached user found but Auth.currentSession returned no current user', {signedInOn})
    }
  }
}

/** Returns the ID token, or an empty string. */
export const getJwtToken = async (): Promise<string> => (await readSession('getJwtToken'))?.idToken.jwtToken ?? ''

export const getAccessJwtToken = async (): Promise<string | undefined> => (await readSession('getAccessJwtToken'))?.accessToken.jwtToken

/** For when the server rejects a token that still looks valid, for example because the phone's clock is wrong. Returns true if there are new tokens. */
export const renewTokens = async (): Promise<boolean> => Boolean(await readSession('renewTokens', {renewAnyway: true}))
