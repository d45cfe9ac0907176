import {emitAuthEvent} from './authEvents'
import type {PoolSettings} from './contract'
import {callUserPool} from './service'
import {dropSession, readSession, type Session, storeSession, type Tokens} from './session'

const SESSION_ENDED = [
  'NotAuthorizedException',
  'TokenRevokedException',
  'UserNotFoundException',
  'PasswordResetRequiredException',
  'UserNotConfirmedException',
  // Each renewal replaces the refresh token, and the response with the new one was lost.
  'RefreshTokenReuseException',
]

/** True if the session has ended. Other errors, such as a lost network, don't mean that. */
export const isRefusal = (error: unknown): boolean => SESSION_ENDED.includes((error as {code: string}).code)

const renewals = new Map<string, Promise<Session | undefined>>()

async function renew(settings: Partial<PoolSettings>, RefreshToken: string): Promise<Session | undefined> {
  // Race condition: the user may sign out during the request, and its result must not change the next user's session.
  const isSameSession = async () => (await readSession())?.refreshToken.token === RefreshToken
  try {
    const {AuthenticationResult} = await callUserPool<{AuthenticationResult: Omit<Tokens, 'RefreshToken'> & Partial<Tokens>}>(
      settings,
      'GetTokensFromRefreshToken',
      {ClientId: settings.userPoolWebClientId, RefreshToken},
    )
    if (!(await isSameSession())) return undefined
    await storeSession({RefreshToken, ...AuthenticationResult})
    emitAuthEvent('tokenRefresh')
    return readSession()
  } catch (error) {
    if (!isRefusal(error)) throw error
    if (!(await isSameSession())) return undefined
    await dropSession()
    emitAuthEvent('tokenRefresh_failure')
  }
}

/** Returns the session with valid tokens, or undefined if no one is signed in. Concurrent calls share one renewal. */
export async function freshSession(settings: Partial<PoolSettings>, {renewAnyway = false} = {}): Promise<Session | undefined> {
  const session = await readSession()
  if (!session || (session.isFresh && !renewAnyway)) return session
  const {token} = session.refreshToken
  const pending = renewals.get(token) ?? renew(settings, token).finally(() => renewals.delete(token))
  renewals.set(token, pending)
  return pending
}
