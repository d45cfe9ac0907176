import {applyMiddleware, legacy_createStore} from 'redux'
import {thunk} from 'redux-thunk'
import {expect, test} from 'vitest'
import {setShowAuthenticatedNavigationStack} from '#/data/store/actions/startup'
import {type AppDispatch, rootReducer} from '#/data/store/rootReducer'
import {userPool} from '#/platform/userPool/userPool'
import {fakeUserPool, poolSettings} from '#/testing/fakeUserPool'
import {resumeSession} from './customerSession'
import {signIn} from './signIn'

test.each([
  ['has ended the session signs the user out', {__type: 'NotAuthorizedException'}, false],
  ['has an outage keeps the user signed in', {__type: 'InternalErrorException'}, true],
])('returning to the app while the user pool %s', async (_result, response, staysSignedIn) => {
  const service = fakeUserPool({tokenSeconds: 1}) // counts as expired immediately
  userPool.configure(poolSettings)
  const {dispatch, getState} = legacy_createStore(rootReducer, undefined, applyMiddleware<AppDispatch>(thunk))
  await dispatch(signIn({username: 'ann', password: 'right'}))
  dispatch(setShowAuthenticatedNavigationStack(true))
  service.operations.GetTokensFromRefreshToken = () => response
  await dispatch(resumeSession())
  expect(getState().startup.showAuthenticatedNavigationStack).toBe(staysSignedIn)
})
