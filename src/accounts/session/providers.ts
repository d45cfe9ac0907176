import {
  AMAZON_CLIENT_ID,
  AMAZON_REDIRECT_URI,
  APPLE_AUTH_CLIENT_ID,
  APPLE_AUTH_REDIRECT_URI,
  GOOGLE_SIGNIN_ANDROID_CLIENT_ID,
  GOOGLE_SIGNIN_IOS_CLIENT_ID,
  GOOGLE_SIGNIN_WEB_CLIENT_ID,
} from '#/core/env'
import {error, errorText, trace, warn} from '#/core/logger/logger'
import {getUserIdSilently, watchSignOut} from '#/data/session/currentUser'
import {claimsOf} from '#/platform/claims'
import {phone} from '#/platform/phone/phone'
import {amazon, apple, google} from '#/platform/providerLogin/providerLogin'
import {randomId} from '#/platform/randomId'
import type {ThirdPartyName} from './onboardingTexts'

// Sign-in with Google, Apple and Amazon. Tokens go only to our back end, never into a log.

export type ProviderAccount = {
  token: string
  name: string | null
  email?: string
}

let isConfigured = false
function configure() {
  if (isConfigured) return
  isConfigured = true
  google.configure({
    scopes: ['email', 'profile'],
    offlineAccess: false,
    iosClientId: GOOGLE_SIGNIN_IOS_CLIENT_ID,
    androidClientId: GOOGLE_SIGNIN_ANDROID_CLIENT_ID,
    webClientId: GOOGLE_SIGNIN_WEB_CLIENT_ID,
  })
  amazon.configure({clientId: AMAZON_CLIENT_ID, redirectUri: AMAZON_REDIRECT_URI})
  amazon.onEvent(event => amazonLogins.shift()?.(event))
  if (phone.os !== 'android') return
  const client = {clientId: APPLE_AUTH_CLIENT_ID, redirectUri: APPLE_AUTH_REDIRECT_URI}
  apple.configure({...client, responseType: 'all', scope: 'all', nonce: randomId(), state: randomId()})
}

async function googleLogin(): Promise<ProviderAccount | null> {
  await googleSignOut() // or the SDK would reuse the last account without a prompt
  await google.hasPlayServices()
  const {idToken, user} = await google.signIn()
  if (idToken) return {token: idToken, name: user.name, email: user.email}
  warn('No idToken returned from GoogleSignIn')
  return null
}

async function googleSignOut(): Promise<void> {
  try {
    await google.signOut()
  } catch (failure) {
    error('googleSignOut :: returned error', {error: errorText(failure)})
  }
}

const joinNames = (first?: string, last?: string) => (first && last ? `${first} ${last}` : null)

async function appleLogin(): Promise<ProviderAccount | null> {
  let token: string | undefined
  let name: string | null
  if (phone.os === 'android') {
    const {id_token, user} = await apple.signIn()
    token = id_token
    name = joinNames(user?.name?.firstName, user?.name?.lastName)
  } else {
    const {user, identityToken, fullName} = await apple.request()
    if ((await apple.credentialState(user)) !== 'authorized') return null
    token = identityToken
    name = joinNames(fullName?.givenName, fullName?.familyName)
  }
  if (token) return {token, name, email: claimsOf(token).email as string | undefined}
  warn(phone.os === 'android' ? 'No identityToken returned from appleAuthAndroid response' : 'No identityToken returned from appleAuthentRequestResponse')
  return null
}

type AmazonEvent = Parameters<Parameters<typeof amazon.onEvent>[0]>[0]
/** Pending log-ins. The SDK sends one event for each, in the same order. */
const amazonLogins: ((event: AmazonEvent) => void)[] = []

async function amazonLogin(): Promise<ProviderAccount | null> {
  const loginEvent = new Promise<AmazonEvent>(resolve => amazonLogins.push(resolve))
  amazon.login()
  const {token, name = null, email, error: reason} = await loginEvent
  if (token) return {token, name, email}
  if (reason) warn('LoginWithAmazon Listener returned error', {error: reason})
  else warn('No token returned from LoginWithAmazon Listener')
  return null
}

function amazonSignOut() {
  if (phone.os !== 'ios') return
  trace('amazonSignout :: signing out')
  try {
    amazon.logout()
  } catch (failure) {
    error('amazonSignOut :: returned error', {error: errorText(failure)})
  }
}

type Login = {step: string; logIn: () => Promise<ProviderAccount | null>}
const logins: Record<ThirdPartyName, Login> = {
  Google: {step: 'onGoogleButtonPress', logIn: googleLogin},
  Apple: {step: 'onApplebuttonPressed', logIn: appleLogin},
  Amazon: {step: 'onAmazonButtonPress', logIn: amazonLogin},
}

/** Null if the log-in was cancelled or failed (logged), or if another user is signed in by now. */
export async function logInWith(provider: ThirdPartyName): Promise<ProviderAccount | null> {
  const hasSignedOut = watchSignOut()
  const userId = getUserIdSilently()
  const {step, logIn} = logins[provider]
  try {
    configure()
    const account = await logIn()
    return hasSignedOut() || userId !== getUserIdSilently() ? null : account
  } catch (failure) {
    warn(step, {error: errorText(failure)})
    return null
  }
}

/** Ends the provider's own session, which is not needed once we have its token. */
export function signOutOfProvider(provider: ThirdPartyName) {
  if (provider === 'Google') void googleSignOut()
  if (provider === 'Amazon') amazonSignOut()
}
