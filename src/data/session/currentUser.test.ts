import {applyMiddleware, legacy_createStore} from 'redux'
import {thunk} from 'redux-thunk'
import {beforeEach, expect, test, vi} from 'vitest'
import {type AppDispatch, rootReducer} from '#/data/store/rootReducer'
import {setFavorites} from '#/data/store/slices/favoritesList'
import {protectedStore} from '#/platform/protectedStore/protectedStore'
import {userPool} from '#/platform/userPool/userPool'
import {fakeUserPool, poolSettings} from '#/testing/fakeUserPool'
import {type CurrentUser, clearCachedUserData, getUserIdSilently, readCurrentUserFromCache, updateCachedUserData} from './currentUser'
import {DEBUG_TOKEN, fetchCurrentUserAndUpdateCache, getAccessTokenExpiry, NOT_AUTHENTICATED, recheckSession} from './freshUser'

const now = 1_700_000_000
const user = (o: {exp?: number; clockDrift?: number; username?: string; attributes?: Record<string, string>}): CurrentUser => ({
  username: o.username ?? 'ann',
  attributes: o.attributes,
  signInUserSession: {clockDrift: o.clockDrift ?? 0, accessToken: {payload: {exp: o.exp as number}}},
})

const newStore = () => legacy_createStore(rootReducer, undefined, applyMiddleware<AppDispatch>(thunk))

beforeEach(async () => {
  fakeUserPool()
  userPool.configure(poolSettings)
  await clearCachedUserData()
})

test.each([
  ['a token that expires this second is still valid', user({exp: now}), 0],
  ['a token that expired a second ago is not', user({exp: now - 1}), -1],
  ['a clock that is ahead does not make a token expire early', user({exp: now - 3500, clockDrift: 3600}), 100],
  ['a user without an expiry is never expired', user({}), Number.NaN],
])('%s', (_title, person, remaining) => {
  vi.useFakeTimers({now: now * 1000})
  expect(getAccessTokenExpiry({user: person})).toBe(remaining)
  vi.useRealTimers()
})

test('the developer menu expires one token, once', () => {
  Object.assign(DEBUG_TOKEN, {exp: 0, clockDrift: 0, useDebugToken: true})
  const person = user({exp: Date.now() / 1000 + 60})
  expect(getAccessTokenExpiry({user: person})).toBeLessThan(0)
  expect(getAccessTokenExpiry({user: person})).toBeGreaterThan(0)
})

test('a response without attributes keeps the cached ones, but only those of the same user', async () => {
  await updateCachedUserData(user({attributes: {name: 'Ann'}}))
  await updateCachedUserData(user({}))
  expect((await readCurrentUserFromCache())?.attributes).toEqual({name: 'Ann'})
  await updateCachedUserData(user({username: 'ben'}))
  expect((await readCurrentUserFromCache())?.attributes).toBeUndefined()
})

test('a user who signs out during the request stays signed out, also after a restart', async () => {
  const service = fakeUserPool()
  await userPool.signIn('ann', 'right')
  const release = service.hold('GetUser')
  const store = newStore()
  const fetched = store.dispatch(fetchCurrentUserAndUpdateCache())

  await clearCachedUserData()
  release({Username: 'ann', UserAttributes: []})
  expect(await fetched).toBeUndefined()
  expect(store.getState().startup.hasAuthedUser).toBe(false)
  expect([getUserIdSilently(), await readCurrentUserFromCache()]).toEqual([undefined, undefined])
})

test.each([
  ['succeeds', {Username: 'ann', UserAttributes: [{Name: 'name', Value: 'Ann'}]}],
  ['fails', {__type: 'InternalErrorException'}],
])('a request that %s after another user has signed in changes nothing for the new user', async (_how, response) => {
  const service = fakeUserPool()
  await updateCachedUserData(await userPool.signIn('ann', 'right'))
  const release = service.hold('GetUser')
  const fetched = newStore().dispatch(fetchCurrentUserAndUpdateCache())

  await updateCachedUserData(user({username: 'ben'}))
  release(response)
  expect(await fetched).toBeUndefined()
  expect((await readCurrentUserFromCache())?.username).toBe('ben')
})

test('a stale response from before the user left the app does not hide that the session has expired since', async () => {
  const service = fakeUserPool()
  await updateCachedUserData(await userPool.signIn('ann', 'right'))
  const {dispatch} = newStore()
  const release = service.hold('GetUser')
  const staleRequest = dispatch(fetchCurrentUserAndUpdateCache())
  recheckSession()
  release({Username: 'ann', UserAttributes: []})
  expect((await staleRequest)?.username).toBe('ann')
  for (const operation of ['GetUser', 'GetTokensFromRefreshToken']) service.operations[operation] = () => service.refusal
  await expect(dispatch(fetchCurrentUserAndUpdateCache())).rejects.toBe(NOT_AUTHENTICATED)
})

test('the stored user holds no token', async () => {
  await userPool.signIn('ann', 'right')
  await newStore().dispatch(fetchCurrentUserAndUpdateCache())
  const {idToken, accessToken, refreshToken} = await userPool.currentSession()
  const stored = (await protectedStore.read('brimolaCachedUser')) ?? ''
  expect(stored).toContain('From the service')
  for (const token of [idToken.jwtToken, accessToken.jwtToken, refreshToken.token]) expect(stored).not.toContain(token)
})

test('when the session belongs to another user than the cached one, the data of the cached user is cleared', async () => {
  const store = newStore()
  await updateCachedUserData(user({username: 'ben'}))
  store.dispatch(setFavorites({1001: {id: 'ben-1001', status: 'active'}}))
  await userPool.signIn('ann', 'right')
  await store.dispatch(fetchCurrentUserAndUpdateCache())
  expect([getUserIdSilently(), store.getState().favoritesList.favorites, store.getState().startup.hasAuthedUser]).toEqual(['ann', {}, true])
})
