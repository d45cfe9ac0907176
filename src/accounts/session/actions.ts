import {ATTRIBUTES, EVENTS} from '#/core/analytics/events'
import {analyticsLogin, analyticsLogout, setAnalyticsUserAttributes} from '#/core/analytics/identity'
import {trackEvent} from '#/core/analytics/track'
import {errorText, info, warn} from '#/core/logger/logger'
import {parseName} from '#/core/text'
import {type CurrentUser, fetchCurrentUserAndUpdateCache, getUserIdSilently, updateCachedUserData} from '#/data/session/currentUser'
import {forgetListener} from '#/data/session/forgetListener'
import {whenListenerLeaves} from '#/data/session/leaving'
import type {AppDispatch, AsyncAction} from '#/data/store/rootReducer'
import {setHasAuthedUser} from '#/data/store/slices/startup'
import {phone} from '#/platform/phone/phone'
import {userPool} from '#/platform/userPool/userPool'
import {handleSignIn, handleSignOut, handleSignUp} from './credentials'
import {clearUserIdentifiers, setUserIdentifiers} from './identifiers'
import {saveFallBackLastLoginMessage, saveLastLoginMessage} from './lastLogin'
import type {ThirdPartyName} from './onboardingTexts'
import {getSignInError, getSignUpError, type SignInError, type SignUpError} from './refusals'

type Credentials = {
  username: string
  password?: string
  customerId?: string
  /** The provider's token has been exchanged, and the user pool has already signed the listener in. */
  is3PLogin?: boolean
  thirdPartyNameParam?: ThirdPartyName
}

type SignIn = Credentials & {isSignUp?: boolean}

/** Gives the listener or what the screen should say. The signed-in tree shows after `navigateToNextScreen`. */
export const signIn =
  ({username, password = '', customerId, isSignUp, is3PLogin, thirdPartyNameParam}: SignIn): AsyncAction<Promise<CurrentUser | {error: SignInError}>> =>
  async dispatch => {
    try {
      const signedIn = is3PLogin ? await userPool.currentUser({bypassCache: false}) : await handleSignIn({username, password})
      const former = getUserIdSilently()
      if (former && former !== signedIn.username) await dispatch(forgetListener())

      const user = is3PLogin ? await dispatch(fetchCurrentUserAndUpdateCache()) : signedIn
      if (!user) throw new Error('The listener signed out during the sign-in')
      await updateCachedUserData(user)
      await setUserIdentifiers()
      const email = user.attributes?.email
      const knownCustomerId = customerId ?? user.attributes?.sub
      if (!isSignUp && knownCustomerId) analyticsLogin({email, customerId: knownCustomerId})
      await saveLastLoginMessage({thirdPartyNameParam, email})
      dispatch(setHasAuthedUser(true))
      return user
    } catch (failure) {
      info('Sign In Attempt Failed', failure)
      return {error: getSignInError(failure)}
    }
  }

type NewAccount = Credentials & {attributes: {name: string; email?: string}}

/** Creates the account, unless a provider's sign-in has done so, and signs in. */
export const signUp =
  ({attributes, ...credentials}: NewAccount): AsyncAction<Promise<CurrentUser | {error: SignInError | SignUpError}>> =>
  async dispatch => {
    const {username, password = '', is3PLogin} = credentials
    let {customerId} = credentials
    try {
      if (!is3PLogin) {
        const answer = await handleSignUp({username, password, attributes, clientMetadata: {platform: phone.os}})
        customerId = answer.userSub
      }
      analyticsLogin({email: username, customerId: customerId ?? ''})
      const {first, last} = parseName(attributes.name)
      void setAnalyticsUserAttributes([
        {key: ATTRIBUTES.FIRST_NAME, value: first},
        {key: ATTRIBUTES.LAST_NAME, value: last},
      ])
    } catch (failure) {
      return {error: getSignUpError(failure)}
    }
    return dispatch(signIn({...credentials, customerId, isSignUp: true}))
  }

let signOutUnderWay: Promise<boolean> | undefined

/** Tells whether every step was done. Calls that overlap share one run, or the second would end the next listener's session. */
export function signOut(dispatch: AppDispatch): Promise<boolean> {
  signOutUnderWay ??= leave(dispatch).finally(() => {
    signOutUnderWay = undefined
  })
  return signOutUnderWay
}

async function leave(dispatch: AppDispatch): Promise<boolean> {
  try {
    await dispatch(forgetListener(closeSession))
    analyticsLogout()
    return true
  } catch (failure) {
    warn('signOut', {error: errorText(failure)})
    return false
  }
}

async function closeSession() {
  await handleSignOut()
  trackEvent(EVENTS.LOGOUT)
  clearUserIdentifiers()
}

whenListenerLeaves({name: 'last login', save: saveFallBackLastLoginMessage})
