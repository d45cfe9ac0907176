import {claimsOf} from '../claims'
import {serverNow} from '../clock/clock'
import type {PoolSession, PoolUser} from './contract'
import {type TokenName, tokenStorage} from './tokenStorage'

// The session as it lies on the device.

const RENEWAL_AHEAD_MS = 5000

// What the application reads of a user, as far as the ID token tells it.
const ATTRIBUTES = ['sub', 'email', 'name', 'birthdate', 'gender', 'phone_number']

/** As the service gives them after a sign-in. */
export type Tokens = {AccessToken: string; IdToken: string; RefreshToken: string}

function describe(accessToken: string, idToken: string): PoolUser {
  const access = claimsOf(accessToken)
  const claims = claimsOf(idToken)
  return {
    username: String(access.username),
    attributes: Object.fromEntries(ATTRIBUTES.flatMap(name => (name in claims ? [[name, String(claims[name])]] : []))),
    signInUserSession: {clockDrift: Math.round((Date.now() - serverNow()) / 1000), accessToken: {payload: {exp: Number(access.exp)}}},
  }
}

export const userOf = ({AccessToken, IdToken}: Tokens): PoolUser => describe(AccessToken, IdToken)

export type Session = PoolSession & {
  /** False once the tokens must be renewed. */
  isFresh: boolean
  user: PoolUser
}

/** Nothing when nobody is signed in. */
export async function readSession(): Promise<Session | undefined> {
  const [accessToken, idToken, refreshToken] = await Promise.all((['accessToken', 'idToken', 'refreshToken'] as const).map(tokenStorage.getItem))
  if (!accessToken || !refreshToken) return undefined
  const lastsUntil = Math.min(...[accessToken, idToken ?? ''].map(token => Number(claimsOf(token).exp))) * 1000
  return {
    idToken: {jwtToken: idToken ?? ''},
    accessToken: {jwtToken: accessToken},
    refreshToken: {token: refreshToken},
    isFresh: serverNow() + RENEWAL_AHEAD_MS <= lastsUntil,
    user: describe(accessToken, idToken ?? ''),
  }
}

/** All texts change at once for whoever reads them. The refresh token is stored first: a renewal may have used up the former one. */
export async function keepSession({AccessToken, IdToken, RefreshToken}: Tokens): Promise<void> {
  await Promise.all([
    tokenStorage.setItem('refreshToken', RefreshToken),
    tokenStorage.setItem('idToken', IdToken),
    tokenStorage.setItem('accessToken', AccessToken),
  ])
}

/** The end of the application between two writes must not leave a mixture of two listeners, so the former tokens go before new ones come. */
export async function replaceSession(tokens: Tokens): Promise<void> {
  await Promise.all([tokenStorage.removeItem('accessToken'), tokenStorage.removeItem('refreshToken'), keepSession(tokens)])
}

const OF_SESSION: TokenName[] = ['accessToken', 'idToken', 'refreshToken', 'clockDrift', 'signInDetails', 'LastAuthUser']

export async function dropSession(): Promise<void> {
  await Promise.all(OF_SESSION.map(tokenStorage.removeItem))
}
