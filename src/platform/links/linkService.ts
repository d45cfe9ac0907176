import {latestOnly} from '#/platform/async/staleResponses'
import type {Off} from '../contract'
import {services} from '../services'
import {connection, request} from '../services/connection'
import {timer} from '../timer/timer'
import type {LinkData, LinkEvent, Links} from './contract'

const OWN_SCHEME = /^brimola(test)?:\/\//

/** The link service adds this parameter to the links that it forwards. */
const REFERRER = '_branch_referrer'

const listeners = new Set<(event: LinkEvent) => void>()
let latest: Promise<LinkEvent> | undefined
let isDelivered = true // false: the link arrived before the first callback was added, as when it starts the application

/** Redirects of a provider's log-in, which handles them itself: they contain the user's credentials. */
const LOGIN_REDIRECT = /^(brimola(test)?:\/\/login\/|com\.googleusercontent\.apps\.)/

export const hasQueryParam = (url: string, name: string): boolean => {
  const pieces = url.split('?')[1]?.split('&') ?? []
  return pieces.some(piece => piece.split('=')[0] === name)
}

/** Short links, links of our own scheme without a host, and links that the service has forwarded. All others are reported by `onUrl`. */
const isBrimolaBranchLink = (url: string) =>
  (connection.address !== '' && url.includes(`${connection.address}/l/`)) || /^brimola(test)?:\/\/\//.test(url) || hasQueryParam(url, REFERRER)

export const leadsHere = (url: string) => OWN_SCHEME.test(url) || isBrimolaBranchLink(url)

/** A newer link makes the previous one stale. */
const linkRequests = latestOnly()

/** Opens a URL from the system if it belongs to the link service, otherwise returns it for `onUrl`. So each link is reported once. */
export function handleSystemUrl(url: string | null): string | null {
  if (!url || LOGIN_REDIRECT.test(url)) return null
  if (isBrimolaBranchLink(url)) {
    void openServiceLink(url)
    return null
  }
  linkRequests.end()
  return url
}

/** A phone that wakes up or leaves a tunnel has no network for a few seconds. Later retries would interrupt the user. */
const RETRY_DELAYS_MS = [1000, 2000, 4000, 8000]

async function readShortLink(code: string, isNewest: () => boolean): Promise<{data: LinkData} | null> {
  const path = `/links/${code}`
  let response = await request(path)
  for (const delay of RETRY_DELAYS_MS) {
    if (response || !isNewest()) break
    await timer.wait(delay)
    response = await request(path)
  }
  return response?.ok ? response.json().catch(() => null) : null
}

/** `link` is a short link, only its code, or a path of the application. */
async function resolve(link: string, isNewest: () => boolean): Promise<LinkEvent> {
  if (OWN_SCHEME.test(link) || link.startsWith('/')) {
    const [path = '', ...query] = link.replace(OWN_SCHEME, '/').replace(/^\/+/, '/').split(/[?&]/)
    const own = query.filter(piece => !piece.startsWith(REFERRER)).join('&')
    return {params: {'+clicked_branch_link': true, $deeplink_path: own ? `${path}?${own}` : path}}
  }
  const [code = ''] = /^[\w-]*/.exec(link.split('/l/').at(-1) ?? '') ?? []
  const response = await readShortLink(code, isNewest)
  return response ? {params: {...response.data, '+clicked_branch_link': true}} : {error: new Error('The link could not be read'), params: {}}
}

export async function openServiceLink(link: string, {isFromApp = false} = {}) {
  const isNewest = linkRequests.begin()
  const resolving = resolve(link, isNewest).then(event => ({...event, isFromApp}))
  latest = resolving
  const event = await resolving
  if (!isNewest()) return
  isDelivered = listeners.size > 0
  for (const listener of [...listeners]) listener(event)
}

export function onLink(cb: (event: LinkEvent) => void): Off {
  const listener = (event: LinkEvent) => cb(event)
  listeners.add(listener)
  if (!isDelivered && latest) {
    isDelivered = true
    void latest.then(event => listeners.has(listener) && listener(event))
  }
  return () => void listeners.delete(listener)
}

export const latestParams = async () => (await latest)?.params ?? {}

export const setRequestMetadata = (key: string, value: string) => services.record('links', 'metadata', key, {value})

export const createShortLink: Links['createShortLink'] = async (id, about, use, data) => {
  const created = await services.post<{url: string}>('/links', {...use, data: {...data, $canonical_identifier: id, ...about}})
  if (!created) throw new Error('No short link could be made')
  return created
}
