import {onAuthEvent} from './authEvents'
import type {PoolSettings, PoolUser, UserPool} from './contract'
import {guestHeaders} from './guest'
import {freshSession, isRefusal} from './renewal'
import {askService} from './service'
import {readSession} from './session'
import {answerChallenge, closeSession, signIn, signInCustom, signOut} from './signIn'

let settings: Partial<PoolSettings> = {}

type Attribute = {Name: string; Value: string}
const listOf = (attributes: object): Attribute[] => Object.entries(attributes).map(([Name, Value]) => ({Name, Value}))

const NOT_AUTHENTICATED = 'The user is not authenticated'

/** The session and what the service knows of the listener. */
async function askForUser(o?: {renewAnyway: boolean}): Promise<PoolUser> {
  const session = await freshSession(settings, o)
  if (!session) return Promise.reject(NOT_AUTHENTICATED)
  const {UserAttributes} = await askService<{UserAttributes: Attribute[]}>(settings, 'GetUser', {AccessToken: session.accessToken.jwtToken})
  return {...session.user, attributes: Object.fromEntries(UserAttributes.map(({Name, Value}) => [Name, Value]))}
}

export const userPool: UserPool = {
  configure(o) {
    settings = o
    readSession().catch(() => undefined) // opens the store while the rest starts; whoever asks hears of a failure
  },
  settings: () => settings,
  async currentUser({bypassCache}) {
    if (!bypassCache) return (await freshSession(settings))?.user ?? Promise.reject(NOT_AUTHENTICATED)
    return askForUser().catch(failure => {
      // Either the sign-in has ended, which a renewal tells, or the phone's clock was turned back and the token is older than it seems.
      if (isRefusal(failure)) return askForUser({renewAnyway: true})
      throw failure
    })
  },
  currentSession: async o => (await freshSession(settings, o)) ?? Promise.reject('No current user'),
  signIn: (...o) => signIn(settings, ...o),
  signInCustom: username => signInCustom(settings, username),
  answerChallenge: (...o) => answerChallenge(settings, ...o),
  async signUp({username, password, attributes, clientMetadata}) {
    const {UserSub} = await askService<{UserSub: string}>(settings, 'SignUp', {
      ClientId: settings.userPoolWebClientId,
      Username: username,
      Password: password,
      UserAttributes: listOf(attributes),
      ClientMetadata: clientMetadata,
    })
    return {user: {username}, userSub: UserSub}
  },
  async updateAttributes(attributes) {
    const {accessToken} = await userPool.currentSession()
    await askService(settings, 'UpdateUserAttributes', {AccessToken: accessToken.jwtToken, UserAttributes: listOf(attributes)})
  },
  signOut: () => signOut(settings),
  closeSession: () => closeSession(settings),
  onAuthEvent,
  guestHeaders: (...o) => guestHeaders(settings, ...o),
}
