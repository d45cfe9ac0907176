import {timer} from '../timer/timer'
import {isLogInPage} from './logInPage'
import {uncached} from './uncached'

/** Resolves when the server responds, whatever the status. Rejects on a timeout, a network error or a captive portal. */
export async function request(address: string, timeoutMs: number): Promise<void> {
  const controller = new AbortController()
  const timeout = timer.setTimeout(() => controller.abort(new Error(`No answer from ${address} within ${timeoutMs} ms`)), timeoutMs)
  try {
    const response = await fetch(address, {...uncached, signal: controller.signal})
    if (isLogInPage(response)) throw new Error(`A log-in page has answered for ${address}`)
  } finally {
    timer.clearTimeout(timeout)
  }
}
