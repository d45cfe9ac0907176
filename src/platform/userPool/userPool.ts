import type {PoolSettings, UserPool} from './contract'
import {askService} from './service'
import {NO_CURRENT_USER, NOT_AUTHENTICATED, readSession} from './session'

let settings: Partial<PoolSettings> = {}
let configured: Partial<PoolSettings> | undefined

const listeners = new Set<Parameters<UserPool['onAuthEvent']>[0]>()

/** The library is large. It signs in and out and renews tokens; the first screen is there without it. */
async function library() {
  const {pool} = await import('./library')
  if (!configured) {
    pool.onAuthEvent(event => {
      for (const tell of listeners) tell(event)
    })
  }
  if (configured !== settings) pool.configure(settings as PoolSettings)
  configured = settings
  return pool
}

/** The attributes as the service tells them, or nothing: then the library finds out why, and asks again. */
async function askAttributes(accessToken: string): Promise<Record<string, string> | undefined> {
  try {
    const answer = await askService(settings, 'GetUser', {AccessToken: accessToken})
    if (!answer.ok) return undefined
    const {UserAttributes}: {UserAttributes: {Name: string; Value: string}[]} = await answer.json()
    return Object.fromEntries(UserAttributes.map(({Name, Value}) => [Name, Value]))
  } catch {
    return undefined
  }
}

export const userPool: UserPool = {
  configure(o) {
    settings = o
    readSession('').catch(() => undefined) // opens the store while the rest starts; whoever asks hears of a failure
  },
  settings: () => settings,
  prepare: () => void library().catch(() => undefined), // whoever needs it asks again
  async currentUser(o) {
    const {isFresh, accessToken, user} = await readSession(NOT_AUTHENTICATED)
    const attributes = isFresh && (o.bypassCache ? await askAttributes(accessToken) : user.attributes)
    return attributes ? {...user, attributes} : (await library()).currentUser(o)
  },
  async currentSession() {
    const {isFresh, tokens} = await readSession(NO_CURRENT_USER)
    return (isFresh && tokens) || (await library()).currentSession()
  },
  signIn: async (...o) => (await library()).signIn(...o),
  signInCustom: async username => (await library()).signInCustom(username),
  answerChallenge: async (...o) => (await library()).answerChallenge(...o),
  signUp: async o => (await library()).signUp(o),
  updateAttributes: async attributes => (await library()).updateAttributes(attributes),
  signOut: async () => (await library()).signOut(),
  onAuthEvent(cb) {
    listeners.add(cb)
    return () => void listeners.delete(cb)
  },
  guestHeaders: async (...o) => (await library()).guestHeaders(...o),
}
