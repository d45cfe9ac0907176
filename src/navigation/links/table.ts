import {page} from '#/core/config/links'
import {debug, trace} from '#/core/logger/logger'
import {decode, htmlToLine} from '#/core/text'
import {getSeriesImage} from '#/data/content/artwork'
import type {Episode, Series} from '#/data/content/records'
import {
  type AlexaLinkParams,
  type EpisodeRouteParams,
  type SCREEN_AUTH,
  SCREEN_AUTH_SIGNUP,
  SCREEN_SIGNUP_NAME,
  type ScreenParams,
  SEARCH_TAB_EPISODES,
  SEARCH_TAB_SHOWS,
  type SearchParams,
  type ShowRouteParams,
  TAB_CURATED_MIXES,
  TAB_EPISODES,
  TAB_EXTRAS,
} from '#/data/screens'

export const DEEPLINK_ROUTES = {
  AUTH: 'Auth',
  HOME: 'Home',
  LIBRARY: 'Library',
  SHOW: 'Show',
  EPISODE: 'Episode',
  PLAYER: 'Player',
  RATE_THE_APP: 'RateTheApp',
  LISTENING_STATS: 'ListeningStats',
  ALEXA: 'Alexa',
  SEARCH: 'Search',
  COLLECTION: 'Collection',
} as const

/** The parameters of each route. Routes that open a screen use the screen's own parameters. */
type LinkParams = {
  [DEEPLINK_ROUTES.AUTH]: Extract<ScreenParams[typeof SCREEN_AUTH], object>
  [DEEPLINK_ROUTES.HOME]: {selectedWordmarkValue?: string; options?: string}
  [DEEPLINK_ROUTES.LIBRARY]: {tab: string}
  [DEEPLINK_ROUTES.SHOW]: ShowRouteParams
  [DEEPLINK_ROUTES.EPISODE]: EpisodeRouteParams
  [DEEPLINK_ROUTES.PLAYER]: {episodeID: string}
  [DEEPLINK_ROUTES.RATE_THE_APP]: undefined
  [DEEPLINK_ROUTES.LISTENING_STATS]: undefined
  [DEEPLINK_ROUTES.ALEXA]: AlexaLinkParams
  [DEEPLINK_ROUTES.SEARCH]: SearchParams
  [DEEPLINK_ROUTES.COLLECTION]: {collectionID: string}
}
type DeeplinkRoute = keyof LinkParams

/** `uri` is the fragment that identifies the route. `navProps` are constant, or computed from the text after the fragment and the whole path. */
type DeeplinkConfig<Route extends DeeplinkRoute = DeeplinkRoute> = {
  [One in Route]: {uri: string; route: One; navProps?: LinkParams[One] | ((value: string, path: string) => LinkParams[One])}
}[Route]
export type ParsedDeeplink<Route extends DeeplinkRoute = DeeplinkRoute> = {[One in Route]: {route: One; navProps?: LinkParams[One]; mode?: string}}[Route]

// The first entry whose fragment occurs in the path applies.
const deeplinkMapping: readonly DeeplinkConfig[] = [
  {uri: '/search/', route: DEEPLINK_ROUTES.SEARCH, navProps: searchParameters},
  {uri: '/shows/', route: DEEPLINK_ROUTES.SHOW, navProps: (value, path) => ({seriesID: null, slug: before(value, '/'), ...tabParameters(path)})},
  {uri: '/series/', route: DEEPLINK_ROUTES.SHOW, navProps: (value, path) => ({seriesID: Number(before(value, '/')), ...tabParameters(path)})},
  {uri: '/season/', route: DEEPLINK_ROUTES.SHOW, navProps: value => ({seriesID: before(value, '-'), selectedSeason: before(value, '/')})},
  {uri: '/episodes/', route: DEEPLINK_ROUTES.EPISODE, navProps: (episodeID, path) => ({...commonParameters(path), episodeID})},
  {uri: '/player/', route: DEEPLINK_ROUTES.PLAYER, navProps: (episodeID, path) => ({...commonParameters(path), episodeID})},
  {uri: '/collection/', route: DEEPLINK_ROUTES.COLLECTION, navProps: collectionID => ({collectionID})},
  {uri: '/rate-the-app', route: DEEPLINK_ROUTES.RATE_THE_APP},
  {uri: '/stats', route: DEEPLINK_ROUTES.LISTENING_STATS},
  {uri: '/home/', route: DEEPLINK_ROUTES.HOME, navProps: (selectedWordmarkValue, path) => ({...commonParameters(path), selectedWordmarkValue})},
  {uri: '/create-account', route: DEEPLINK_ROUTES.AUTH, navProps: {screen: SCREEN_AUTH_SIGNUP, params: {screen: SCREEN_SIGNUP_NAME}}},
  {uri: '/my-library', route: DEEPLINK_ROUTES.LIBRARY, navProps: (tab, path) => ({...commonParameters(path), tab})},
  {uri: '/authorize', route: DEEPLINK_ROUTES.ALEXA},
  {uri: 'notification.click', route: DEEPLINK_ROUTES.PLAYER},
]
/** Every other path opens Home. */
const anyPath: DeeplinkConfig = {uri: '/', route: DEEPLINK_ROUTES.HOME, navProps: (options, path) => ({...commonParameters(path), options})}

