import {claimsOf} from '../claims'
import {serverNow} from '../clock/clock'
import type {PoolSession, PoolUser} from './contract'
import {type TokenName, tokenStorage} from './tokenStorage'

// The session as stored on the device.

const RENEWAL_AHEAD_MS = 5000

// The attributes that the application reads from the ID token.
const ATTRIBUTES = ['sub', 'email', 'name', 'birthdate', 'gender', 'phone_number']

/** As in the service's response to a sign-in. */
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

/** Returns undefined if no one is signed in. */
export async function readSession(): Promise<Session | undefined> {
  const [accessToken, idToken, refreshToken] = await Promise.all((['accessToken', 'idToken', 'refreshToken'] as const).map(tokenStorage.getItem))
  if (!accessToken || !refreshToken) return undefined
  const expiresAt = Math.min(...[accessToken, idToken ?? ''].map(token => Number(claimsOf(token).exp))) * 1000
  return {
    idToken: {jwtToken: idToken ?? ''},
    accessToken: {jwtToken: accessToken},
    refreshToken: {token: refreshToken},
    isFresh: serverNow() + RENEWAL_AHEAD_MS <= expiresAt,
    user: describe(accessToken, idToken ?? ''),
  }
}

/** For readers all tokens change at once. The refresh token is written first, because a renewal may have invalidated the previous one. */
export async function storeSession({AccessToken, IdToken, RefreshToken}: Tokens): Promise<void> {
  await Promise.all([
    tokenStorage.setItem('refreshToken', RefreshToken),
    tokenStorage.setItem('idToken', IdToken),
    tokenStorage.setItem('accessToken', AccessToken),
  ])
}

/** Removes the previous tokens first, so that tokens of two users are never mixed, even if the application is killed between two writes. */
export async function replaceSession(tokens: Tokens): Promise<void> {
  await Promise.all([tokenStorage.removeItem('accessToken'), tokenStorage.removeItem('refreshToken'), storeSession(tokens)])
}

const SESSION_TOKENS: TokenName[] = ['accessToken', 'idToken', 'refreshToken', 'clockDrift', 'signInDetails', 'LastAuthUser']

export async function dropSession(): Promise<void> {
  await Promise.all(SESSION_TOKENS.map(tokenStorage.removeItem))
}
