import {vi} from 'vitest'
import {fakeServer} from './fakeWorld'

/** For tests: the catalogue of the fake server, with media that can be fetched. */
export function fakeHost() {
  const server = fakeServer()
  for (const episode of server.episodes) {
    episode.media = [{url: {url: `https://host.example/${episode.id}.mp3`}}]
    episode.mediaPlus = [{url: {url: `https://host.example/plus/${episode.id}.mp3`}}]
  }
  const host = {
    /** Media that were asked for. */
    fetched: [] as string[],
    /** No media arrive for now. */
    isSlow: false,
  }
  const answer = globalThis.fetch
  vi.stubGlobal('fetch', async (url: string, options: RequestInit) => {
    if (url.endsWith('refused.mp3')) return new Response('', {status: 403})
    if (!url.startsWith('https://host.example/')) return answer(url, options)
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
