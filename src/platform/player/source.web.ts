import {files} from '../files/files'
import type {TrackRequest} from './contract'
import {type HlsLibrary, type HlsStream, isStream, loadHls, openHls, type StreamEvents} from './hlsStream'

/** An address that has been made ready, so that opening it waits for nothing. */
export type Source = {address: string; hls?: HlsLibrary; headers?: Record<string, string>}

export async function prepareSource({url, mime, headers}: Pick<TrackRequest, 'url' | 'mime' | 'headers'>): Promise<Source> {
  const [address, hls] = await Promise.all([files.resolveLocal(url), isStream(url, mime) ? loadHls() : undefined])
  // Media elements send no headers. Only those that prove who is listening are worth a download first.
  const authorised = Object.keys(headers).some(name => name.toLowerCase() === 'authorization')
  return {address, ...(hls?.isSupported() && {hls}), ...(authorised && {headers})}
}

export type OpenSource = {stream?: HlsStream; close(): void}

async function fetchToMemory(address: string, headers: Record<string, string>, signal: AbortSignal): Promise<string> {
  const response = await fetch(address, {headers, signal})
  if (!response.ok) throw new Error(`The stream was refused with status ${response.status}`)
  return URL.createObjectURL(await response.blob())
}

/** Gives the element its media. */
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
