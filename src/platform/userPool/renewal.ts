import {tell} from './authEvents'
import type {PoolSettings} from './contract'
import {askService} from './service'
import {dropSession, keepSession, readSession, type Session, type Tokens} from './session'

const ENDS = [
  'NotAuthorizedException',
  'TokenRevokedException',
  'UserNotFoundException',
  'PasswordResetRequiredException',
  'UserNotConfirmedException',
  // Each renewal replaces the refresh token, and the answer with the new one was lost.
  'RefreshTokenReuseException',
]

/** Any other failure, a lost network above all, says nothing about the listener. */
export const isRefusal = (failure: unknown): boolean => ENDS.includes((failure as {code: string}).code)

const renewals = new Map<string, Promise<Session | undefined>>()

async function renew(settings: Partial<PoolSettings>, RefreshToken: string): Promise<Session | undefined> {
  // The listener may have left meanwhile: neither outcome may touch the next one's session.
  const isStillTheirs = async () => (await readSession())?.refreshToken.token === RefreshToken
  try {
    const {AuthenticationResult} = await askService<{AuthenticationResult: Omit<Tokens, 'RefreshToken'> & Partial<Tokens>}>(
      settings,
      'GetTokensFromRefreshToken',
      {ClientId: settings.userPoolWebClientId, RefreshToken},
    )
    if (!(await isStillTheirs())) return undefined
    await keepSession({RefreshToken, ...AuthenticationResult})
    tell('tokenRefresh')
    return readSession()
  } catch (failure) {
    if (!isRefusal(failure)) throw failure
    if (!(await isStillTheirs())) return undefined
    await dropSession()
    tell('tokenRefresh_failure')
  }
}

/** The listener's session with tokens that last, or nothing when there is none any more. Whoever asks meanwhile shares the renewal. */
export async function freshSession(settings: Partial<PoolSettings>, {renewAnyway = false} = {}): Promise<Session | undefined> {
  const session = await readSession()
  if (!session || (session.isFresh && !renewAnyway)) return session
  const {token} = session.refreshToken
  const underWay = renewals.get(token) ?? renew(settings, token).finally(() => renewals.delete(token))
  renewals.set(token, underWay)
  return underWay
}
