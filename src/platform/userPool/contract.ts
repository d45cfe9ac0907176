import type {Off} from '../contract'

export type PoolSettings = {
  userPoolId: string
  userPoolWebClientId: string
  identityPoolId: string
  /** Default: the URL of the hosted service. */
  userPoolEndpoint?: string
  identityPoolEndpoint?: string
}

export type PoolUser = {
  username: string
  attributes?: Record<string, string>
  /** Seconds: how far the phone's clock is ahead of the service's, and when the access token expires. */
  signInUserSession: {clockDrift: number; accessToken: {payload: {exp: number}}}
}

export type PoolSession = {idToken: {jwtToken: string}; accessToken: {jwtToken: string}; refreshToken: {token: string}}

/** A custom sign-in before `answerChallenge`. */
export type ChallengedUser = {username: string; session?: string; isNewest: () => boolean}

/** Called when the service has accepted the new user, while the session of the previous user is still open. */
export type ClearPreviousUser = (user: PoolUser) => Promise<unknown>

export type UserPool = {
  configure(settings: PoolSettings): void
  settings(): Partial<PoolSettings>
  /** Rejects with the text "The user is not authenticated", or with a network error. */
  currentUser(o: {bypassCache: boolean}): Promise<PoolUser>
  /** Renews the tokens when they are about to expire, or always with `renewAnyway`. Rejects with the text "No current user". */
  currentSession(o?: {renewAnyway?: boolean}): Promise<PoolSession>
  /**
   * The errors of this method and the next four have `code` and `message`. An attempt opens no session if it has timed out, or if another
   * sign-in or a sign-out has followed.
   */
  signIn(username: string, password: string, clearPreviousUser?: ClearPreviousUser): Promise<PoolUser>
  signInCustom(username: string): Promise<ChallengedUser>
  answerChallenge(user: ChallengedUser, code: string, clearPreviousUser?: ClearPreviousUser): Promise<PoolUser>
  signUp(o: {
    username: string
    password: string
    attributes: {email?: string; name: string}
    clientMetadata: {platform: string}
  }): Promise<{user: {username: string}; userSub: string}>
  updateAttributes(attributes: {birthdate?: string; gender?: string; phone_number?: string}): Promise<void>
  /** Always closes the session on this device, even offline, and cancels pending sign-ins. */
  signOut(): Promise<void>
  /** Like `signOut`, but doesn't cancel pending sign-ins: for replacing the user by the next one. */
  closeSession(): Promise<void>
  onAuthEvent(cb: (event: {payload: {event: string}}) => void): Off
  /** Returns the headers for a GraphQL request, signed with guest credentials. */
  guestHeaders(url: string, body: string): Promise<Record<string, string>>
}
