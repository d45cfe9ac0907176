import {latestOnly} from '#/platform/async/staleResponses'
import type {Off} from '../contract'
import {services} from '../services'
import {connection, request} from '../services/connection'
import {timer} from '../timer/timer'
import type {LinkData, LinkEvent, Links} from './contract'

const OWN_SCHEME = /^brimola(test)?:\/\//

/** The service adds it to the links that it passes on. */
const REFERRER = '_branch_referrer'

const listeners = new Set<(event: LinkEvent) => void>()
let latest: Promise<LinkEvent> | undefined
let heard = true // a link that starts the application is older than its first listener

/** Answers of a provider's log-in, which waits for them itself: they carry what signs a listener in. */
const LOGIN_ANSWER = /^(brimola(test)?:\/\/login\/|com\.googleusercontent\.apps\.)/

export const hasQueryParam = (url: string, name: string): boolean => {
  const pieces = url.split('?')[1]?.split('&') ?? []
  return pieces.some(piece => piece.split('=')[0] === name)
}

/** Short links, links of our own scheme without a host, and what the service has passed on. All others are the system's to report. */
export const isServiceLink = (url: string) =>
  (connection.address !== '' && url.includes(`${connection.address}/l/`)) || /^brimola(test)?:\/\/\//.test(url) || hasQueryParam(url, REFERRER)

export const leadsHere = (url: string) => OWN_SCHEME.test(url) || isServiceLink(url)

/** Who presses another link no longer waits for the one before. */
const opened = latestOnly()

/** What the system hands in. A link has one reporter: what is not the link service's comes back, for those who listen to the system. */
export function sortOut(url: string | null): string | null {
  if (!url || LOGIN_ANSWER.test(url)) return null
  if (isServiceLink(url)) {
    void openServiceLink(url)
    return null
  }
  opened.end()
  return url
}

/** A phone that has just been woken, or leaves a tunnel, has no network for some moments. Later the listener is elsewhere. */
const PAUSES_MS = [1000, 2000, 4000, 8000]

async function readShortLink(code: string, isNewest: () => boolean): Promise<{data: LinkData} | null> {
  const path = `/links/${code}`
  let response = await request(path)
  for (const pause of PAUSES_MS) {
    if (response || !isNewest()) break
    await timer.wait(pause)
    response = await request(path)
  }
  return response?.ok ? response.json().catch(() => null) : null
}

/** `link` is a short link, its code alone, or a path of the application. */
async function resolve(link: string, isNewest: () => boolean): Promise<LinkEvent> {
  if (OWN_SCHEME.test(link) || link.startsWith('/')) {
    const [path = '', ...query] = link.replace(OWN_SCHEME, '/').replace(/^\/+/, '/').split(/[?&]/)
    const own = query.filter(piece => !piece.startsWith(REFERRER)).join('&')
    return {params: {'+clicked_branch_link': true, $deeplink_path: own ? `${path}?${own}` : path}}
  }
  const [code = ''] = /^[\w-]*/.exec(link.split('/l/').at(-1) ?? '') ?? []
  const found = await readShortLink(code, isNewest)
  return found ? {params: {...found.data, '+clicked_branch_link': true}} : {error: new Error('The link could not be read'), params: {}}
}

export async function openServiceLink(link: string, {isFromApp = false} = {}) {
  const isNewest = opened.begin()
  const resolving = resolve(link, isNewest).then(event => ({...event, isFromApp}))
  latest = resolving
  const event = await resolving
  if (!isNewest()) return
  heard = listeners.size > 0
  for (const listener of [...listeners]) listener(event)
}

export function onLink(cb: (event: LinkEvent) => void): Off {
  const listener = (event: LinkEvent) => cb(event)
  listeners.add(listener)
  if (!heard && latest) {
    heard = true
    void latest.then(event => listeners.has(listener) && listener(event))
  }
  return () => void listeners.delete(listener)
}

export const latestParams = async () => (await latest)?.params ?? {}

export const setRequestMetadata = (key: string, value: string) => services.record('links', 'metadata', key, {value})

export const createShortLink: Links['createShortLink'] = async (id, about, use, data) => {
  const made = await services.post<{url: string}>('/links', {...use, data: {...data, $canonical_identifier: id, ...about}})
  if (!made) throw new Error('No short link could be made')
  return made
}
