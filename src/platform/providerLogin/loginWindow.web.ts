import {connection} from '../services/connection'

type Account = {token: string; name: string; email: string}

const POLL_MS = 300

let opened: Window | null = null

/** Waits until the window posts the account. If the user closes the window, the log-in is cancelled. */
const waitForAccount = (page: Window, origin: string) =>
  new Promise<Account>((resolve, reject) => {
    const settled = new AbortController()
    let wasClosed = false
    const polling = setInterval(() => {
      if (wasClosed) settle(() => reject(new Error('The log-in was cancelled')))
      wasClosed = page.closed // checks once more: a message that was posted just before may still arrive
    }, POLL_MS)
    const settle = (how: () => void) => {
      clearInterval(polling)
      settled.abort()
      how()
    }
    const onMessage = ({source, origin: from, data}: MessageEvent<(Partial<Account> & {error?: string}) | null>) => {
      if (source !== page || from !== origin) return
      if (typeof data?.token === 'string') settle(() => resolve(data as Account))
      else settle(() => reject(new Error(data?.error === 'cancelled' ? 'The log-in was cancelled' : 'The log-in failed')))
    }
    window.addEventListener('message', onMessage, {signal: settled.signal})
  })

/** Opens a provider's log-in page in a pop-up. Browsers allow that only within seconds after a user gesture. */
export async function logInWith(provider: 'google' | 'apple' | 'amazon', client: {client_id: string; nonce?: string}): Promise<Account> {
  if (!connection.address || !client.client_id) throw new Error('This way to sign in is not available')
  opened?.close() // one log-in at a time, as on a phone
  opened = window.open(`${connection.address}/login/${provider}?${new URLSearchParams(client)}`, '_blank', 'popup, width=420, height=560')
  if (!opened) throw new Error('The browser has blocked the log-in window')
  return waitForAccount(opened, new URL(connection.address).origin)
}
