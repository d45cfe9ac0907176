import type {AmazonAccount, AmazonLogin, AmazonSettings} from './contract'

type Listener = Parameters<AmazonLogin['onEvent']>[0]

/** This provider answers by events: every log-in ends in one. */
export function withEvents(logIn: (settings: AmazonSettings) => Promise<AmazonAccount>): AmazonLogin {
  const listeners = new Set<Listener>()
  let settings: AmazonSettings = {clientId: '', redirectUri: ''}
  const tell: Listener = event => {
    for (const listener of [...listeners]) listener(event)
  }
  return {
    configure(o) {
      settings = o
    },
    login: () => void logIn(settings).then(tell, failure => tell({error: failure instanceof Error ? failure.message : String(failure)})),
    logout: () => undefined, // the session is the browser's
    onEvent(cb) {
      const listener: Listener = event => cb(event)
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
  }
}
