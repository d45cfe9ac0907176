import {ENV_NAME} from '#/core/env'
import {TAB_SEARCH, type TabName} from '#/data/screens'
import {moduleState} from '#/data/session/signOutHooks'
import {EVENTS} from './events'

// Where the user has navigated from. Stored until sign-out, and added to each event, where it overrides the event's own properties.

export const QUERY_ID_TYPE = {EPISODE: 'EPISODE', SERIES: 'SERIES', SEASON: 'SEASON', CURATEDMIX: 'CURATEDMIX'} as const
export type QueryIdType = keyof typeof QUERY_ID_TYPE

type SearchResultType = 'series' | 'season' | 'curatedmix'
type Id = string | null | undefined

type AnalyticsState = {
  queryIds: Partial<Record<QueryIdType, Id>>
  homescreenName?: Id
  currentTab: TabName | null
  navigatedToShowPageFrom?: SearchResultType
}
const state = moduleState('user', (): AnalyticsState => ({queryIds: {}, currentTab: null}))

/** Events of the show page. In the search tab they get the query id of the search. */
const SHOW_QUERY_ID_EVENTS: string[] = [
  EVENTS.SHOW_EPISODE_DETAILS,
  EVENTS.SHOW_EPISODES,
  EVENTS.SHOW_EXTRAS,
  EVENTS.SHOW_INFO,
  EVENTS.SHOW_LOADED,
  EVENTS.SHOW_SEASON_DRAWER_CLOSE,
  EVENTS.SHOW_SEASON_DRAWER_OPEN,
  EVENTS.SHOW_SEASON_DRAWER_SELECT,
  EVENTS.SHOW_CURATEDMIX,
  EVENTS.SHOW_CURATEDMIX_DRAWER_CLOSE,
  EVENTS.SHOW_CURATEDMIX_DRAWER_OPEN,
  EVENTS.SHOW_CURATEDMIX_DRAWER_SELECT,
]

export function setAnalyticsHomescreenName(name?: string | null) {
  state.value.homescreenName = name
}

export function setAnalyticsSeriesQueryID(queryId: Id) {
  state.value.queryIds.SERIES = queryId
}

export function setAnalyticsSeasonQueryID(queryId: Id) {
  state.value.queryIds.SEASON = queryId
}

export function setAnalyticsEpisodeQueryID(queryId: Id) {
  state.value.queryIds.EPISODE = queryId
}

export function setAnalyticsCuratedMixQueryID(queryId: Id) {
  state.value.queryIds.CURATEDMIX = queryId
}

export function setAnalyticsCurrentTab(tab: TabName) {
  state.value.currentTab = tab
}

export const getAnalyticsCurrentTab = (): TabName | null => state.value.currentTab

export function setAnalyticsNavigatedToShowPageFrom(itemType?: SearchResultType) {
  state.value.navigatedToShowPageFrom = itemType
}

function getQueryId(eventName: string, queryIdType?: QueryIdType): Id | Id[] {
  const {queryIds, currentTab, navigatedToShowPageFrom} = state.value
  if (queryIdType) return queryIds[queryIdType]
  if (SHOW_QUERY_ID_EVENTS.includes(eventName) && currentTab === TAB_SEARCH) return navigatedToShowPageFrom === 'series' ? queryIds.SERIES : queryIds.SEASON
  if (eventName === EVENTS.SEARCH_RESULTS) return [queryIds.SERIES, queryIds.SEASON, queryIds.EPISODE]
  return undefined
}

export function getDefaultProps(eventName: string, queryIdType?: QueryIdType): Record<string, unknown> {
  const isTestEnvironment = ENV_NAME === 'DEV' || ENV_NAME === 'STAGE'
  return {query_id: getQueryId(eventName, queryIdType), homescreen_name: state.value.homescreenName, ...(isTestEnvironment && {environment: ENV_NAME})}
}
