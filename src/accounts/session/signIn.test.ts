import {applyMiddleware, legacy_createStore} from 'redux'
import {thunk} from 'redux-thunk'
import {beforeAll, beforeEach, expect, test, vi} from 'vitest'
import {graphqlClient} from '#/data/graphql/client'
import {clearCachedUserData, getUserIdSilently, readCurrentUserFromCache} from '#/data/session/currentUser'
import {type AppDispatch, rootReducer} from '#/data/store/rootReducer'
import {setFavorites} from '#/data/store/slices/favoritesList'
import {SET_CONTINUE_LISTENING} from '#/data/store/slices/listeningHistory'
import {NETINFO_SET_CONNECTED_AND_INTERNET_REACHABLE} from '#/data/store/slices/netInfo'
import {keyValue} from '#/platform/keyValue/keyValue'
import {userPool} from '#/platform/userPool/userPool'
import {fakeUserPool, poolSettings} from '#/testing/fakeUserPool'
import {fetchCustomerData, refreshCustomerData} from './customer'
import {signIn, signUp} from './signIn'
import {signOut} from './signOut'

const GRAPHQL = '' // the fake service recognizes GraphQL calls by their missing operation name

/** Ann has the plus tier, all others the free one. */
function fakeServices() {
  const service = fakeUserPool()
  const customerOf = (id: string) => ({data: {getCustomer: {__typename: 'Customer', id, user: id, entitlement: id === 'ann' ? 'brimolaPlus' : 'free'}}})
  service.operations[GRAPHQL] = ({variables}) => customerOf(variables.id)
  return {...service, customerOf}
}

function startApp() {
  const store = legacy_createStore(rootReducer, undefined, applyMiddleware<AppDispatch>(thunk))
  store.dispatch({type: NETINFO_SET_CONNECTED_AND_INTERNET_REACHABLE, payload: {isConnectedAndInternetReachable: true}})
  return store
}

beforeAll(() => graphqlClient.extract()) // loads the library here, which can exceed a test's timeout on a busy machine
beforeEach(async () => {
  userPool.configure(poolSettings)
  await userPool.signOut()
  await clearCachedUserData()
})

test.each([
  ['signs out first', true],
  ['is replaced by another sign-in', false],
])('a user who %s leaves no data behind', async (_way, isSignedOut) => {
  fakeServices()
  const {dispatch, getState} = startApp()
  await dispatch(signIn({username: 'ann', password: 'right'}))
  await dispatch(fetchCustomerData({user: 'ann'}))
  dispatch(setFavorites({1001: {id: 'ann-1001', status: 'active'}}))
  dispatch({type: SET_CONTINUE_LISTENING, payload: {continueListeningEpisodes: [{id: '1001001'}]}})
  await keyValue.write('mostRecentHistory', '{"episodeID":"1001001"}')
  expect(getState().customer.customer.entitlement).toBe('brimolaPlus')

  if (isSignedOut) {
    expect(await signOut(dispatch)).toBe(true)
    expect([getUserIdSilently(), await readCurrentUserFromCache()]).toEqual([undefined, undefined])
    expect(getState().startup).toMatchObject({hasAuthedUser: false, hasCachedUser: false, showAuthenticatedNavigationStack: false})
  }
  await dispatch(signIn({username: 'ben', password: 'right'}))
  const {customer, favoritesList, listeningHistory} = getState()
  expect([customer.customer, favoritesList.favorites, listeningHistory.continueListeningEpisodes]).toEqual([{}, {}, []])
  expect([await graphqlClient.extract(), await keyValue.read('mostRecentHistory')]).toEqual([{}, null])
  expect(await keyValue.read('lastLoginMessage')).toContain('*****@example.com')
})

test('a stale response never gives one user’s tier to the next', async () => {
  const services = fakeServices()
  const {dispatch, getState} = startApp()
  await dispatch(signIn({username: 'ann', password: 'right'}))
  const respond = services.hold(GRAPHQL)
  const pending = dispatch(fetchCustomerData({user: 'ann'}))
  await vi.waitFor(() => expect(getUserIdSilently()).toBe('ann'))

  await signOut(dispatch)
  await dispatch(signIn({username: 'ben', password: 'right'}))
  respond(services.customerOf('ann'))
  expect(await pending).toBeNull()
  expect(getState().customer.customer).toEqual({})
})

test('a service that stops responding after the sign-in does not block the user', async () => {
  const services = fakeServices()
  const {dispatch} = startApp()
  await dispatch(signIn({username: 'zoe', password: 'right'}))
  services.hold('GetUser')
  expect(await dispatch(refreshCustomerData({networkCheckTimeout: 20}))).toEqual({entitlement: 'free'})
})

test.each([
  ['a wrong password', () => ({__type: 'NotAuthorizedException'}), 'signin_invalid'],
  ['a password that must be reset', () => ({__type: 'PasswordResetRequiredException'}), 'signin_reset_required'],
  ['a lost network', () => Promise.reject(new TypeError('Failed to fetch')), 'signin_network_error'],
  ['anything else', () => ({__type: 'UserNotConfirmedException'}), 'signin_default'],
])('%s has its own message', async (_failure, response, error) => {
  fakeServices().operations.InitiateAuth = response
  expect(await startApp().dispatch(signIn({username: 'ann', password: 'wrong'}))).toEqual({error})
})

test.each([
  ['UsernameExistsException', 'User already exists', 'signup_invalid'],
  ['InvalidPasswordException', 'Password did not conform with policy', 'invalid_password_format'],
  ['InvalidParameterException', 'Invalid email address format.', 'invalid_email_format'],
  ['InvalidParameterException', 'Something else', 'signup_default'],
  ['UserLambdaValidationException', 'PreSignUp failed with error use_another_email.', 'signup_validation_error'],
])('a sign-up rejected with %s "%s" returns %s', async (__type, message, error) => {
  fakeServices().operations.SignUp = () => ({__type, message})
  const account = {username: 'zoe@example.com', password: 'Listen-1234', attributes: {name: 'Zoe', email: 'zoe@example.com'}}
  expect(await startApp().dispatch(signUp(account))).toEqual({error})
})
