import {signRequest} from '@aws-amplify/core/internals/aws-client-utils'
import {Amplify} from 'aws-amplify'
import {confirmSignIn, fetchUserAttributes, type SignInInput, type SignInOutput, signIn, signUp, updateUserAttributes} from 'aws-amplify/auth'
import {
  CognitoAWSCredentialsAndIdentityIdProvider,
  DefaultIdentityIdStore,
  cognitoUserPoolsTokenProvider as provider,
  refreshAuthTokens,
} from 'aws-amplify/auth/cognito'
import {ConsoleLogger, Hub} from 'aws-amplify/utils'
import type {PoolSettings, PoolUser, UserPool} from './contract'
import {askService, regionOf} from './service'
import {NO_CURRENT_USER, NOT_AUTHENTICATED, readSession, type Session} from './session'
import {tokenStorage} from './tokenStorage'

const REJECTED = 'NotAuthorizedException'

// The library reports these two as a next step.
const FAILURE_OF_STEP: Record<string, string> = {RESET_PASSWORD: 'PasswordResetRequiredException', CONFIRM_SIGN_UP: 'UserNotConfirmedException'}

let settings: Partial<PoolSettings> = {}
let guests: CognitoAWSCredentialsAndIdentityIdProvider | undefined

const store = provider.authTokenStore
const authConfig = () => ({
  Cognito: {
    userPoolId: settings.userPoolId ?? '',
    userPoolClientId: settings.userPoolWebClientId ?? '',
    userPoolEndpoint: settings.userPoolEndpoint || undefined,
    identityPoolId: settings.identityPoolId ?? '',
    identityPoolEndpoint: settings.identityPoolEndpoint || undefined,
    allowGuestAccess: true,
  },
})

/** Callers tell failures apart by `code`. */
async function coded<Result>(call: Promise<Result>): Promise<Result> {
  try {
    return await call
  } catch (failure) {
    throw failure instanceof Error ? Object.assign(failure, {code: failure.name}) : failure
  }
}

/** The session on the device, renewed if it had to be. */
const session = async (refusal: string): Promise<Session> => ((await provider.getTokens()) ? readSession(refusal) : Promise.reject(refusal))

const tokenUser = async () => (await session(NOT_AUTHENTICATED)).user

async function attributes(): Promise<Record<string, string>> {
  try {
    return (await fetchUserAttributes()) as Record<string, string>
  } catch (failure) {
    if ((failure as Error).name !== REJECTED) throw failure
    // Either the sign-in has ended, which a renewal tells, or the phone's clock was turned back and the token is older than it seems.
    if (!(await provider.getTokens({forceRefresh: true}))) return Promise.reject(NOT_AUTHENTICATED)
    return (await fetchUserAttributes()) as Record<string, string>
  }
}

/** The library refuses a sign-in while another one is left on the device. Ours replaces that one, once it has succeeded. */
async function startSignIn(input: SignInInput): Promise<SignInOutput> {
  const former = await store.loadTokens()
  if (former) await store.clearTokens()
  let result: SignInOutput | undefined
  try {
    result = await coded(signIn(input))
    return result
  } finally {
    if (former && !result?.isSignedIn) await store.storeTokens(former)
  }
}

function signedInUser({isSignedIn, nextStep}: SignInOutput): Promise<PoolUser> {
  if (isSignedIn) return tokenUser()
  const code = FAILURE_OF_STEP[nextStep.signInStep] ?? nextStep.signInStep
  return Promise.reject(Object.assign(new Error(`The sign-in needs a further step: ${nextStep.signInStep}`), {code}))
}

/** The pool as the library sees it. */
export const pool = {
  configure(o: PoolSettings) {
    settings = o
    ConsoleLogger.LOG_LEVEL = 'ERROR' // it warns of every address that is not the hosted service's own
    // Without a provider of credentials the library leaves the identity pool alone: listeners need tokens only.
    Amplify.configure({Auth: authConfig()}, {Auth: {tokenProvider: provider}})
    provider.setAuthConfig(authConfig())
    provider.setKeyValueStorage(tokenStorage)
    provider.tokenOrchestrator.setTokenRefresher(async input => {
      const renewal = await refreshAuthTokens(input).then(
        renewed => ({renewed}),
        failure => ({failure}),
      )
      // The listener may have signed out meanwhile: neither outcome may touch the next one's session.
      if ((await store.loadTokens())?.refreshToken !== input.tokens.refreshToken)
        throw Object.assign(new Error('The session ended while it was renewed'), {name: 'SessionEnded'})
      if ('failure' in renewal) throw renewal.failure
      return renewal.renewed
    })
  },
  async currentUser({bypassCache}) {
    const user = await tokenUser()
    return bypassCache ? {...user, attributes: await attributes()} : user
  },
  currentSession: async () => (await session(NO_CURRENT_USER)).tokens ?? Promise.reject(NO_CURRENT_USER),
  signIn: async (username, password) => signedInUser(await startSignIn({username, password, options: {authFlowType: 'USER_PASSWORD_AUTH'}})),
  async signInCustom(username) {
    await startSignIn({username, options: {authFlowType: 'CUSTOM_WITHOUT_SRP'}})
    return {username}
  },
  answerChallenge: async (_user, code) => signedInUser(await coded(confirmSignIn({challengeResponse: code}))),
  async signUp({username, password, attributes: userAttributes, clientMetadata}) {
    const {userId = ''} = await coded(signUp({username, password, options: {userAttributes, clientMetadata}}))
    return {user: {username}, userSub: userId}
  },
  updateAttributes: async userAttributes => void (await coded(updateUserAttributes({userAttributes}))),
  async signOut() {
    const refreshToken = (await store.loadTokens())?.refreshToken
    await store.clearTokens()
    // The listener does not wait for the service: offline, the token ends by itself.
    if (refreshToken) askService(settings, 'RevokeToken', {ClientId: settings.userPoolWebClientId, Token: refreshToken}).catch(() => undefined)
  },
  onAuthEvent: cb =>
    Hub.listen('auth', ({payload}) => {
      const {event, data} = payload as {event: string; data?: {error?: Error}}
      // A renewal also fails when the network is lost: only a refusal ends the session.
      if (event !== 'tokenRefresh_failure' || data?.error?.name === REJECTED) cb({payload: {event}})
    }),
  async guestHeaders(url, body) {
    guests ??= new CognitoAWSCredentialsAndIdentityIdProvider(new DefaultIdentityIdStore(tokenStorage))
    const guest = await coded(guests.getCredentialsAndIdentityId({authConfig: authConfig(), authenticated: false}))
    if (!guest) throw new Error('No guest credentials')
    const request = {method: 'POST', url: new URL(url), headers: {'content-type': 'application/json'}, body}
    const {host: _, ...headers} = signRequest(request, {credentials: guest.credentials, signingRegion: regionOf(settings), signingService: 'appsync'}).headers
    return headers
  },
} satisfies Omit<UserPool, 'settings' | 'prepare'>
