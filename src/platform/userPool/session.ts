import {claimsOf} from '../claims'
import type {PoolSession, PoolUser} from './contract'
import {type TokenName, tokenStorage} from './tokenStorage'

// The session as it lies on the device.

const RENEWAL_AHEAD_MS = 5000

// What the application reads of a user, as far as the ID token tells it.
const ATTRIBUTES = ['sub', 'email', 'name', 'birthdate', 'gender', 'phone_number']

/** As the service gives them after a sign-in. */
export type Tokens = {AccessToken: string; IdToken: string; RefreshToken: string}

/** Milliseconds that the service is ahead of the phone, as a new token tells. */
const driftOf = ({AccessToken}: Tokens): number => Number(claimsOf(AccessToken).iat) * 1000 - Date.now() || 0

function describe(accessToken: string, idToken: string | null | undefined, clockDrift: number): PoolUser {
  const access = claimsOf(accessToken)
  const claims = idToken ? claimsOf(idToken) : {}
  return {
    username: String(access.username),
    attributes: Object.fromEntries(ATTRIBUTES.flatMap(name => (name in claims ? [[name, String(claims[name])]] : []))),
    signInUserSession: {clockDrift: Math.round(clockDrift / -1000), accessToken: {payload: {exp: Number(access.exp)}}},
  }
}

export const userOf = (tokens: Tokens): PoolUser => describe(tokens.AccessToken, tokens.IdToken, driftOf(tokens))

export type Session = PoolSession & {
  /** False once the tokens must be renewed. */
  isFresh: boolean
  user: PoolUser
}

/** Nothing when nobody is signed in. */
export async function readSession(): Promise<Session | undefined> {
  const accessToken = await tokenStorage.getItem('accessToken')
  const [idToken, refreshToken, drift] = await Promise.all((['idToken', 'refreshToken', 'clockDrift'] as const).map(tokenStorage.getItem))
  if (!accessToken || !refreshToken) return undefined
  const clockDrift = Number(drift ?? 0)
  const lastsUntil = Math.min(...[accessToken, idToken ?? ''].map(token => Number(claimsOf(token).exp))) * 1000
  return {
    idToken: {jwtToken: idToken ?? ''},
    accessToken: {jwtToken: accessToken},
    refreshToken: {token: refreshToken},
    isFresh: Date.now() + clockDrift + RENEWAL_AHEAD_MS <= lastsUntil,
    user: describe(accessToken, idToken, clockDrift),
  }
}

/** All texts change at once for whoever reads them. */
export async function keepSession(tokens: Tokens): Promise<void> {
  const {AccessToken, IdToken, RefreshToken} = tokens
  await Promise.all([
    tokenStorage.setItem('idToken', IdToken),
    tokenStorage.setItem('refreshToken', RefreshToken),
    tokenStorage.setItem('clockDrift', String(driftOf(tokens))),
    tokenStorage.setItem('accessToken', AccessToken),
  ])
}

/** An end of the application between two writes must not leave a mixture of two listeners, so the former access token goes before anything comes. */
export async function replaceSession(tokens: Tokens): Promise<void> {
  await Promise.all([tokenStorage.removeItem('accessToken'), keepSession(tokens)])
}

const OF_SESSION: TokenName[] = ['accessToken', 'idToken', 'refreshToken', 'clockDrift', 'signInDetails', 'LastAuthUser']

export async function dropSession(): Promise<void> {
  await Promise.all(OF_SESSION.map(tokenStorage.removeItem))
}
