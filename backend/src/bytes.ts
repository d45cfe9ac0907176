import {once} from 'node:events'
import {open} from 'node:fs/promises'
import type {Call} from './http.ts'

const CHUNK_SIZE = 64 * 1024

export type Bytes = {
  type: string
  size: number
  /** `from` and `to` are inclusive. */
  read(from: number, to: number): Buffer | Promise<Buffer>
  cache?: string
}

/** Rejects when there is no such file. */
export async function sendFile(call: Call, path: string | URL, type: string, cache?: string): Promise<void> {
  const file = await open(path)
  try {
    const {size} = await file.stat()
    const read = async (from: number, to: number) => (await file.read({buffer: Buffer.alloc(to - from + 1), position: from})).buffer
    await sendBytes(call, {type, size, read, cache})
  } finally {
    await file.close()
  }
}

/** Sends the whole file or the requested range in chunks, with backpressure. */
export async function sendBytes(call: Call, {type, size, read, cache = 'no-cache'}: Bytes): Promise<void> {
  const {response} = call
  // The size is enough as an ETag: when the content of a URL changes, so does its size.
  const etag = `"${size}"`
  const range = [undefined, etag].includes(call.headers['if-range']?.toString()) ? rangeOf(call.headers.range, size) : undefined
  const headers = {'content-type': type, 'accept-ranges': 'bytes', 'cache-control': cache, etag}
  if (range === 'beyond') {
    response.writeHead(416, {...headers, 'content-range': `bytes */${size}`, 'content-length': 0}).end()
    return
  }
  const [from, to] = range ?? [0, size - 1]
  response.writeHead(range ? 206 : 200, {...headers, 'content-length': to - from + 1, ...(range && {'content-range': `bytes ${from}-${to}/${size}`})})
  if (call.method !== 'HEAD') {
    const closed = once(response, 'close')
    for (let at = from; at <= to && !response.destroyed; at += CHUNK_SIZE) {
      if (!response.write(await read(at, Math.min(to, at + CHUNK_SIZE - 1)))) await Promise.race([once(response, 'drain'), closed])
    }
  }
  response.end()
}

/** Parses a `Range` header. Undefined means the whole file, also for several ranges and for invalid headers. */
function rangeOf(header: string | undefined, size: number): [from: number, to: number] | 'beyond' | undefined {
  const [, first = '', last = ''] = /^bytes=(\d*)-(\d*)$/.exec(header ?? '') ?? []
  if (!first && !last) return undefined
  const from = first ? Number(first) : Math.max(0, size - Number(last))
  const to = first && last ? Math.min(Number(last), size - 1) : size - 1
  if (first && last && Number(last) < from) return undefined
  return from >= size || (!first && Number(last) === 0) ? 'beyond' : [from, to]
}