const SHARED_IMAGE_WIDTH = 900

const deeplinkMatches = (path: string, uri: string) => path.includes(uri)
export const getDeeplinkConfig = (path: string) => [...deeplinkMapping, anyPath].find(({uri}) => deeplinkMatches(path, uri))

/** Returns the query parameters without decoding them. */
const extractUrlParams = (text: string): Record<string, string> =>
  Object.fromEntries([...text.matchAll(/[?&]([^=#]+)=([^&#]*)/g)].map(([, name = '', value = '']) => [name, value]))

const before = (text: string, separator: string) => text.split(separator, 1)[0] ?? ''
const afterFirst = (text: string, separator: string) => text.split(separator)[1] ?? ''

function decoded(path: string): string | null {
  try {
    return decodeURI(path)
  } catch {
    // Invalid escape sequence
    return null
  }
}

export function parseDeeplinkPath({deeplinkPath = '', deeplinkConfig}: {deeplinkPath?: string; deeplinkConfig?: DeeplinkConfig}): ParsedDeeplink | null {
  const path = decoded(deeplinkPath)
  if (path === null || !deeplinkConfig || !deeplinkMatches(path, deeplinkConfig.uri)) return null
  return parse(path, deeplinkConfig)
}

/** The home page that a link selects, if it names one. */
export const getHomeOfLink = (link: ParsedDeeplink | null): string | undefined =>
  (link?.route === DEEPLINK_ROUTES.HOME && link.navProps?.selectedWordmarkValue) || link?.mode

function parse<Route extends DeeplinkRoute>(path: string, {uri, route, navProps}: DeeplinkConfig<Route>): ParsedDeeplink<Route> {
  const tail = path.slice(path.lastIndexOf(uri) + uri.length)
  const value = before(before(before(tail, '?'), '/extras'), '/curatedmix').replace(/\/$/, '')
  debug('parseDeeplinkPath', {uri, navRoute: route, navPropValue: value})

  const {mode} = extractUrlParams(path)
  const result: ParsedDeeplink<Route> = mode === undefined ? {route} : {route, mode}
  if (typeof navProps !== 'function') return navProps ? {...result, navProps} : result
  return value ? {...result, navProps: navProps(value, path)} : result
}

function searchParameters(value: string): SearchParams {
  if (value.includes('shows/')) return {searchparams: afterFirst(value, 'shows/'), defaultTabIndex: SEARCH_TAB_SHOWS}
  if (value.includes('episodes/')) return {searchparams: afterFirst(value, 'episodes/'), defaultTabIndex: SEARCH_TAB_EPISODES}
  return {searchparams: value, defaultTabIndex: SEARCH_TAB_SHOWS}
}

function tabParameters(path: string): Pick<ShowRouteParams, 'defaultTabIndex' | 'curatedMixId'> {
  if (path.includes('/extras')) return {defaultTabIndex: TAB_EXTRAS}
  if (!path.includes('/curatedmix')) return {defaultTabIndex: TAB_EPISODES}
  const mix = path.includes('curatedmix/') ? {curatedMixId: before(afterFirst(path, 'curatedmix/'), '?')} : {}
  return {defaultTabIndex: TAB_CURATED_MIXES, ...mix}
}

const commonParameters = (path: string) => ({seriesID: null, ...tabParameters(path)})

/** Returns the path of a link with the app's own URL scheme: "/shows/x" for "scheme://shows/x". */
export const parseNonBranchLink = (url = ''): string | undefined => url.split(':/')[1]

/** The stored home page must not replace the one that a link has selected. */
export function shouldDisableRehydration(config?: DeeplinkConfig): boolean {
  if (config?.route !== DEEPLINK_ROUTES.HOME) return false
  trace('Home type deeplink, disabling wordmark rehydration')
  return true
}

export function parseDeeplinkDataToShare({episode, series}: {episode?: Episode | null; series?: Series | null}) {
  const shared = episode ?? series
  const show = episode ? episode.series : series
  const title = decode(shared?.title)
  const slug = show?.slug ?? ''
  const contentDescription = htmlToLine((episode?.descriptionPlus || shared?.description) ?? '')
  const image = shared ? getSeriesImage({series: show, width: SHARED_IMAGE_WIDTH}) : undefined
  const showPage = shared ? page(`shows/${slug}`) : ''
  return {
    id: shared?.id,
    title,
    contentDescription,
    deeplinkPath: episode ? `/player/${encodeURIComponent(episode.id)}` : series ? `/shows/${slug}` : undefined,
    desktopUrl: episode ? `${showPage}?episodeSlug=${episode.slug ?? ''}` : showPage,
    ogTitle: episode && show?.title ? `${decode(show.title)} - ${title}` : title,
    ogDescription: contentDescription,
    ogImageUrl: image && typeof image === 'object' && 'uri' in image ? image.uri : '',
  }
}
