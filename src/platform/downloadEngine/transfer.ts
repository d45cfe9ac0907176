import type {Off} from '../contract'
import type {FileDownload} from '../files/contract'
import {files} from '../files/files'
import {network} from '../network/network'
import {uncached} from '../network/uncached'

const MAX_ATTEMPTS = 6
const FIRST_RETRY_MS = 1000
const TIMEOUT_MS = 30_000

/** Cancels a download: `now` aborts whatever it is waiting for. */
export type Stop = {isRequested: boolean; now(): void}

/** Errors that a retry can't fix. 416 only means that the partial file no longer matches: the next attempt starts from zero. */
const isPermanent = (error: unknown) => /(?:HTTP|status:?) 4(?!08|16|29)\d\d/.test(String(error))

export const isFull = (error: unknown) => /QuotaExceeded|ENOSPC|No space left/i.test(String(error))

async function untilOnline(stop: Stop): Promise<void> {
  let off: Off | undefined
  await new Promise<void>(resolve => {
    stop.now = resolve
    // On phones the callback may run before `onReport` returns.
    off = network.onReport(({isConnected, isInternetReachable}) => isConnected && isInternetReachable !== false && resolve())
  })
  off?.()
}

const wait = (stop: Stop, ms: number) =>
  new Promise<void>(resolve => {
    const timer = setTimeout(resolve, ms)
    stop.now = () => {
      clearTimeout(timer)
      resolve()
    }
  })

/** The response was a log-in page, an error text or empty instead of audio or video. A retry may help. */
export class NoMedia extends Error {}

/** Retries a step with exponential backoff. While offline it waits; after `MAX_ATTEMPTS` failures without progress it throws. */
async function withRetry<Result>(stop: Stop, step: (onProgress: () => void) => Promise<Result>): Promise<Result> {
  let failures = 0
  for (;;) {
    if (stop.isRequested) throw new Error('Download stopped')
    const failuresBefore = failures
    try {
      return await step(() => {
        failures = 0
      })
    } catch (error) {
      if (error instanceof NoMedia) failures = failuresBefore // the bytes of a wrong response are no progress
      failures++
      if (stop.isRequested || isPermanent(error) || isFull(error) || failures === MAX_ATTEMPTS) throw error
    }
    await untilOnline(stop)
    if (!stop.isRequested) await wait(stop, FIRST_RETRY_MS * 2 ** (failures - 1))
  }
}

async function request<Result>(
  stop: Stop,
  url: string,
  method: 'GET' | 'HEAD',
  readResponse: (response: Response) => Result | Promise<Result>,
): Promise<Result> {
  const controller = new AbortController()
  stop.now = () => controller.abort()
  const timer = setTimeout(stop.now, TIMEOUT_MS)
  try {
    return await readResponse(await fetch(url, {...uncached, method, signal: controller.signal}))
  } finally {
    clearTimeout(timer)
  }
}

async function readPlaylist(response: Response): Promise<string> {
  if (!response.ok) throw new Error(`Download failed with status ${response.status}`)
  const text = await response.text()
  if (!/^\s*#EXTM3U/.test(text) || !/^[^#\s]/m.test(text)) throw new NoMedia('The playlist lists nothing')
  // Some proxies end a broken response like a complete one. A list of variants has no end mark.
  if (!/^#EXT-X-(ENDLIST|STREAM-INF)/m.test(text)) throw new NoMedia('The playlist has no end')
  return text
}

export const fetchPlaylist = (stop: Stop, url: string): Promise<string> => withRetry(stop, () => request(stop, url, 'GET', readPlaylist))

/** Returns the file's ETag or Last-Modified header. Undefined if the server sends neither or doesn't support HEAD. */
export const fetchVersion = (stop: Stop, url: string): Promise<string | undefined> =>
  request(stop, url, 'HEAD', ({ok, status, headers}) => {
    if (status > 501) throw new Error(`The server is busy: ${status}`)
    return ok ? (headers.get('ETag') ?? headers.get('Last-Modified') ?? undefined) : undefined
  })

// Control characters: text has none, every audio and video format has some in its first kilobyte.
const isBinary = (byte: number) => byte < 32 && !'\t\n\f\r\x1b'.includes(String.fromCharCode(byte))

type FileRequest = Pick<FileDownload, 'fromUrl' | 'toFile'> & {
  isKey?: boolean
  /** For large files, so that they can be resumed: called before each attempt. */
  findVersion?(): Promise<string | undefined>
}

/** `onProgress` receives the downloaded fraction, 0 to 1. */
export const fetchFile = (stop: Stop, {fromUrl, toFile, isKey, findVersion}: FileRequest, onProgress: (share: number) => void): Promise<void> =>
  withRetry(stop, async onAdvance => {
    if (!(await files.exists(toFile))) {
      const version = await findVersion?.()
      const reportProgress = (done: number, total: number) => {
        onAdvance()
        onProgress(total > 0 ? done / total : 0)
      }
      await receive(stop, {fromUrl, toFile, version, onProgress: reportProgress})
    }
    // An encryption key can be any sixteen bytes.
    if (isKey || (await files.head(toFile)).some(isBinary)) return
    await files.remove(toFile)
    throw new NoMedia('The server sent neither sound nor film')
  })

/** Downloads with a stall timeout, because a connection that is lost in a tunnel reports no error. */
async function receive(stop: Stop, {onProgress, ...options}: FileDownload) {
  let stallTimer: ReturnType<typeof setTimeout> | undefined
  const restartTimer = () => {
    clearTimeout(stallTimer)
    if (!files.resumesDownloads) stallTimer = setTimeout(() => files.stopDownload(jobId), TIMEOUT_MS)
  }
  const {jobId, promise} = files.download({
    ...options,
    onProgress(done, total) {
      restartTimer()
      onProgress?.(done, total)
    },
  })
  stop.now = () => files.stopDownload(jobId)
  restartTimer()
  await promise.finally(() => clearTimeout(stallTimer))
}
