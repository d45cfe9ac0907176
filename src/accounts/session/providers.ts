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

// The log-ins of Google, Apple and Amazon. A token goes to our back end only, never into a log line.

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
  await googleSignOut() // or the kit would take the last account unasked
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

const joined = (first?: string, last?: string) => (first && last ? `${first} ${last}` : null)

async function appleLogin(): Promise<ProviderAccount | null> {
  let token: string | undefined
  let name: string | null
  if (phone.os === 'android') {
    const {id_token, user} = await apple.signIn()
    token = id_token
    name = joined(user?.name?.firstName, user?.name?.lastName)
  } else {
    const {user, identityToken, fullName} = await apple.request()
    if ((await apple.credentialState(user)) !== 'authorized') return null
    token = identityToken
    name = joined(fullName?.givenName, fullName?.familyName)
  }
  if (token) return {token, name, email: claimsOf(token).email as string | undefined}
  warn('No identityToken returned from Apple')
  return null
}

type AmazonEvent = Parameters<Parameters<typeof amazon.onEvent>[0]>[0]
/** Each log-in ends in one event, in the order of the presses. */
const amazonLogins: ((event: AmazonEvent) => void)[] = []

async function amazonLogin(): Promise<ProviderAccount | null> {
  const ended = new Promise<AmazonEvent>(resolve => amazonLogins.push(resolve))
  amazon.login()
  const {token, name = null, email, error: reason} = await ended
  if (token) return {token, name, email}
  warn('LoginWithAmazon Listener returned error', {error: reason})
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

const logins: Record<ThirdPartyName, () => Promise<ProviderAccount | null>> = {Google: googleLogin, Apple: appleLogin, Amazon: amazonLogin}

/** Null when it was cancelled or has failed, which the log tells, and when the listener who asked for it has changed meanwhile. */
export async function logInWith(provider: ThirdPartyName): Promise<ProviderAccount | null> {
  const hasLeft = watchSignOut()
  const listener = getUserIdSilently()
  try {
    configure()
    const account = await logins[provider]()
    return hasLeft() || listener !== getUserIdSilently() ? null : account
  } catch (failure) {
    warn(`Logging in with ${provider}`, {error: errorText(failure)})
    return null
  }
}

/** Once its token is in hand, the provider's own session serves nobody. */
export function leaveProvider(provider: ThirdPartyName) {
  if (provider === 'Google') void googleSignOut()
  if (provider === 'Amazon') amazonSignOut()
}
