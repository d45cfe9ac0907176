import {noteServerTime, steadyNow} from '../clock/clock'
import {timer} from '../timer/timer'
import {isLogInPage} from './logInPage'
import {doubtReachability} from './reachability'

const SILENT_AFTER_MS = 20_000
const SLOW_AFTER_MS = 5000

type Request = RequestInit & {
  /** The answer has begun to arrive. */
  onArrival?(): void
}

/**
 * `fetch`, complete with the answer's body. On the road an answer may take minutes: it is given up when nothing of it has arrived
 * for a while, not when it is slow. Some phones would wait for a lost one for ever. A network's log-in page is no answer.
 */
export function fetchWithStallTimeout(address: RequestInfo | URL, {onArrival, signal, ...request}: Request = {}): Promise<Response> {
  return new Promise((resolve, reject) => {
    const ended = new AbortController()
    const end = (message: string) => {
      reject(Object.assign(new Error(message), {code: 'NetworkError'}))
      ended.abort()
    }
    let silence: number | undefined
    const hear = () => {
      timer.clearTimeout(silence)
      silence = timer.setTimeout(() => end('Nothing has arrived for a while'), SILENT_AFTER_MS)
    }
    const giveUp = () => end('The request was given up')
    if (signal?.aborted) return giveUp() // before there was anything to send
    signal?.addEventListener('abort', giveUp)

    const read = async () => {
      const sentAt = steadyNow()
      const response = await send(address, {...request, signal: ended.signal})
      // Only the answer to a POST never comes from a cache, with an old date.
      if (request.method === 'POST') noteServerTime(Date.parse(response.headers.get('Date') ?? ''), sentAt)
      onArrival?.()
      const text = await readText(response, hear)
      return new Response(text || null, {status: response.status, statusText: response.statusText, headers: response.headers})
    }
    hear()
    read()
      .then(resolve, reject)
      .finally(() => {
        timer.clearTimeout(silence)
        signal?.removeEventListener('abort', giveUp)
      })
  })
}

/** What speaks against the network has it asked whether it is still there. */
async function send(address: RequestInfo | URL, request: RequestInit): Promise<Response> {
  const slow = setTimeout(doubtReachability, SLOW_AFTER_MS)
  try {
    const response = await fetch(address, request)
    if (isLogInPage(response)) throw Object.assign(new Error('A log-in page has answered'), {code: 'NetworkError'})
    return response
  } catch (failure) {
    if (!request.signal?.aborted) doubtReachability()
    throw failure
  } finally {
    clearTimeout(slow)
  }
}

async function readText({body}: Response, hear: () => void): Promise<string> {
  const reader = body?.getReader()
  const decoder = new TextDecoder()
  let text = ''
  while (reader) {
    hear()
    const {done, value} = await reader.read()
    if (done) break
    text += decoder.decode(value, {stream: true})
  }
  return text + decoder.decode()
}
