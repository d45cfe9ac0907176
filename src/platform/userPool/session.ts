import type {PoolSession, PoolUser} from './contract'
import {tokenStorage} from './tokenStorage'

// Reads the session as it lies on the device. While its tokens last, that answers most questions without the accounts library, which is large.

const RENEWAL_AHEAD_MS = 5000

// What the application reads of a user, as far as the ID token tells it.
const ATTRIBUTES = ['sub', 'email', 'name', 'birthdate', 'gender', 'phone_number']

type Claims = Record<string, unknown>

/** A token that cannot be read claims nothing: then the library has to say what it is. */
function claimsOf(token: string): Claims {
  try {
    const bytes = atob(token.split('.')[1]?.replaceAll('-', '+').replaceAll('_', '/') ?? '')
    return JSON.parse(decodeURIComponent(Array.from(bytes, byte => `%${byte.charCodeAt(0).toString(16).padStart(2, '0')}`).join('')))
  } catch {
    return {}
  }
}

export type Session = {
  accessToken: string
  /** They sign the requests. Nothing while one of them is missing. */
  tokens?: PoolSession
  /** False once the tokens must be renewed. */
  isFresh: boolean
  user: PoolUser
}

export const NOT_AUTHENTICATED = 'The user is not authenticated'
export const NO_CURRENT_USER = 'No current user'

/** Rejects with the refusal when nobody is signed in. A store that cannot be read rejects otherwise: it says nothing about that. */
export async function readSession(refusal: string): Promise<Session> {
  const accessToken = await tokenStorage.getItem('accessToken')
  if (!accessToken) return Promise.reject(refusal)
  const [idToken, refreshToken, drift] = await Promise.all(['idToken', 'refreshToken', 'clockDrift'].map(tokenStorage.getItem))
  const access = claimsOf(accessToken)
  const claims = idToken ? claimsOf(idToken) : {exp: access.exp}
  const clockDrift = Number(drift ?? 0) // milliseconds that the service is ahead of the phone
  const lastsUntil = Math.min(Number(access.exp), Number(claims.exp)) * 1000
  return {
    accessToken,
    tokens: idToken && refreshToken ? {idToken: {jwtToken: idToken}, accessToken: {jwtToken: accessToken}, refreshToken: {token: refreshToken}} : undefined,
    isFresh: Date.now() + clockDrift + RENEWAL_AHEAD_MS <= lastsUntil,
    user: {
      username: String(access.username),
      attributes: Object.fromEntries(ATTRIBUTES.flatMap(name => (name in claims ? [[name, String(claims[name])]] : []))),
      signInUserSession: {clockDrift: Math.round(clockDrift / -1000), accessToken: {payload: {exp: Number(access.exp)}}},
    },
  }
}
