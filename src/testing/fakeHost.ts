import {vi} from 'vitest'
import {fakeServer} from './fakeWorld'

/** The fake server, and a host for its media files. */
export function fakeHost() {
  const server = fakeServer()
  for (const episode of server.episodes) {
    episode.media = [{url: {url: `https://host.example/${episode.id}.mp3`}}]
    episode.mediaPlus = [{url: {url: `https://host.example/plus/${episode.id}.mp3`}}]
  }
  const host = {
    /** Paths of the requested media files */
    fetched: [] as string[],
    /** Delays all media files while true. */
    isSlow: false,
  }
  const fetchFromServer = globalThis.fetch
  vi.stubGlobal('fetch', async (url: string, options: RequestInit) => {
    if (url.endsWith('refused.mp3')) return new Response('', {status: 403})
    if (!url.startsWith('https://host.example/')) return fetchFromServer(url, options)
    if (options?.method === 'HEAD') return new Response()
    host.fetched.push(url.replace('https://host.example/', ''))
    while (host.isSlow) {
      options?.signal?.throwIfAborted()
      await new Promise(resolve => setTimeout(resolve, 1))
    }
    return new Response(`\0sound of ${url}`)
  })
  return Object.assign(server, {host})
}
