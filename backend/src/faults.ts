/*
 * Keeps a list of faults and applies them to matching requests. `takeFault` picks the first match
 * and uses it up; `applyFault` then answers, leaves the request hanging, breaks the connection, or
 * returns false so that a service goes on. For `cut` and `slow` it first swaps the response's
 * `write` and `end`, so it has to run before the service writes anything.
 */
import type {ServerResponse} from 'node:http'
import {setTimeout as wait} from 'node:timers/promises'
import {type Call, Refusal, sendJson} from './http.ts'
import {refuse} from './pool.ts'

// Fault injection: tests make requests fail, hang or slow down to see how the application handles it.

const MODES = ['error', 'busy', 'status', 'delay', 'hang', 'drop', 'cut', 'slow'] as const

export type Fault = {
  /** A GraphQL operation, "userpool.<operation>", or the start of a path. */
  match: string
  /** Only requests whose variables contain these values. */
  variables?: unknown
  mode: (typeof MODES)[number]
  /** How many requests fail, 1 by default; 0 means until cleared. */
  times?: number
  /** How many requests succeed before the first one fails. */
  skip?: number
  message?: string
  status?: number
  body?: unknown
  ms?: number
  bytesPerSecond?: number
}
type Target = {path: string; operation?: string; variables?: unknown}

let faults: Fault[] = []

export function addFault(fault: Fault): void {
  if (!fault.match || !MODES.includes(fault.mode)) throw new Refusal(400, {message: `A fault needs a match and one of the modes ${MODES.join(', ')}.`})
  // A copy, since `takeFault` counts down `skip` and `times` in the stored object.
  faults.push({...fault})
}
export const clearFaults = () => {
  faults = []
}

/**
 * Compares only what `wanted` names and ignores the rest: {input: {id: 7}} matches {input: {id: 7,
 * page: 2}}. A missing branch reads as undefined instead of throwing.
 */
const contains = (actual: unknown, wanted: unknown): boolean =>
  typeof wanted === 'object' && wanted !== null
    ? Object.entries(wanted).every(([name, value]) => contains((actual as Record<string, unknown> | undefined)?.[name], value))
    : actual === wanted

/** Returns the fault for this request, if any, and counts it as used. */
export function takeFault({path, operation, variables}: Target): Fault | undefined {
  const fault = faults.find(
    ({match, variables: wanted}) => (match.startsWith('/') ? path.startsWith(match) : match === operation) && contains(variables, wanted ?? {}),
  )
  if (!fault) return undefined
  // A skipped request ends the search, and later faults are not tried for it. With `skip: 2` and
  // `times: 1`, the third matching request fails and the fault is gone.
  if (fault.skip) {
    fault.skip--
    return undefined
  }
  if (fault.times !== 0) {
    fault.times = (fault.times ?? 1) - 1
    if (fault.times === 0) faults = faults.filter(one => one !== fault)
  }
  return fault
}

const isPool = ({url}: Call) => url.pathname === '/userpool' || url.pathname === '/identitypool'

/** Returns true when no service should handle the request any more. */
export async function applyFault(fault: Fault, call: Call): Promise<boolean> {
  const {message = 'A fault was asked for.', status = 500, body = {message}, ms = 0, bytesPerSecond = 10_000} = fault
  switch (fault.mode) {
    case 'error':
      // GraphQL reports errors in the body of a 200 response.
      if (call.url.pathname === '/graphql') sendJson(call, 200, {data: null, errors: [{message}]})
      else if (isPool(call)) refuse(call, 500, 'InternalErrorException', message)
      else sendJson(call, 500, {message})
      return true
    case 'busy':
      if (isPool(call)) refuse(call, 400, 'TooManyRequestsException', 'Rate exceeded')
      else sendJson(call, 429, {message: 'Too Many Requests'})
      return true
    case 'status':
      sendJson(call, status, body)
      return true
    case 'hang':
      // No answer is sent, and the request stays open.
      return true
    case 'drop':
      call.request.socket.destroy()
      return true
    case 'delay':
      await wait(ms)
      return false
    case 'cut':
      cut(call.response)
      return false
    case 'slow':
      slowDown(call.response, bytesPerSecond)
      return false
  }
}

/** Closes the connection after half of the response body. */
function cut(response: ServerResponse): void {
  // Bound before the replacement below, or `writeHalf` would call itself.
  const write = response.write.bind(response) as (piece: Buffer, done?: () => void) => boolean
  let sent = 0
  const writeHalf = (piece: string | Buffer) => {
    const bytes = Buffer.from(piece)
    // Half of the announced length when `getHeader` knows it, or else of the piece at hand. With
    // 1000 bytes announced and pieces of 300, the second passes only 200 and the connection
    // closes.
    const half = Math.floor(Number(response.getHeader('content-length') ?? bytes.length) / 2)
    const passing = bytes.subarray(0, Math.max(half - sent, 0))
    sent += passing.length
    // Destroying waits for the write callback, so that the last bytes are handed over first.
    return sent < half ? write(passing) : write(passing, () => response.destroy())
  }
  response.write = writeHalf as ServerResponse['write']
  response.end = ((piece?: string | Buffer) => {
    if (piece) writeHalf(piece)
    return response
  }) as ServerResponse['end']
}

const TICKS_PER_SECOND = 10

function slowDown(response: ServerResponse, bytesPerSecond: number): void {
  const write = response.write.bind(response) as (piece: Buffer) => boolean
  const end = response.end.bind(response) as () => ServerResponse
  let waiting = Buffer.alloc(0)
  let state: 'idle' | 'writing' | 'ended' = 'idle'
  // Each tick sends a tenth of a second's worth: at 10,000 bytes per second, 2500 bytes go as
  // 1000, 1000 and 500.
  const timer = setInterval(() => {
    const room = Math.ceil(bytesPerSecond / TICKS_PER_SECOND)
    if (waiting.length) write(waiting.subarray(0, room))
    waiting = waiting.subarray(room)
    if (waiting.length || state === 'idle') return
    if (state === 'ended') {
      clearInterval(timer)
      end()
    } else {
      state = 'idle'
      // `write` returned false, so a sender such as `sendBytes` waits for this event before its
      // next chunk.
      response.emit('drain')
    }
  }, 1000 / TICKS_PER_SECOND)
  // A client may leave before everything is sent, and the timer would go on running.
  response.on('close', () => clearInterval(timer))
  const queue = (piece: string | Buffer | undefined, next: 'writing' | 'ended') => {
    if (piece) waiting = Buffer.concat([waiting, Buffer.from(piece)])
    state = next
  }
  response.write = ((piece: string | Buffer) => {
    queue(piece, 'writing')
    return false
  }) as ServerResponse['write']
  response.end = ((piece?: string | Buffer) => {
    queue(piece, 'ended')
    return response
  }) as ServerResponse['end']
}
