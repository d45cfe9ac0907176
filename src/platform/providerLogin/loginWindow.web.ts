import {connection} from '../services/connection'

type Account = {token: string; name: string; email: string}

const LOOK_EVERY_MS = 300

let opened: Window | null = null

/** Waits for the account that the window's own page posts. A window that is closed by hand is a cancelled log-in. */
const answerOf = (page: Window, origin: string) =>
  new Promise<Account>((resolve, reject) => {
    const settled = new AbortController()
    let wasClosed = false
    const look = setInterval(() => {
      if (wasClosed) settle(() => reject(new Error('The log-in was cancelled')))
      wasClosed = page.closed // an answer posted right before may still be on its way
    }, LOOK_EVERY_MS)
    const settle = (how: () => void) => {
      clearInterval(look)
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

/** A provider's log-in page in a window of its own. Browsers allow it for some seconds after a press. */
export async function logInWith(provider: 'google' | 'apple' | 'amazon', client: {client_id: string; nonce?: string}): Promise<Account> {
  if (!connection.address || !client.client_id) throw new Error('This way to sign in is not available')
  opened?.close() // one log-in at a time, as on a phone
  opened = window.open(`${connection.address}/login/${provider}?${new URLSearchParams(client)}`, '_blank', 'popup, width=420, height=560')
  if (!opened) throw new Error('The browser has blocked the log-in window')
  return answerOf(opened, new URL(connection.address).origin)
}
