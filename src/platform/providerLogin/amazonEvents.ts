import {createListeners} from '../listeners'
import type {AmazonAccount, AmazonLogin, AmazonSettings} from './contract'

type Told = Parameters<Parameters<AmazonLogin['onEvent']>[0]>

/** This provider answers by events: every log-in ends in one. */
export function withEvents(logIn: (settings: AmazonSettings) => Promise<AmazonAccount>): AmazonLogin {
  const listeners = createListeners<Told>()
  let settings: AmazonSettings = {clientId: '', redirectUri: ''}
  return {
    configure(o) {
      settings = o
    },
    login: () => void logIn(settings).then(listeners.tell, failure => listeners.tell({error: failure instanceof Error ? failure.message : String(failure)})),
    logout: () => undefined, // the session is the browser's
    onEvent: listeners.add,
  }
}
