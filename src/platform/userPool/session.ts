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
  idToken: string | null
  refreshToken: string | null
  /** False once the tokens must be renewed. */
  isFresh: boolean
  user: PoolUser
}

/** Gives nothing when nobody is signed in. A store that cannot be read rejects: it says nothing about that. */
export async function readSession(): Promise<Session | undefined> {
  const accessToken = await tokenStorage.getItem('accessToken')
  if (!accessToken) return undefined
  const [idToken, refreshToken, drift] = await Promise.all(['idToken', 'refreshToken', 'clockDrift'].map(tokenStorage.getItem))
  const access = claimsOf(accessToken)
  const claims = idToken ? claimsOf(idToken) : {exp: access.exp}
  // The milliseconds that the service is ahead of the phone.
  const clockDrift = Number(drift ?? 0)
  const lastsUntil = Math.min(Number(access.exp), Number(claims.exp)) * 1000
  return {
    accessToken,
    idToken: idToken ?? null,
    refreshToken: refreshToken ?? null,
    isFresh: Date.now() + clockDrift + RENEWAL_AHEAD_MS <= lastsUntil,
    user: {
      username: String(access.username),
      attributes: Object.fromEntries(ATTRIBUTES.flatMap(name => (name in claims ? [[name, String(claims[name])]] : []))),
      signInUserSession: {clockDrift: Math.round(clockDrift / -1000), accessToken: {payload: {exp: Number(access.exp)}}},
    },
  }
}

/** What signs the requests; nothing while a part is missing. */
export const tokensOf = ({accessToken, idToken, refreshToken}: Session): PoolSession | undefined =>
  idToken && refreshToken ? {idToken: {jwtToken: idToken}, accessToken: {jwtToken: accessToken}, refreshToken: {token: refreshToken}} : undefined
