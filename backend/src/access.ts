import {createPrivateKey, createPublicKey, generateKeyPairSync, type KeyObject, randomUUID, sign, verify} from 'node:crypto'
import app from '../../app.json' with {type: 'json'}
import {now} from './clock.ts'
import {type Call, Refusal} from './http.ts'
import {settings} from './settings.ts'
import {findSignatureFault, type GuestKeys} from './signature.ts'
import {store} from './store.ts'

// Authentication: users send a token of the user pool, guests sign their requests with temporary keys that anyone can get.

type Claims = Record<string, unknown>
export type Provider = 'Google' | 'SignInWithApple' | 'LoginWithAmazon'
type ProviderAccount = {sub: string; email: string; name: string | null}

const {USER_POOL_ID = '', USER_POOL_CLIENT_ID = ''} = settings.build
const GUEST_KEY_LIFE = 3_600_000
const guestKeys = new Map<string, GuestKeys>()

let keys: {private: KeyObject; public: KeyObject} | undefined

/** Stored in the database, so that tokens stay valid after a restart. */
function signingKeys() {
  if (keys) return keys
  let pem = store.get<string>('signingKey', 'current')
  if (!pem) {
    pem = generateKeyPairSync('rsa', {
      modulusLength: 2048,
      publicKeyEncoding: {type: 'spki', format: 'pem'},
      privateKeyEncoding: {type: 'pkcs8', format: 'pem'},
    }).privateKey
    store.put('signingKey', 'current', pem)
  }
  keys = {private: createPrivateKey(pem), public: createPublicKey(pem)}
  return keys
}

const encode = (value: unknown) => Buffer.from(JSON.stringify(value)).toString('base64url')
const nowInSeconds = () => Math.floor(now() / 1000)

/** A token signed with RS256; `expiresIn` in seconds. */
export function signToken(claims: Claims, expiresIn: number): string {
  const text = `${encode({alg: 'RS256', typ: 'JWT', kid: 'current'})}.${encode({iat: nowInSeconds(), exp: nowInSeconds() + expiresIn, jti: randomUUID(), ...claims})}`
  return `${text}.${sign('RSA-SHA256', Buffer.from(text), signingKeys().private).toString('base64url')}`
}

/** The claims of a token that we signed and that has not expired, otherwise undefined. */
function readToken(token: string): Claims | undefined {
  const [head = '', body = '', signature = '', ...more] = token.split('.')
  if (more.length || !verify('RSA-SHA256', Buffer.from(`${head}.${body}`), signingKeys().public, Buffer.from(signature, 'base64url'))) return undefined
  const claims = JSON.parse(Buffer.from(body, 'base64url').toString()) as Claims
  return Number(claims.exp) > nowInSeconds() ? claims : undefined
}

/** The ID token and the access token of a signed-in user. */
export function signPoolTokens(user: string, session: string, attributes: Claims, seconds: number) {
  const common = {sub: user, iss: USER_POOL_ID, auth_time: nowInSeconds(), origin_jti: session}
  return {
    IdToken: signToken({...common, ...attributes, 'cognito:username': user, aud: USER_POOL_CLIENT_ID, token_use: 'id'}, seconds),
    AccessToken: signToken({...common, username: user, client_id: USER_POOL_CLIENT_ID, scope: 'aws.cognito.signin.user.admin', token_use: 'access'}, seconds),
  }
}

/** The claims of a valid pool token of this kind. */
export function readPoolToken(token: string, use: 'id' | 'access'): (Claims & {sub: string; origin_jti: string}) | undefined {
  const claims = readToken(token)
  const client = use === 'id' ? claims?.aud : claims?.client_id
  if (claims?.iss !== USER_POOL_ID || client !== USER_POOL_CLIENT_ID || claims.token_use !== use) return undefined
  return claims as Claims & {sub: string; origin_jti: string}
}

const unauthorized = () => new Refusal(401, {errors: [{errorType: 'UnauthorizedException', message: 'You are not authorized to make this call.'}]})

/** Returns the user id from the `authorization` header. Throws a 401 when the token is missing or invalid. */
export function userOf({headers: {authorization = ''}}: Call, use: 'id' | 'access', scheme = 'Bearer '): string {
  const claims = authorization.startsWith(scheme) ? readPoolToken(authorization.slice(scheme.length), use) : undefined
  if (!claims) throw unauthorized()
  return claims.sub
}

export function issueGuestKeys(): GuestKeys {
  for (const {id, expires} of guestKeys.values()) if (expires < now()) guestKeys.delete(id)
  const id = `ASIA${randomUUID().replaceAll('-', '').slice(0, 16).toUpperCase()}`
  const keys = {id, secret: randomUUID(), token: randomUUID(), expires: now() + GUEST_KEY_LIFE}
  guestKeys.set(id, keys)
  return keys
}

/** Whether a guest signed the request. Throws a 403 when the signature is invalid. */
export async function isGuest(call: Call): Promise<boolean> {
  if (!call.headers.authorization?.startsWith('AWS4-HMAC-SHA256')) return false
  const fault = await findSignatureFault(call, id => guestKeys.get(id))
  if (!fault) return true
  call.response.setHeader('x-amzn-errortype', fault.errorType)
  throw new Refusal(403, {errors: [fault]})
}

const AUTHORIZATION_CODE_LIFE = 10 * 60_000
const authorizationCodes = new Map<string, number>()

/** The OAuth code that the voice assistant gets when a user agrees to link it. */
export function issueAuthorizationCode(): string {
  const code = randomUUID()
  authorizationCodes.set(code, Date.now() + AUTHORIZATION_CODE_LIFE)
  return code
}

/** Whether the code is valid. Each code works once. */
export function redeemAuthorizationCode(code: string): boolean {
  const expires = authorizationCodes.get(code) ?? 0
  authorizationCodes.delete(code)
  return expires > Date.now()
}

/** The simulated log-in pages of the identity providers: their path, and the client ids they issue tokens for. */
export const providers: Record<Provider, {page: string; clients: (string | undefined)[]}> = {
  Google: {
    page: 'google',
    clients: [settings.build.GOOGLE_SIGNIN_WEB_CLIENT_ID, settings.build.GOOGLE_SIGNIN_IOS_CLIENT_ID, settings.build.GOOGLE_SIGNIN_ANDROID_CLIENT_ID],
  },
  // On iOS the audience is the application's bundle id, elsewhere it is the web client.
  SignInWithApple: {page: 'apple', clients: [settings.build.APPLE_AUTH_CLIENT_ID, app.expo.ios.bundleIdentifier]},
  LoginWithAmazon: {page: 'amazon', clients: [settings.build.AMAZON_CLIENT_ID]},
}
/** The provider's id for an account. */
export const subjectOf = (provider: Provider, email: string) => `${providers[provider].page}-${email}`
const issuerOf = (provider: Provider) => `${settings.publicUrl}/login/${providers[provider].page}`

/** The ID token that a provider issues after a log-in. `claims` overrides single values, such as the audience. */
export function signProviderToken(provider: Provider, account: ProviderAccount, claims: Claims = {}, expiresIn = 600): string {
  return signToken({iss: issuerOf(provider), aud: providers[provider].clients[0], ...account, ...claims}, expiresIn)
}

export function readProviderToken(provider: Provider, token: string): ProviderAccount | undefined {
  const claims = provider in providers ? readToken(token) : undefined
  if (!claims || claims.iss !== issuerOf(provider) || !claims.aud || !providers[provider].clients.includes(String(claims.aud))) return undefined
  return {sub: String(claims.sub), email: String(claims.email).toLowerCase(), name: claims.name ? String(claims.name) : null}
}
