import {files} from '../files/files'
import type {TrackRequest} from './contract'
import {type HlsLibrary, type HlsStream, isStream, loadHls, openHls, type StreamEvents} from './hlsStream'

/** A URL that was resolved in advance, so that it can be opened synchronously. */
export type Source = {address: string; hls?: HlsLibrary; headers?: Record<string, string>}

export async function prepareSource({url, mime, headers}: Pick<TrackRequest, 'url' | 'mime' | 'headers'>): Promise<Source> {
  const [address, hls] = await Promise.all([files.resolveLocal(url), isStream(url, mime) ? loadHls() : undefined])
  // Media elements can't send headers. Only for an Authorization header it is worth fetching the whole file first.
  const needsAuthorization = Object.keys(headers).some(name => name.toLowerCase() === 'authorization')
  return {address, ...(hls?.isSupported() && {hls}), ...(needsAuthorization && {headers})}
}

export type OpenSource = {stream?: HlsStream; close(): void}

async function fetchToMemory(address: string, headers: Record<string, string>, signal: AbortSignal): Promise<string> {
  const response = await fetch(address, {headers, signal})
  if (!response.ok) throw new Error(`The stream was refused with status ${response.status}`)
  return URL.createObjectURL(await response.blob())
}

/** Loads the source into the element. */
export function openSource(element: HTMLMediaElement, source: Source, startSeconds: number, events: StreamEvents): OpenSource {
  const {address, hls, headers} = source
  const open = (from: string) => {
    element.src = from
    if (startSeconds > 0) element.currentTime = startSeconds
    events.onOpen()
  }
  if (hls) {
    const stream = openHls(hls, element, address, startSeconds, events)
    return {stream, close: stream.close}
  }
  if (!headers) {
    open(address)
    return {close: () => undefined}
  }
  const closed = new AbortController()
  let fetched: string | undefined
  fetchToMemory(address, headers, closed.signal).then(
    inMemory => {
      fetched = inMemory
      if (closed.signal.aborted) URL.revokeObjectURL(inMemory)
      else open(inMemory)
    },
    failure => closed.signal.aborted || events.onError(String(failure)),
  )
  return {
    close() {
      closed.abort()
      if (fetched) URL.revokeObjectURL(fetched)
    },
  }
}
