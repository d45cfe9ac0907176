import {latestOnly} from '#/platform/async/staleResponses'
import type {ChallengedUser, ClearPreviousUser, PoolSettings, PoolUser} from './contract'
import {callUserPool} from './service'
import {dropSession, readSession, replaceSession, type Tokens, userOf} from './session'

type Settings = Partial<PoolSettings>
type SignInResult = {AuthenticationResult?: Tokens; ChallengeName?: string; Session?: string}

/** Only the newest attempt opens a session, and none that was started before a sign-out. */
const attempts = latestOnly()

const superseded = () => Object.assign(new Error('Another sign-in or a sign-out has followed'), {code: 'SignInSuperseded'})

/** Replaces the previous user's session, after the service has accepted the new user and `clearPreviousUser` has resolved. */
async function openSession(
  {AuthenticationResult: tokens, ChallengeName}: SignInResult,
  isNewest: () => boolean,
  clearPreviousUser?: ClearPreviousUser,
): Promise<PoolUser> {
  if (!isNewest()) throw superseded()
  if (!tokens) throw Object.assign(new Error(`The sign-in needs a further step: ${ChallengeName}`), {code: ChallengeName})
  const user = userOf(tokens)
  await clearPreviousUser?.(user)
  if (!isNewest()) throw superseded()
  await replaceSession(tokens)
  return user
}

const initiate = (settings: Settings, AuthFlow: string, AuthParameters: object) =>
  callUserPool<SignInResult>(settings, 'InitiateAuth', {AuthFlow, AuthParameters, ClientId: settings.userPoolWebClientId})

export async function signIn(settings: Settings, username: string, password: string, clearPreviousUser?: ClearPreviousUser): Promise<PoolUser> {
  const isNewest = attempts.begin()
  return openSession(await initiate(settings, 'USER_PASSWORD_AUTH', {USERNAME: username, PASSWORD: password}), isNewest, clearPreviousUser)
}

export async function signInCustom(settings: Settings, username: string): Promise<ChallengedUser> {
  const isNewest = attempts.begin()
  const {Session: session} = await initiate(settings, 'CUSTOM_AUTH', {USERNAME: username})
  return {username, session, isNewest}
}

export async function answerChallenge(settings: Settings, user: ChallengedUser, code: string, clearPreviousUser?: ClearPreviousUser): Promise<PoolUser> {
  const result = await callUserPool<SignInResult>(settings, 'RespondToAuthChallenge', {
    ChallengeName: 'CUSTOM_CHALLENGE',
    ChallengeResponses: {USERNAME: user.username, ANSWER: code},
    ClientId: settings.userPoolWebClientId,
    Session: user.session,
  })
  return openSession(result, user.isNewest, clearPreviousUser)
}

/** Doesn't wait for the service to revoke the token: offline, that expires by itself. */
export async function closeSession(settings: Settings): Promise<void> {
  const session = await readSession().catch(() => undefined) // closes the session even if the store can't be read
  await dropSession()
  if (!session) return
  const revocation = {ClientId: settings.userPoolWebClientId, Token: session.refreshToken.token}
  callUserPool(settings, 'RevokeToken', revocation).catch(() => undefined)
}

export async function signOut(settings: Settings): Promise<void> {
  attempts.end()
  await closeSession(settings)
}
