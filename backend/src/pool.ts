/*
 * Signs users up and in and manages their tokens, and hands keys to guests. `pool` chooses a table
 * of operations by path, and `answer` picks the operation from a header, normalizes the body and
 * turns a `PoolError` into a 400. Password and one-time code sign-ins both end in `openSession`,
 * which stores a session. Refresh and access tokens are checked against that session, so removing
 * it ends both. One-time codes and the rotation setting live only in this process's memory.
 */
import {createHash, randomBytes, randomUUID} from 'node:crypto'
import {issueGuestKeys, readPoolToken, signPoolTokens} from './access.ts'
import type {Call, Controls, Service} from './http.ts'
import {ownEntry} from './ownEntry.ts'
import {clearAttempts, mayAttempt} from './passwordThrottle.ts'
import {settings} from './settings.ts'
import {store} from './store.ts'
import {type Account, accountByEmail, accountNamed, accountOf, changeAccount, createUser, hashPassword, isEmail, passwordMatches} from './users.ts'

// The user pool and the identity pool: sign-up, sign-in, tokens.

type Strings = Record<string, string | undefined>
/**
 * All fields are optional, because the operations share this type and each reads its own part.
 * `readBody` makes sure that those present have the declared types.
 */
type Body = {
  ClientId?: string
  AuthFlow?: string
  AuthParameters?: Strings
  ChallengeName?: string
  ChallengeResponses?: Strings
  AccessToken?: string
  RefreshToken?: string
  Token?: string
  Username?: string
  Password?: string
  UserAttributes?: {Name: string; Value: string}[]
  Session?: string
  IdentityId?: string
}
/** Its refresh token is "<id>.<secret>", of which only a hash of the secret is stored. */
type Session = {id: string; user: string; secretHash: string; expires: number; replaced?: {secretHash: string; until: number}[]}

/**
 * An expected failure that the client is told about. Other errors pass through `answer` unchanged.
 */
class PoolError extends Error {
  constructor(
    readonly code: string,
    message: string,
  ) {
    super(message)
  }
}

/** Refresh token rotation, off by default: each refresh returns a new refresh token, and the old one expires after the grace period. */
type Rotation = {isOn: boolean; graceSeconds: number}
const NO_ROTATION: Rotation = {isOn: false, graceSeconds: 0}
let rotation = NO_ROTATION

export const poolControls: Controls = {
  routes: {
    'PUT /test/token-rotation': async call => {
      // Starts from the defaults, not from the current setting: sending only {"isOn": true} sets
      // the grace period back to 0.
      rotation = {...NO_ROTATION, ...(await call.json<Partial<Rotation>>())}
    },
  },
  reset() {
    rotation = NO_ROTATION
  },
}

const REFRESH_TOKEN_LIFE = 30 * 86_400_000
const CODE_LIFE = 3 * 60_000
const WRONG_PASSWORD = 'Incorrect username or password.'
/**
 * The default message is the same for an unknown user, a wrong password and a deleted account, so
 * the response text doesn't tell them apart.
 */
const refused = (message = WRONG_PASSWORD) => new PoolError('NotAuthorizedException', message)
const invalid = (message: string) => new PoolError('InvalidParameterException', message)
const hash = (text: string) => createHash('sha256').update(text).digest('base64')

/** Single-use codes that expire after three minutes and work only for the user they were issued to. */
function oneTimeCodes() {
  // Each call of `oneTimeCodes` has its own map, so a code issued as a challenge can't be redeemed
  // as an answer.
  const issued = new Map<string, {user: string; expires: number}>()
  return {
    issue(user: string): string {
      // Clears out codes that were never redeemed, which would otherwise pile up. A map may lose
      // entries while it is being iterated.
      for (const [code, {expires}] of issued) if (expires < Date.now()) issued.delete(code)
      const code = randomUUID()
      issued.set(code, {user, expires: Date.now() + CODE_LIFE})
      return code
    },
    redeem(code: string, user: string): boolean {
      const found = issued.get(code)
      // A wrong user doesn't use up the code; its owner can still redeem it.
      if (found?.user !== user) return false
      // Deleted before the expiry check, so a matching attempt consumes even an expired code.
      issued.delete(code)
      return found.expires > Date.now()
    },
  }
}

/** Anyone can start a challenge. Only the code that answers it proves who the user is. */
const challenges = oneTimeCodes()
const answers = oneTimeCodes()
/**
 * Callers have to pass the account ID, because the answer is redeemed with `account.id`.
 * Challenges, in contrast, are bound to the user name as it was typed.
 */
export const issueOneTimeCode = answers.issue

