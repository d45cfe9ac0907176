import type {Off} from '../contract'

export type PoolSettings = {
  userPoolId: string
  userPoolWebClientId: string
  identityPoolId: string
  /** Empty: the hosted service's own address. */
  userPoolEndpoint?: string
  identityPoolEndpoint?: string
}

export type PoolUser = {
  username: string
  attributes?: Record<string, string>
  /** Seconds: how far the phone's clock is ahead of the service's, and when the access token ends. */
  signInUserSession: {clockDrift: number; accessToken: {payload: {exp: number}}}
}

export type PoolSession = {idToken: {jwtToken: string}; accessToken: {jwtToken: string}; refreshToken: {token: string}}

/** A sign-in that waits for the answer to its challenge. */
export type ChallengedUser = {username: string; session?: string; isNewest: () => boolean}

/** Called when the service has accepted the listener, while the former session still holds. */
export type MakeRoom = (user: PoolUser) => Promise<unknown>

export type UserPool = {
  configure(settings: PoolSettings): void
  settings(): Partial<PoolSettings>
  /** Rejects with the text "The user is not authenticated", or with a network failure. */
  currentUser(o: {bypassCache: boolean}): Promise<PoolUser>
  /** Renews the tokens when they are about to expire, or in any case with `renewAnyway`. Rejects with the text "No current user". */
  currentSession(o?: {renewAnyway?: boolean}): Promise<PoolSession>
  /**
   * The failures of this and the next four carry `code` and `message`. An attempt that was given up, or that another one or a sign-out has
   * followed, opens no session.
   */
  signIn(username: string, password: string, makeRoom?: MakeRoom): Promise<PoolUser>
  signInCustom(username: string): Promise<ChallengedUser>
  answerChallenge(user: ChallengedUser, code: string, makeRoom?: MakeRoom): Promise<PoolUser>
  signUp(o: {
    username: string
    password: string
    attributes: {email?: string; name: string}
    clientMetadata: {platform: string}
  }): Promise<{user: {username: string}; userSub: string}>
  updateAttributes(attributes: {birthdate?: string; gender?: string; phone_number?: string}): Promise<void>
  /** Closes the session on this device in any case, also offline, and ends every sign-in under way. */
  signOut(): Promise<void>
  /** The same for a listener who makes room for the next one, whose sign-in goes on. */
  closeSession(): Promise<void>
  onAuthEvent(cb: (event: {payload: {event: string}}) => void): Off
  /** The headers of a GraphQL call that is signed with guest credentials. */
  guestHeaders(url: string, body: string): Promise<Record<string, string>>
}
