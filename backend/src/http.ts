import type {IncomingHttpHeaders, IncomingMessage, ServerResponse} from 'node:http'

const BODY_LIMIT = 1_000_000

export type Call = {
  method: string
  url: URL
  /** The path as received, without the query: not decoded, ".." not resolved. */
  rawPath: string
  headers: IncomingHttpHeaders
  request: IncomingMessage
  response: ServerResponse
  /** The body, cached after the first read. Throws a 413 when it is longer than `limit` bytes. */
  text(limit?: number): Promise<string>
  json<T>(limit?: number): Promise<T>
}

/** A request handler. Returns false when the request is not for it. */
export type Service = (call: Call) => Promise<boolean> | boolean

/**
 * What a service adds to the test controls: routes, such as "PUT /test/config", and its part of a reset. A route that ends in "/" gets the
 * rest of the path. The return value is sent as JSON.
 */
export type Controls = {routes: Record<string, (call: Call, rest: string) => unknown>; reset(): void}

/** Throw it anywhere in a service to send this status and body. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly body: unknown,
  ) {
    super(`Refused with ${status}`)
  }
}

/** Decodes a path segment. Throws a 400 when its escapes are malformed. */
export function decoded(part: string): string {
  try {
    return decodeURIComponent(part)
  } catch {
    throw new Refusal(400, {message: 'The address is malformed.'})
  }
}

export function sendJson(call: Call, status: number, body: unknown): void {
  const bytes = Buffer.from(JSON.stringify(body))
  call.response.writeHead(status, {'content-type': 'application/json; charset=utf-8', 'content-length': bytes.length})
  call.response.end(call.method === 'HEAD' ? undefined : bytes)
}

export function createCall(request: IncomingMessage, response: ServerResponse, publicUrl: string): Call {
  const target = request.url ?? '/'
  // Concatenated, because `new URL(target, base)` would read "//host/path" as another host.
  const address = target.startsWith('/') ? publicUrl + target : ''
  if (!URL.canParse(address)) throw new Refusal(400, {message: 'The address is malformed.'})
  let body: Promise<string> | undefined
  const text = async (limit = BODY_LIMIT) => {
    body ??= readBody(request, limit)
    const content = await body
    if (content.length > limit) throw tooLong(limit) // an earlier caller may have allowed more
    return content
  }
  return {
    method: request.method ?? 'GET',
    url: new URL(address),
    rawPath: target.split('?', 1)[0] ?? '/',
    headers: request.headers,
    request,
    response,
    text,
    async json(limit) {
      const content = await text(limit)
      try {
        return JSON.parse(content)
      } catch {
        throw new Refusal(400, {message: 'The body is not valid JSON.'})
      }
    },
  }
}

const tooLong = (limit: number) => new Refusal(413, {message: `The body is longer than ${limit} bytes.`})

async function readBody(request: IncomingMessage, limit: number): Promise<string> {
  if (Number(request.headers['content-length']) > limit) throw tooLong(limit)
  const pieces: Buffer[] = []
  let length = 0
  return new Promise((resolve, reject) => {
    request.on('data', (piece: Buffer) => {
      length += piece.length
      if (length <= limit) pieces.push(piece)
      else reject(tooLong(limit))
    })
    request.on('end', () => resolve(Buffer.concat(pieces).toString('utf8')))
    request.on('error', reject)
  })
}
