import {info} from '#/core/logger/logger'
import {parseName} from '#/core/text'
import {ATTRIBUTES} from '#/data/analytics/events'
import {analyticsLogin, analyticsLogout, setAnalyticsUserAttributes} from '#/data/analytics/identity'
import {makeRoomFor} from '#/data/session/clearUser'
import {type CurrentUser, updateCachedUserData, watchSignOut} from '#/data/session/currentUser'
import {moduleState} from '#/data/session/signOutHooks'
import type {AsyncAction} from '#/data/store/rootReducer'
import {setHasAuthedUser} from '#/data/store/slices/startup'
import {phone} from '#/platform/phone/phone'
import type {MakeRoom} from '#/platform/userPool/contract'
import {userPool} from '#/platform/userPool/userPool'
import {setUserIdentifiers} from './identifiers'
import {saveLastLoginMessage} from './lastLogin'
import type {ThirdPartyName} from './onboardingTexts'
import {getSignInError, getSignUpError, isTaken, isUnanswered, type SignInError, type SignUpError} from './refusals'
import './signOut' // what it declares also holds when the next listener signs in without a sign-out

type Credentials = {
  username: string
  password?: string
  customerId?: string
  /** Instead of a password: what the exchange of a provider's token gave for the user named by `customerId`. */
  code?: string
  thirdPartyNameParam?: ThirdPartyName
}

type SignIn = Credentials & {isSignUp?: boolean}

async function enterPool({username, password = '', customerId, code}: Credentials, makeRoom: MakeRoom): Promise<CurrentUser> {
  if (code === undefined) return userPool.signIn(username, password, makeRoom)
  return userPool.answerChallenge(await userPool.signInCustom(customerId ?? username), code, makeRoom)
}

/** Gives the listener or what the screen should say. The signed-in tree shows after `navigateToNextScreen`. */
export const signIn =
  ({isSignUp, thirdPartyNameParam, ...credentials}: SignIn): AsyncAction<Promise<CurrentUser | {error: SignInError}>> =>
  async dispatch => {
    try {
      const user = await enterPool(credentials, next => dispatch(makeRoomFor(next, userPool.closeSession)))
      const hasLeft = watchSignOut()
      await updateCachedUserData(user)
      await setUserIdentifiers()
      const email = user.attributes?.email
      const knownCustomerId = credentials.customerId ?? user.attributes?.sub
      if (!isSignUp && knownCustomerId) analyticsLogin({email, customerId: knownCustomerId})
      await saveLastLoginMessage({thirdPartyNameParam, email})
      if (hasLeft()) throw new Error('The listener signed out during the sign-in')
      dispatch(setHasAuthedUser(true))
      return user
    } catch (failure) {
      info('Sign In Attempt Failed', failure)
      return {error: getSignInError(failure)}
    }
  }

type NewAccount = Credentials & {attributes: {name: string; email?: string}}

/** Addresses that may have got an account from here although nobody has got in: an answer was lost. */
const begun = moduleState('device', () => new Set<string>())

/** Gives the new listener's id, or nothing when the account was made by an earlier attempt. Whoever knows its password gets in. */
async function createAccount(account: Parameters<typeof userPool.signUp>[0]): Promise<string | undefined> {
  try {
    const {userSub} = await userPool.signUp(account)
    begun.value.add(account.username)
    return userSub
  } catch (failure) {
    if (isTaken(failure) && begun.value.has(account.username)) return undefined
    if (isUnanswered(failure)) begun.value.add(account.username)
    throw failure
  }
}

/** Creates the account, unless a provider's sign-in has done so, and signs in. */
export const signUp =
  ({attributes, ...credentials}: NewAccount): AsyncAction<Promise<CurrentUser | {error: SignInError | SignUpError}>> =>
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
    if ('error' in result) analyticsLogout() // it has known the listener since before the sign-in
    return result
  }
