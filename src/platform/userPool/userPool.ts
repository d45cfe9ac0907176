import type {PoolSettings, UserPool} from './contract'
import {askService} from './service'
import {readSession, type Session, tokensOf} from './session'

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

type Answer = {accessToken: string; askedAt: number; attributes: Record<string, string>}

/** The attributes as the service tells them, or nothing: then the library finds out why, and asks again. */
async function askAttributes({accessToken}: Session): Promise<Answer | undefined> {
  const askedAt = Date.now()
  try {
    const answer = await askService(settings, 'GetUser', {AccessToken: accessToken})
    if (!answer.ok) return undefined
    const {UserAttributes}: {UserAttributes: {Name: string; Value: string}[]} = await answer.json()
    return {accessToken, askedAt, attributes: Object.fromEntries(UserAttributes.map(({Name, Value}) => [Name, Value]))}
  } catch {
    return undefined
  }
}

// The start needs to know whether the service still accepts the listener. It is asked while the script still runs and the first view is drawn.
const FRESH_MS = 10_000
let early: Promise<Answer | undefined> | undefined

async function askEarly() {
  const session = await readSession().catch(() => undefined) // whoever asks hears of the failure
  return session?.isFresh ? askAttributes(session) : undefined
}

/** The first to ask gets the early answer, if it is about the same session and still young. */
async function currentAttributes(session: Session) {
  const asked = early
  early = undefined
  const answer = await asked
  const isUsable = answer?.accessToken === session.accessToken && Date.now() - answer.askedAt < FRESH_MS
  return (isUsable ? answer : await askAttributes(session))?.attributes
}

export const userPool: UserPool = {
  configure(o) {
    settings = o
    early = askEarly()
  },
  settings: () => settings,
  prepare: () => void library().catch(() => undefined), // whoever needs it asks again
  async currentUser(o) {
    const session = await readSession()
    if (!session) return Promise.reject('The user is not authenticated')
    if (session.isFresh) {
      const attributes = o.bypassCache ? await currentAttributes(session) : session.user.attributes
      if (attributes) return {...session.user, attributes}
    }
    return (await library()).currentUser(o)
  },
  async currentSession() {
    const session = await readSession()
    if (!session) return Promise.reject('No current user')
    return (session.isFresh && tokensOf(session)) || (await library()).currentSession()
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
