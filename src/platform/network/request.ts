import {isLogInPage} from './logInPage'

/** A small request of which only the answer itself counts, whatever its status. Rejects when the server doesn't answer in time. */
export async function request(address: string, timeoutMs: number): Promise<void> {
  const ended = new AbortController()
  const timer = setTimeout(() => ended.abort(new Error(`No answer from ${address} within ${timeoutMs} ms`)), timeoutMs)
  try {
    const response = await fetch(address, {cache: 'no-store', signal: ended.signal})
    if (isLogInPage(response)) throw new Error(`A log-in page has answered for ${address}`)
  } finally {
    clearTimeout(timer)
  }
}
