import {onAuthEvent} from './authEvents'
import type {PoolSettings, PoolUser, UserPool} from './contract'
import {guestHeaders} from './guest'
import {freshSession, isRefusal} from './renewal'
import {callUserPool} from './service'
import {readSession} from './session'
import {answerChallenge, closeSession, signIn, signInCustom, signOut} from './signIn'

let settings: Partial<PoolSettings> = {}

type Attribute = {Name: string; Value: string}
const toAttributes = (attributes: object): Attribute[] => Object.entries(attributes).map(([Name, Value]) => ({Name, Value}))

const NOT_AUTHENTICATED = 'The user is not authenticated'

/** Returns the current user with the attributes that the service has stored. */
async function fetchUser(o?: {renewAnyway: boolean}): Promise<PoolUser> {
  const session = await freshSession(settings, o)
  if (!session) return Promise.reject(NOT_AUTHENTICATED)
  const {UserAttributes} = await callUserPool<{UserAttributes: Attribute[]}>(settings, 'GetUser', {AccessToken: session.accessToken.jwtToken})
  return {...session.user, attributes: Object.fromEntries(UserAttributes.map(({Name, Value}) => [Name, Value]))}
}

export const userPool: UserPool = {
  configure(o) {
    settings = o
    readSession().catch(() => undefined) // warms up the cache during startup; later reads report the error
  },
  settings: () => settings,
  async currentUser({bypassCache}) {
    if (!bypassCache) return (await freshSession(settings))?.user ?? Promise.reject(NOT_AUTHENTICATED)
    return fetchUser().catch(error => {
      // Either the session has ended, which the renewal will show, or the token has expired unnoticed because the phone's clock was set back.
      if (isRefusal(error)) return fetchUser({renewAnyway: true})
      throw error
    })
  },
  currentSession: async o => (await freshSession(settings, o)) ?? Promise.reject('No current user'),
  signIn: (...o) => signIn(settings, ...o),
  signInCustom: username => signInCustom(settings, username),
  answerChallenge: (...o) => answerChallenge(settings, ...o),
  async signUp({username, password, attributes, clientMetadata}) {
    const {UserSub} = await callUserPool<{UserSub: string}>(settings, 'SignUp', {
      ClientId: settings.userPoolWebClientId,
      Username: username,
      Password: password,
      UserAttributes: toAttributes(attributes),
      ClientMetadata: clientMetadata,
    })
    return {user: {username}, userSub: UserSub}
  },
  async updateAttributes(attributes) {
    const {accessToken} = await userPool.currentSession()
    await callUserPool(settings, 'UpdateUserAttributes', {AccessToken: accessToken.jwtToken, UserAttributes: toAttributes(attributes)})
  },
  signOut: () => signOut(settings),
  closeSession: () => closeSession(settings),
  onAuthEvent,
  guestHeaders: (...o) => guestHeaders(settings, ...o),
}
