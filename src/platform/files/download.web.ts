import type {FileDownload} from './contract'
import {forget} from './objectUrls'
import {partialFile} from './partialFile'

const PROGRESS_INTERVAL_MS = 250

/** Length of the whole file, or 0 if the response doesn't contain it. */
const wholeLength = (response: Response) =>
  Number(response.status === 206 ? response.headers.get('Content-Range')?.split('/')[1] : response.headers.get('Content-Length')) || 0

async function request({fromUrl, version, connectionTimeout}: FileDownload, from: number, controller: AbortController): Promise<Response> {
  const timer = connectionTimeout && setTimeout(() => controller.abort(new Error(`No answer within ${connectionTimeout} ms`)), connectionTimeout)
  try {
    const headers: HeadersInit = from > 0 && version ? {Range: `bytes=${from}-`, 'If-Range': version} : {}
    return await fetch(fromUrl, {signal: controller.signal, cache: 'no-store', headers})
  } finally {
    clearTimeout(timer)
  }
}

/** Resumes where an earlier attempt stopped, if the file is unchanged. */
export async function download(o: FileDownload, controller: AbortController): Promise<void> {
  const {toFile, onProgress} = o
  const partial = await partialFile(toFile)
  if (!o.version) await partial.restart()
  const finish = async () => {
    await partial.finish()
    forget(toFile)
  }
  // An earlier attempt was stopped right after the last byte: nothing is left to request.
  if (partial.done > 0 && partial.done === partial.total) return finish()
  let response = await request(o, partial.done, controller)
  const continues = response.status === 206 && wholeLength(response) === partial.total
  // Keep the partial file if the server is only busy.
  if (partial.done > 0 && !continues && (response.ok || response.status === 416)) {
    await partial.restart()
    if (response.status !== 200) {
      await response.body?.cancel()
      response = await request(o, 0, controller)
    }
  }
  if (!response.ok || !response.body) throw new Error(`Download failed with status ${response.status}`)

  const total = wholeLength(response)
  let reportedAt = 0
  await partial.append(response.body, total, done => {
    if (performance.now() - reportedAt < PROGRESS_INTERVAL_MS && done !== total) return
    reportedAt = performance.now()
    onProgress?.(done, total)
  })
  if (total > 0 && partial.done !== total) throw new Error(`Download ended after ${partial.done} of ${total} bytes`)
  await finish()
}
