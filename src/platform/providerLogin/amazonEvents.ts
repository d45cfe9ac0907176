import {createListeners} from '../listeners'
import type {AmazonAccount, AmazonLogin, AmazonSettings} from './contract'

type EventArgs = Parameters<Parameters<AmazonLogin['onEvent']>[0]>

/** Amazon's log-in reports its result by an event: exactly one for each log-in. */
export function withEvents(logIn: (settings: AmazonSettings) => Promise<AmazonAccount>): AmazonLogin {
  const listeners = createListeners<EventArgs>()
  let settings: AmazonSettings = {clientId: '', redirectUri: ''}
  return {
    configure(o) {
      settings = o
    },
    login: () => void logIn(settings).then(listeners.notify, error => listeners.notify({error: error instanceof Error ? error.message : String(error)})),
    logout: () => undefined, // the browser owns the session
    onEvent: listeners.add,
  }
}
