import type {PoolSettings, UserPool} from './contract'
import {tokenStorage} from './tokenStorage'

let settings: Partial<PoolSettings> = {}
let configured: Partial<PoolSettings> | undefined

const listeners = new Set<Parameters<UserPool['onAuthEvent']>[0]>()

/** The library is large, and whoever is signed out sees the first screen without it. */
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

/** A store that cannot be read rejects: it says nothing about who is signed in. */
async function signedIn(refusal: string) {
  return (await tokenStorage.getItem('accessToken')) ? library() : Promise.reject(refusal)
}

export const userPool: UserPool = {
  configure(o) {
    settings = o
  },
  settings: () => settings,
  prepare: () => void signedIn('').catch(() => undefined), // the question itself will tell
  currentUser: async o => (await signedIn('The user is not authenticated')).currentUser(o),
  currentSession: async () => (await signedIn('No current user')).currentSession(),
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
