import {noteServerTime, steadyNow} from '../clock/clock'
import {timer} from '../timer/timer'

const SILENT_AFTER_MS = 20_000

type Request = RequestInit & {
  /** The answer has begun to arrive. */
  onArrival?(): void
}

/**
 * `fetch`, complete with the answer's body. On the road an answer may take minutes: it is given up when nothing of it has arrived
 * for a while, not when it is slow. Some phones would wait for a lost one for ever.
 */
export function patientFetch(address: RequestInfo | URL, {onArrival, signal, ...request}: Request = {}): Promise<Response> {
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
      const response = await fetch(address, {...request, signal: ended.signal})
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
