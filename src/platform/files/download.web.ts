import type {FileDownload} from './contract'
import {forget} from './objectUrls'
import {partialFile} from './partialFile'

const TELL_EVERY_MS = 250

/** Length of the whole file, when the answer says so; 0 otherwise. */
const wholeLength = (response: Response) =>
  Number(response.status === 206 ? response.headers.get('Content-Range')?.split('/')[1] : response.headers.get('Content-Length')) || 0

async function begin({fromUrl, version, connectionTimeout}: FileDownload, from: number, stopped: AbortController): Promise<Response> {
  const timer = connectionTimeout && setTimeout(() => stopped.abort(new Error(`No answer within ${connectionTimeout} ms`)), connectionTimeout)
  try {
    const headers: HeadersInit = from > 0 && version ? {Range: `bytes=${from}-`, 'If-Range': version} : {}
    return await fetch(fromUrl, {signal: stopped.signal, cache: 'no-store', headers})
  } finally {
    clearTimeout(timer)
  }
}

/** Goes on where an earlier try stopped, as long as the file is still the same. */
export async function download(o: FileDownload, stopped: AbortController): Promise<void> {
  const {toFile, onProgress} = o
  const partial = await partialFile(toFile)
  if (!o.version) await partial.restart()
  const finish = async () => {
    await partial.finish()
    forget(toFile)
  }
  // An earlier try was stopped right after the last byte: there is nothing left to ask for.
  if (partial.done > 0 && partial.done === partial.total) return finish()
  let response = await begin(o, partial.done, stopped)
  const continues = response.status === 206 && wholeLength(response) === partial.total
  // A server that is only busy takes nothing away.
  if (partial.done > 0 && !continues && (response.ok || response.status === 416)) {
    await partial.restart()
    if (response.status !== 200) {
      await response.body?.cancel()
      response = await begin(o, 0, stopped)
    }
  }
  if (!response.ok || !response.body) throw new Error(`Download failed with status ${response.status}`)

  const total = wholeLength(response)
  let toldAt = 0
  await partial.append(response.body, total, done => {
    if (performance.now() - toldAt < TELL_EVERY_MS && done !== total) return
    toldAt = performance.now()
    onProgress?.(done, total)
  })
  if (total > 0 && partial.done !== total) throw new Error(`Download ended after ${partial.done} of ${total} bytes`)
  await finish()
}
