import {ATTRIBUTES, EVENTS} from '#/core/analytics/events'
import {analyticsLogin, analyticsLogout, setAnalyticsUserAttributes} from '#/core/analytics/identity'
import {trackEvent} from '#/core/analytics/track'
import {errorText, info, warn} from '#/core/logger/logger'
import {parseName} from '#/core/text'
import {timeout} from '#/core/timeout'
import {graphqlClient} from '#/data/graphql/client'
import {type CurrentUser, clearCachedUserData, fetchCurrentUserAndUpdateCache, getUserIdSilently, updateCachedUserData} from '#/data/session/currentUser'
import {setShowAuthenticatedNavigationStack} from '#/data/store/actions/startup'
import type {AppDispatch, AsyncAction} from '#/data/store/rootReducer'
import {resetEpisodeListState} from '#/data/store/slices/episodeList'
import {setFavorites} from '#/data/store/slices/favoritesList'
import {SET_CONTINUE_LISTENING} from '#/data/store/slices/listeningHistory'
import {SEARCH_HISTORY_REHYDRATE} from '#/data/store/slices/search'
import {setHasAuthedUser} from '#/data/store/slices/startup'
import {deleteSavedWordmark} from '#/home/wordmarks/wordmarkActions'
import {phone} from '#/platform/phone/phone'
import {userPool} from '#/platform/userPool/userPool'
import {cancelAllPendingDownloads} from '#/playback/downloads/commands'
import {clearSource} from '#/playback/player/adapter'
import {saveBookmark} from '#/playback/player/progress/bookmarks'
import {handleSignIn, handleSignOut, handleSignUp} from './credentials'
import {resetCustomer} from './customer'
import {clearUserIdentifiers, setUserIdentifiers} from './identifiers'
import {saveFallBackLastLoginMessage, saveLastLoginMessage} from './lastLogin'
import type {ThirdPartyName} from './onboardingTexts'
import {getSignInError, getSignUpError, type SignInError, type SignUpError} from './refusals'

/** A server that says nothing keeps nobody signed in. */
const LAST_SAVE_TIMEOUT_MS = 2000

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
      if (former && former !== signedIn.username) await forgetFormerListener(dispatch)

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
    const progress = dispatch(keepProgress())
    silencePlayer()
    await Promise.all([progress, saveFallBackLastLoginMessage()]) // both ask the server, so they come before the session ends
    void dispatch(cancelAllPendingDownloads(true))
    dispatch(resetEpisodeListState())
    await handleSignOut()
    trackEvent(EVENTS.LOGOUT)
    clearUserIdentifiers()
    dispatch(resetCustomer())
    await dispatch(deleteSavedWordmark())
    await clearCachedUserData()
    analyticsLogout()
    dispatch(setHasAuthedUser(false))
    dispatch(setShowAuthenticatedNavigationStack(false))
  } catch (failure) {
    warn('signOut', {error: errorText(failure)})
    return false
  }
  await emptyLists(dispatch)
  return true
}

/** What was heard since the last regular save. On the device it leaves no trace for the next listener. */
const keepProgress = (): AsyncAction<Promise<unknown>> => async (dispatch, getState) => {
  if (getState().audioPlayer.paused) return
  const callback = () => dispatch(saveBookmark({shouldSaveMostRecentHistory: false}))
  return timeout({callback, timeoutValue: LAST_SAVE_TIMEOUT_MS, name: 'keepProgress'})
}

function silencePlayer() {
  try {
    clearSource()
  } catch (failure) {
    // A player that is out of order must not keep the listener signed in.
    warn('signOut: clearSource', {error: errorText(failure)})
  }
}

/** Somebody else signs in where the former listener has not signed out. */
async function forgetFormerListener(dispatch: AppDispatch) {
  dispatch(resetEpisodeListState())
  dispatch(resetCustomer())
  await dispatch(deleteSavedWordmark())
  await clearCachedUserData()
  dispatch(setHasAuthedUser(false))
  await emptyLists(dispatch)
}

/** Only once no signed-in screen stands that could fill a list again. The answers under way go first, for the same reason. */
async function emptyLists(dispatch: AppDispatch) {
  try {
    await graphqlClient.clearStore()
  } catch (failure) {
    warn('emptyLists', {error: errorText(failure)})
  }
  dispatch(setFavorites({}))
  dispatch({type: SET_CONTINUE_LISTENING, payload: {continueListeningEpisodes: []}})
  dispatch({type: SEARCH_HISTORY_REHYDRATE, payload: {searchHistory: [], storageKey: null}})
}
