import {ATTRIBUTES, EVENTS} from '#/core/analytics/events'
import {analyticsLogin, analyticsLogout, setAnalyticsUserAttributes} from '#/core/analytics/identity'
import {sendEvent} from '#/core/analytics/track'
import {errorText, info, warn} from '#/core/logger/logger'
import {parseName} from '#/core/text'
import {type CurrentUser, getUserIdSilently, updateCachedUserData, watchListener} from '#/data/session/currentUser'
import {forgetListener, makeRoomFor} from '#/data/session/forgetListener'
import {remembered, whenListenerLeaves} from '#/data/session/leaving'
import type {AppDispatch, AsyncAction} from '#/data/store/rootReducer'
import {setHasAuthedUser} from '#/data/store/slices/startup'
import {phone} from '#/platform/phone/phone'
import type {MakeRoom} from '#/platform/userPool/contract'
import {userPool} from '#/platform/userPool/userPool'
import {clearUserIdentifiers, setUserIdentifiers} from './identifiers'
import {saveFallBackLastLoginMessage, saveLastLoginMessage} from './lastLogin'
import type {ThirdPartyName} from './onboardingTexts'
import {getSignInError, getSignUpError, isTaken, isUnanswered, type SignInError, type SignUpError} from './refusals'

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
      const hasLeft = watchListener()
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
const begun = remembered('device', () => new Set<string>())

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
    await dispatch(forgetListener(closeSession))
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

whenListenerLeaves({name: 'last login', save: saveFallBackLastLoginMessage})
