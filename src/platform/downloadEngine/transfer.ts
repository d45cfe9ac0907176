import {hasPassed} from '../clock/clock'
import type {Off} from '../contract'
import type {FileDownload} from '../files/contract'
import {files} from '../files/files'
import {network} from '../network/network'

const TRIES = 6
const FIRST_PAUSE_MS = 1000
const ANSWER_WITHIN_MS = 30_000
const WAKING_MS = 3000

/** How a download is told to stop, whatever it is waiting for. */
export type Stop = {isRequested: boolean; now(): void}

/** The server will not change its mind. 416 only says that the part on the device no longer fits: the next try begins anew. */
const isRefusal = (failure: unknown) => /(?:HTTP|status:?) 4(?!08|16|29)\d\d/.test(String(failure))

export const isFull = (failure: unknown) => /QuotaExceeded|ENOSPC|No space left/i.test(String(failure))

async function untilOnline(stop: Stop): Promise<void> {
  let off: Off | undefined
  await new Promise<void>(resolve => {
    stop.now = resolve
    // On a phone the first report comes before this returns.
    off = network.onReport(({isConnected, isInternetReachable}) => isConnected && isInternetReachable !== false && resolve())
  })
  off?.()
}

const pause = (stop: Stop, ms: number) =>
  new Promise<void>(resolve => {
    const timer = setTimeout(resolve, ms)
    stop.now = () => {
      clearTimeout(timer)
      resolve()
    }
  })

/** A log-in page, an error text or nothing at all instead of sound or film. Another answer may be better. */
export class NoMedia extends Error {}

/** Repeats a step until it succeeds. Without a network it waits for one; what keeps failing with one has failed. */
async function persist<Result>(stop: Stop, step: (onProgress: () => void) => Promise<Result>): Promise<Result> {
  let failures = 0
  for (;;) {
    if (stop.isRequested) throw new Error('Download stopped')
    const failuresBefore = failures
    try {
      return await step(() => {
        failures = 0
      })
    } catch (failure) {
      if (failure instanceof NoMedia) failures = failuresBefore // its bytes were no progress
      failures++
      if (stop.isRequested || isRefusal(failure) || isFull(failure) || failures === TRIES) throw failure
    }
    await untilOnline(stop)
    if (!stop.isRequested) await pause(stop, FIRST_PAUSE_MS * 2 ** (failures - 1))
  }
}

async function request<Answer>(stop: Stop, url: string, method: 'GET' | 'HEAD', read: (response: Response) => Answer | Promise<Answer>): Promise<Answer> {
  const ended = new AbortController()
  stop.now = () => ended.abort()
  const timer = setTimeout(stop.now, ANSWER_WITHIN_MS)
  try {
    return await read(await fetch(url, {method, signal: ended.signal, cache: 'no-store'}))
  } finally {
    clearTimeout(timer)
  }
}

async function readPlaylist(response: Response): Promise<string> {
  if (!response.ok) throw new Error(`Download failed with status ${response.status}`)
  const text = await response.text()
  if (!/^\s*#EXTM3U/.test(text) || !/^[^#\s]/m.test(text)) throw new NoMedia('The playlist lists nothing')
  return text
}

export const fetchPlaylist = (stop: Stop, url: string): Promise<string> => persist(stop, () => request(stop, url, 'GET', readPlaylist))

/** The server's name for what a file holds now. Nothing when it has none, or answers no such question. */
export const fetchVersion = (stop: Stop, url: string): Promise<string | undefined> =>
  request(stop, url, 'HEAD', ({ok, status, headers}) => {
    if (status > 501) throw new Error(`The server is busy: ${status}`)
    return ok ? (headers.get('ETag') ?? headers.get('Last-Modified') ?? undefined) : undefined
  })

// No text has these bytes. Sound and film of every kind have some of them in their first kilobyte.
const isBinary = (byte: number) => byte < 32 && !'\t\n\f\r\x1b'.includes(String.fromCharCode(byte))

type Wanted = Pick<FileDownload, 'fromUrl' | 'toFile'> & {
  isKey?: boolean
  /** For a file that is too large to begin again each time: asked before each try. */
  findVersion?(): Promise<string | undefined>
}

/** `onProgress` is told the share that has arrived, 0 to 1. */
export const fetchFile = (stop: Stop, {fromUrl, toFile, isKey, findVersion}: Wanted, onProgress: (share: number) => void): Promise<void> =>
  persist(stop, async hasAdvanced => {
    if (!(await files.exists(toFile))) {
      const version = await findVersion?.()
      const note = (done: number, total: number) => {
        hasAdvanced()
        onProgress(total > 0 ? done / total : 0)
      }
      await receive(stop, {fromUrl, toFile, version, onProgress: note})
    }
    // A key is any sixteen bytes.
    if (isKey || (await files.head(toFile)).some(isBinary)) return
    await files.remove(toFile)
    throw new NoMedia('The server sent neither sound nor film')
  })

/** Gives up when nothing arrives any more: a connection that died in a tunnel never says so. */
async function receive(stop: Stop, {onProgress, ...wanted}: FileDownload) {
  let silence: ReturnType<typeof setTimeout> | undefined
  const listen = () => {
    clearTimeout(silence)
    const since = Date.now()
    const stopUnlessAsleep = () => {
      // A timer that comes late slept with the application, while the system went on downloading: news of that is on its way.
      if (hasPassed(ANSWER_WITHIN_MS + WAKING_MS, since)) silence = setTimeout(() => files.stopDownload(jobId), WAKING_MS)
      else files.stopDownload(jobId)
    }
    silence = setTimeout(stopUnlessAsleep, ANSWER_WITHIN_MS)
  }
  const {jobId, promise} = files.download({
    ...wanted,
    onProgress(done, total) {
      listen()
      onProgress?.(done, total)
    },
  })
  stop.now = () => files.stopDownload(jobId)
  listen()
  await promise.finally(() => clearTimeout(silence))
}
