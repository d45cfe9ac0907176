import {isLogInPage} from './logInPage'

/** Resolves when the server responds, whatever the status. Rejects on a timeout, a network error or a captive portal. */
export async function request(address: string, timeoutMs: number): Promise<void> {
  const controller = new AbortController()
  const timer = setTimeout(() => controller.abort(new Error(`No answer from ${address} within ${timeoutMs} ms`)), timeoutMs)
  try {
    const response = await fetch(address, {cache: 'no-store', signal: controller.signal})
    if (isLogInPage(response)) throw new Error(`A log-in page has answered for ${address}`)
  } finally {
    clearTimeout(timer)
  }
}
