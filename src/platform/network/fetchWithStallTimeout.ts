import {noteServerTime, steadyNow} from '../clock/clock'
import {timer} from '../timer/timer'
import {isLogInPage} from './logInPage'
import {recheckReachability} from './reachability'

const STALL_TIMEOUT_MS = 20_000
const SLOW_AFTER_MS = 5000

type Request = RequestInit & {
  /** Called when the response starts to arrive. */
  onArrival?(): void
}

/**
 * `fetch` with a stall timeout. Resolves with the complete body. On mobile networks a response can take minutes, so the timeout restarts with each
 * chunk. Without it, some phones wait forever for a lost response. Rejects the log-in page of a captive portal.
 */
export function fetchWithStallTimeout(address: RequestInfo | URL, {onArrival, signal, ...request}: Request = {}): Promise<Response> {
  return new Promise((resolve, reject) => {
    const controller = new AbortController()
    const abort = (message: string) => {
      reject(Object.assign(new Error(message), {code: 'NetworkError'}))
      controller.abort()
    }
    let stallTimer: number | undefined
    const restartTimer = () => {
      timer.clearTimeout(stallTimer)
      stallTimer = timer.setTimeout(() => abort('Nothing has arrived for a while'), STALL_TIMEOUT_MS)
    }
    const onAbort = () => abort('The request was given up')
    if (signal?.aborted) return onAbort() // aborted before it was sent
    signal?.addEventListener('abort', onAbort)

    const read = async () => {
      const sentAt = steadyNow()
      const response = await send(address, {...request, signal: controller.signal})
      // Only for POST: other responses may come from a cache, with an old date.
      if (request.method === 'POST') noteServerTime(Date.parse(response.headers.get('Date') ?? ''), sentAt)
      onArrival?.()
      const text = await readText(response, restartTimer)
      return new Response(text || null, {status: response.status, statusText: response.statusText, headers: response.headers})
    }
    restartTimer()
    read()
      .then(resolve, reject)
      .finally(() => {
        timer.clearTimeout(stallTimer)
        signal?.removeEventListener('abort', onAbort)
      })
  })
}

/** A failed or slow request triggers a reachability check. */
async function send(address: RequestInfo | URL, request: RequestInit): Promise<Response> {
  const slowTimer = setTimeout(recheckReachability, SLOW_AFTER_MS)
  try {
    const response = await fetch(address, request)
    if (isLogInPage(response)) throw Object.assign(new Error('A log-in page has answered'), {code: 'NetworkError'})
    return response
  } catch (error) {
    if (!request.signal?.aborted) recheckReachability()
    throw error
  } finally {
    clearTimeout(slowTimer)
  }
}

async function readText({body}: Response, restartTimer: () => void): Promise<string> {
  const reader = body?.getReader()
  const decoder = new TextDecoder()
  let text = ''
  while (reader) {
    restartTimer()
    const {done, value} = await reader.read()
    if (done) break
    text += decoder.decode(value, {stream: true})
  }
  return text + decoder.decode()
}
