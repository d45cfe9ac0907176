import type {Off} from '../contract'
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

/** Repeats a step until it succeeds. Without a network it waits for one; what keeps failing with one has failed. */
async function persist<Result>(stop: Stop, step: (onProgress: () => void) => Promise<Result>): Promise<Result> {
  let failures = 0
  for (;;) {
    if (stop.isRequested) throw new Error('Download stopped')
    try {
      return await step(() => {
        failures = 0
      })
    } catch (failure) {
      failures++
      if (stop.isRequested || isRefusal(failure) || isFull(failure) || failures === TRIES) throw failure
    }
    await untilOnline(stop)
    if (!stop.isRequested) await pause(stop, FIRST_PAUSE_MS * 2 ** (failures - 1))
  }
}

export const fetchText = (stop: Stop, url: string): Promise<string> =>
  persist(stop, async () => {
    const ended = new AbortController()
    stop.now = () => ended.abort()
    const timer = setTimeout(stop.now, ANSWER_WITHIN_MS)
    try {
      const response = await fetch(url, {signal: ended.signal})
      if (!response.ok) throw new Error(`Download failed with status ${response.status}`)
      return await response.text()
    } finally {
      clearTimeout(timer)
    }
  })

/** Goes on where the last try stopped. `onProgress` is told the share that has arrived, 0 to 1. */
export const fetchFile = (stop: Stop, fromUrl: string, toFile: string, onProgress: (share: number) => void): Promise<void> =>
  persist(stop, async hasAdvanced => {
    if (await files.exists(toFile)) return
    let silence: ReturnType<typeof setTimeout> | undefined
    // A connection that died in a tunnel never says so.
    const listen = () => {
      clearTimeout(silence)
      const until = Date.now() + ANSWER_WITHIN_MS
      const stopUnlessAsleep = () => {
        // A timer that comes late slept with the application, while the system went on downloading: news of that is on its way.
        if (Date.now() < until + WAKING_MS) files.stopDownload(jobId)
        else silence = setTimeout(() => files.stopDownload(jobId), WAKING_MS)
      }
      silence = setTimeout(stopUnlessAsleep, ANSWER_WITHIN_MS)
    }
    const {jobId, promise} = files.download({
      fromUrl,
      toFile,
      onProgress(done, total) {
        hasAdvanced()
        listen()
        onProgress(total > 0 ? done / total : 0)
      },
    })
    stop.now = () => files.stopDownload(jobId)
    listen()
    await promise.finally(() => clearTimeout(silence))
  })