/** Signs the user out on all devices. */
export function revokeSessions(user: string): void {
  const sessions = store.list<Session>('session').filter(session => session.user === user)
  // An undefined value takes the session away. The sessions are written as one batch.
  store.write(sessions.map(({id}) => ({kind: 'session', key: id, value: undefined})))
}

const claimsOf = ({email, name, attributes}: Account) => ({email, email_verified: true, name, ...attributes})

function tokensFor(account: Account, session: string) {
  return {...signPoolTokens(account.id, session, claimsOf(account), account.tokenSeconds), ExpiresIn: account.tokenSeconds, TokenType: 'Bearer'}
}

const newSecret = () => randomBytes(32).toString('base64url')

/**
 * The client receives the secret itself, while the store gets only its hash. The expiry is set
 * once here and `rotate` copies it, so refreshing doesn't prolong a session beyond 30 days.
 */
function openSession(account: Account) {
  const id = randomUUID()
  const secret = newSecret()
  store.put<Session>('session', id, {id, user: account.id, secretHash: hash(secret), expires: Date.now() + REFRESH_TOKEN_LIFE})
  return {ChallengeParameters: {}, AuthenticationResult: {...tokensFor(account, id), RefreshToken: `${id}.${secret}`}}
}

/**
 * Neither the UUID nor the base64url secret contains a dot, so splitting gives exactly two parts.
 * An unknown token yields undefined, and expiry is left to the caller.
 */
function sessionOf(refreshToken = ''): Session | undefined {
  const [id = '', secret = ''] = refreshToken.split('.')
  const session = store.get<Session>('session', id)
  const replaced = session?.replaced?.find(({secretHash}) => secretHash === hash(secret))
  // With a grace period of 60 seconds, the old token works beside the new one for a minute. With 0
  // it is refused from the moment of rotation.
  if (replaced && replaced.until <= Date.now()) throw new PoolError('RefreshTokenReuseException', 'Refresh token has already been used')
  return replaced || session?.secretHash === hash(secret) ? session : undefined
}

/** Returns a new refresh token if rotation is on. */
function rotate(session: Session): {RefreshToken?: string} {
  if (!rotation.isOn) return {}
  const secret = newSecret()
  // Earlier hashes stay in the list, so that a late use is recognized as reuse and not taken for
  // an unknown token.
  const replaced = [...(session.replaced ?? []), {secretHash: session.secretHash, until: Date.now() + rotation.graceSeconds * 1000}]
  store.put<Session>('session', session.id, {...session, secretHash: hash(secret), replaced})
  return {RefreshToken: `${session.id}.${secret}`}
}

function refresh(refreshToken?: string) {
  const session = sessionOf(refreshToken)
  if (!session) throw refused('Refresh Token has been revoked')
  if (session.expires < Date.now()) throw refused('Refresh Token has expired')
  // The account is read again on each refresh, so changed names and attributes reach the new
  // tokens, and an account marked for deletion gets none.
  const account = accountOf(session.user)
  if (!account || account.deletion) throw refused('User does not exist.')
  // Rotation comes after all checks: a refused refresh leaves the current token valid.
  return {AuthenticationResult: {...tokensFor(account, session.id), ...rotate(session)}}
}

/** The account of an access token. Throws when its session has been revoked. */
function accountOfToken(accessToken = ''): Account {
  const claims = readPoolToken(accessToken, 'access')
  // A correctly signed token is not enough. Its session must still be stored, so signing out takes
  // effect before the token expires.
  const account = claims && store.get('session', claims.origin_jti) ? accountOf(claims.sub) : undefined
  if (!account) throw refused('Access Token has been revoked')
  return account
}

async function signInWithPassword({USERNAME = '', PASSWORD = ''}: Strings, caller: string) {
  const account = accountNamed(USERNAME)
  // A known account is counted by its ID, so different spellings of its name share one counter.
  // Unknown names are cut to 100 characters to keep the keys small.
  const throttleKey = `${caller} ${account?.id ?? USERNAME.slice(0, 100).toLowerCase()}`
  if (!mayAttempt(throttleKey)) throw refused('Password attempts exceeded')
  // Also runs when there is no account; the outcome is judged only afterwards. The attempt has
  // already been counted, so parallel requests can't slip past the throttle during this wait.
  const matches = await passwordMatches(PASSWORD, account?.password)
  if (!matches || !account || account.deletion) throw refused()
  clearAttempts(throttleKey)
  // Comes after the password check, so that only someone who knows the password learns about the
  // pending reset.
  if (account.mustResetPassword) throw new PoolError('PasswordResetRequiredException', 'Password reset required for the user')
  return openSession(account)
}

