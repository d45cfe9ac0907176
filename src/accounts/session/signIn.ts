import {info} from '#/core/logger/logger'
import {parseName} from '#/core/text'
import {ATTRIBUTES} from '#/data/analytics/events'
import {analyticsLogin, analyticsLogout, setAnalyticsUserAttributes} from '#/data/analytics/identity'
import {clearPreviousUser} from '#/data/session/clearUser'
import {type CurrentUser, updateCachedUserData, watchSignOut} from '#/data/session/currentUser'
import {moduleState} from '#/data/session/signOutHooks'
import type {AppThunk} from '#/data/store/rootReducer'
import {setHasAuthedUser} from '#/data/store/slices/startup'
import {phone} from '#/platform/phone/phone'
import type {ClearPreviousUser} from '#/platform/userPool/contract'
import {userPool} from '#/platform/userPool/userPool'
import {setUserIdentifiers} from './identifiers'
import {saveLastLoginMessage} from './lastLogin'
import type {ThirdPartyName} from './onboardingTexts'
import {getSignInError, getSignUpError, isEmailTaken, isNetworkError, type SignInError, type SignUpError} from './refusals'
import './signOut' // registers its `onSignOut` handler, which also runs when another user signs in without a sign-out

type Credentials = {
  username: string
  password?: string
  customerId?: string
  /** Replaces the password: the one-time code from exchanging a provider's token, for the user `customerId`. */
  code?: string
  thirdPartyNameParam?: ThirdPartyName
}

type SignIn = Credentials & {isSignUp?: boolean}

async function signInToPool({username, password = '', customerId, code}: Credentials, clearPreviousUser: ClearPreviousUser): Promise<CurrentUser> {
  if (code === undefined) return userPool.signIn(username, password, clearPreviousUser)
  return userPool.answerChallenge(await userPool.signInCustom(customerId ?? username), code, clearPreviousUser)
}

/** Returns the user, or the error to show. The signed-in screens appear after `navigateToNextScreen`. */
export const signIn =
  ({isSignUp, thirdPartyNameParam, ...credentials}: SignIn): AppThunk<Promise<CurrentUser | {error: SignInError}>> =>
  async dispatch => {
    try {
      const user = await signInToPool(credentials, next => dispatch(clearPreviousUser(next, userPool.closeSession)))
      const hasSignedOut = watchSignOut()
      await updateCachedUserData(user)
      await setUserIdentifiers()
      const email = user.attributes?.email
      const knownCustomerId = credentials.customerId ?? user.attributes?.sub
      if (!isSignUp && knownCustomerId) analyticsLogin({email, customerId: knownCustomerId})
      await saveLastLoginMessage({thirdPartyNameParam, email})
      if (hasSignedOut()) throw new Error('The user signed out during the sign-in')
      dispatch(setHasAuthedUser(true))
      return user
    } catch (failure) {
      info('Sign In Attempt Failed', failure)
      return {error: getSignInError(failure)}
    }
  }

type NewAccount = Credentials & {attributes: {name: string; email?: string}}

/** E-mail addresses for which this device has created an account, or may have: the response was lost. */
const createdAccounts = moduleState('device', () => new Set<string>())

/** Returns the new user's id, or undefined if an earlier attempt created the account: the sign-in that follows checks the password. */
async function createAccount(account: Parameters<typeof userPool.signUp>[0]): Promise<string | undefined> {
  try {
    const {userSub} = await userPool.signUp(account)
    createdAccounts.value.add(account.username)
    return userSub
  } catch (failure) {
    if (isEmailTaken(failure) && createdAccounts.value.has(account.username)) return undefined
    if (isNetworkError(failure)) createdAccounts.value.add(account.username)
    throw failure
  }
}

/** Creates the account, unless the exchange of a provider's token did, and signs in. */
export const signUp =
  ({attributes, ...credentials}: NewAccount): AppThunk<Promise<CurrentUser | {error: SignInError | SignUpError}>> =>
  async dispatch => {
    const {username, password = '', code} = credentials
    let {customerId} = credentials
    try {
      if (code === undefined) customerId = await createAccount({username, password, attributes, clientMetadata: {platform: phone.os}})
      analyticsLogin({email: username, customerId: customerId ?? ''})
      const {first, last} = parseName(attributes.name)
      void setAnalyticsUserAttributes([
        {key: ATTRIBUTES.FIRST_NAME, value: first},
        {key: ATTRIBUTES.LAST_NAME, value: last},
      ])
    } catch (failure) {
      return {error: getSignUpError(failure)}
    }
    const result = await dispatch(signIn({...credentials, customerId, isSignUp: true}))
    if ('error' in result) analyticsLogout() // analytics was given the user before the sign-in
    return result
  }