/**
 * The first broken rule is the one reported: "abc" is too short, "abcdefgh" lacks uppercase.
 * Whatever isn't an ASCII letter or digit counts as a symbol, including a space or "é".
 */
const PASSWORD_RULES: [RegExp, string][] = [
  [/^.{8,}$/s, 'Password not long enough'],
  [/[A-Z]/, 'Password must have uppercase characters'],
  [/[a-z]/, 'Password must have lowercase characters'],
  [/\d/, 'Password must have numeric characters'],
  [/[^A-Za-z\d]/, 'Password must have symbol characters'],
]

async function signUp({Username: email = '', Password: password = '', UserAttributes = []}: Body) {
  if (!isEmail(email)) throw invalid('Invalid email address format.')
  const broken = PASSWORD_RULES.find(([rule]) => !rule.test(password))
  if (broken) throw new PoolError('InvalidPasswordException', `Password did not conform with policy: ${broken[1]}`)
  // Hashing is awaited before the lookup on purpose. From there to `createUser` nothing is
  // awaited, so two simultaneous sign-ups can't both find the address free.
  const hashed = await hashPassword(password)
  const existing = accountByEmail(email)
  if (existing?.deletion === 'deleting') throw new PoolError('UserLambdaValidationException', 'PreSignUp failed with error use_another_email.')
  // An address is blocked while its account exists or is being deleted. With another deletion
  // state it can be registered anew.
  if (existing && !existing.deletion) throw new PoolError('UsernameExistsException', 'An account with the given email already exists.')
  const name = UserAttributes.find(attribute => attribute.Name === 'name')?.Value ?? ''
  return {UserConfirmed: true, UserSub: createUser({email, name, password: hashed}).id}
}

/** Compares the date with its parsed value, since "1990-02-30" is parsed as the second of March. */
function isDay(text: string): boolean {
  const date = new Date(`${text}T00:00:00Z`)
  // The NaN test has to come first, because `toISOString` throws for an invalid date.
  return !Number.isNaN(date.getTime()) && date.toISOString().startsWith(`${text}T`)
}

const ATTRIBUTES = new Map<string, (value: string) => boolean>([
  ['name', () => true],
  ['gender', () => true],
  ['birthdate', isDay],
  ['phone_number', value => /^\+\d+$/.test(value)],
])

function updateAttributes({AccessToken, UserAttributes = []}: Body) {
  const account = accountOfToken(AccessToken)
  // An attribute that is not in the table has no check and so counts as wrong. That is why the
  // email can't be changed here.
  const wrong = UserAttributes.find(({Name, Value}) => !ATTRIBUTES.get(Name)?.(Value))
  if (wrong) throw invalid(`Invalid value for the attribute ${wrong.Name}.`)
  // The name is a field of the account itself and stays as it is when not sent. The rest is merged
  // over the stored attributes; if a name occurs twice, the last value wins.
  const {name = account.name, ...changed} = Object.fromEntries(UserAttributes.map(({Name, Value}) => [Name, Value]))
  changeAccount(account.id, {name, attributes: {...account.attributes, ...changed}})
  return {CodeDeliveryDetailsList: []}
}

/** `caller` is the client's IP address. */
type Operations = Record<string, (body: Body, caller: string) => object | Promise<object>>

const operations: Operations = {
  InitiateAuth({AuthFlow, AuthParameters = {}}, caller) {
    if (AuthFlow === 'USER_PASSWORD_AUTH') return signInWithPassword(AuthParameters, caller)
    const isRefresh = AuthFlow === 'REFRESH_TOKEN_AUTH' || AuthFlow === 'REFRESH_TOKEN'
    // While rotation is on, a refresh through this operation falls through to the error below, and
    // clients have to use `GetTokensFromRefreshToken`.
    if (isRefresh && !rotation.isOn) return refresh(AuthParameters.REFRESH_TOKEN)
    if (AuthFlow !== 'CUSTOM_AUTH') throw invalid('This sign-in flow is not enabled for the client.')
    // Also for an unknown user, so that the response doesn't reveal which accounts exist.
    const {USERNAME = ''} = AuthParameters
    return {ChallengeName: 'CUSTOM_CHALLENGE', Session: challenges.issue(USERNAME), ChallengeParameters: {USERNAME}}
  },
  RespondToAuthChallenge({ChallengeName, Session = '', ChallengeResponses: {USERNAME = '', ANSWER = ''} = {}}) {
    if (ChallengeName !== 'CUSTOM_CHALLENGE') throw invalid('Unknown challenge.')
    // The challenge is used up before the answer is examined, so after a wrong answer the client
    // has to start a new one.
    if (!challenges.redeem(Session, USERNAME)) throw refused('Invalid session for the user.')
    const account = accountNamed(USERNAME)
    if (!account || !answers.redeem(ANSWER, account.id) || account.deletion) throw refused()
    return openSession(account)
  },
  GetTokensFromRefreshToken: ({RefreshToken}) => refresh(RefreshToken),
  GetUser({AccessToken}) {
    const account = accountOfToken(AccessToken)
    const attributes = Object.entries({sub: account.id, ...claimsOf(account)})
    // Values are sent as text, so `email_verified` arrives as "true".
    return {Username: account.id, UserAttributes: attributes.map(([Name, value]) => ({Name, Value: String(value)}))}
  },
  SignUp: signUp,
  UpdateUserAttributes: updateAttributes,
  // An unknown token is answered like a revoked one. A replaced token whose grace period is over
  // still raises the reuse error in `sessionOf`.
  RevokeToken({Token}) {
    const session = sessionOf(Token)
    if (session) store.remove('session', session.id)
    return {}
  },
  GlobalSignOut({AccessToken}) {
    revokeSessions(accountOfToken(AccessToken).id)
    return {}
  },
}

const guestOperations: Operations = {
  // Takes the part of the pool ID before the first colon and adds a new UUID. Nothing is stored,
  // so each call yields another identity.
  GetId: () => ({IdentityId: `${settings.build.IDENTITY_POOL_ID?.split(':')[0]}:${randomUUID()}`}),
  GetCredentialsForIdentity({IdentityId}) {
    const {id, secret, token, expires} = issueGuestKeys()
    return {IdentityId, Credentials: {AccessKeyId: id, SecretKey: secret, SessionToken: token, Expiration: expires / 1000}}
  },
}

export const pool: Service = async call => {
  if (call.method !== 'POST') return false
  if (call.url.pathname === '/userpool') await answer(call, operations, 'AWSCognitoIdentityProviderService.')
  else if (call.url.pathname === '/identitypool') await answer(call, guestOperations, 'AWSCognitoIdentityService.')
  else return false
  return true
}

/** Keeps only the string values of an untrusted object. */
const stringsOf = (value: unknown): Record<string, string> => Object.fromEntries(Object.entries(value ?? {}).filter(([, entry]) => typeof entry === 'string'))

/**
 * Values of the wrong type are dropped, so the operations see them as missing and their defaults
 * apply. A body of `null` gives empty parts instead of an error.
 */
function readBody(body: Body | null): Body {
  const attributes = Array.isArray(body?.UserAttributes) ? body.UserAttributes : []
  return {
    ...stringsOf(body),
    AuthParameters: stringsOf(body?.AuthParameters),
    ChallengeResponses: stringsOf(body?.ChallengeResponses),
    UserAttributes: attributes.map(stringsOf).map(({Name = '', Value = ''}) => ({Name, Value})),
  }
}

async function answer(call: Call, table: Operations, service: string): Promise<void> {
  const target = String(call.headers['x-amz-target'] ?? '')
  // A target of another service leaves the name empty and ends as an unknown operation.
  const name = target.startsWith(service) ? target.slice(service.length) : ''
  try {
    const operation = ownEntry(table, name)
    if (!operation) throw new PoolError('com.amazon.coral.service#UnknownOperationException', 'There is no such operation.')
    const body = readBody(await call.json())
    // Calls with an access token needn't name the client. Others, such as sign-up and sign-in,
    // have to. Guest operations are exempt.
    if (table === operations && !body.AccessToken && body.ClientId !== settings.build.USER_POOL_CLIENT_ID) {
      throw new PoolError('ResourceNotFoundException', 'This user pool client does not exist.')
    }
    // The `await` has to stay inside the `try`, or the rejection of an asynchronous operation
    // would bypass the `catch`.
    send(call, 200, await operation(body, call.request.socket.remoteAddress ?? ''))
  } catch (failure) {
    // A `Refusal` from reading the body, such as a 413, is passed on with its own status.
    if (!(failure instanceof PoolError)) throw failure
    refuse(call, 400, failure.code, failure.message)
  }
}

/** Error codes of the service are short names; those of the gateway in front of it have a prefix such as "com.amazon.coral.service#". */
export function refuse(call: Call, status: number, code: string, message: string): void {
  // The code and message go into headers as well as the body, so a client can read the error from
  // either.
  call.response.setHeader('x-amzn-errortype', `${code}:`)
  call.response.setHeader('x-amzn-errormessage', message)
  send(call, status, {__type: code, message})
}

function send(call: Call, status: number, body: object): void {
  call.response.setHeader('x-amzn-requestid', randomUUID())
  call.response.writeHead(status, {'content-type': 'application/x-amz-json-1.1'}).end(JSON.stringify(body))
}
