import {liteClient} from 'algoliasearch/lite'
import {ALGOLIA_API_KEY, ALGOLIA_APPLICATION_ID, ALGOLIA_QUERY_SUGGESTIONS_API_KEY, SEARCH_ENDPOINT} from '#/core/env'
import {errorText, error as logError} from '#/core/logger/logger'
import {setAnalyticsCuratedMixQueryID, setAnalyticsEpisodeQueryID, setAnalyticsSeasonQueryID, setAnalyticsSeriesQueryID} from '#/data/analytics/origin'
import {SERIES_TYPE} from '#/data/content/episodeLists'
import {type SearchResultSet, type ServiceResult, transformAlgoliaSearchResults} from './records'

// Client of the hosted search service.

const [, protocol, url] = /^(https?):\/\/(.+?)\/?$/.exec(SEARCH_ENDPOINT) ?? []
const TIMEOUT_MS = 30_000

const options = {
  // Without an endpoint in the environment, the client uses the service's default hosts.
  ...(url && {hosts: [{url, protocol: protocol as 'http' | 'https', accept: 'readWrite' as const}]}),
  // The default timeout of a second is too short for a mobile network, for example on a train.
  timeouts: {connect: TIMEOUT_MS, read: TIMEOUT_MS, write: TIMEOUT_MS},
}

const ALGOLIA_SEARCH_CLIENT = liteClient(ALGOLIA_APPLICATION_ID, ALGOLIA_API_KEY, options)
export const ALGOLIA_INSTANT_SEARCH_CLIENT = liteClient(ALGOLIA_APPLICATION_ID, ALGOLIA_QUERY_SUGGESTIONS_API_KEY, options)

/** Names of the search indices. */
export type SearchIndices = {series?: string; season?: string; episode?: string; curatedmix?: string}

/** Stores the query IDs, so that later analytics events can refer to the search that led to them. */
function storeQueryIds(results: ServiceResult[], {series, season, episode, curatedmix}: SearchIndices) {
  for (const {index, queryID} of results) {
    if (index === series) setAnalyticsSeriesQueryID(queryID)
    else if (index === season) setAnalyticsSeasonQueryID(queryID)
    else if (index === episode) setAnalyticsEpisodeQueryID(queryID)
    else if (index === curatedmix) setAnalyticsCuratedMixQueryID(queryID)
  }
}

type Search = {
  searchTerm: string
  limit?: number
  indices?: SearchIndices
  /** Checked once the response is here. A stale response is ignored. */
  isLatest?: () => boolean
}

/** Searches all four indices in one request. Rejects if the request fails. Returns null if the response is stale or invalid. */
export async function fetchSeriesAndEpisodesSearchAlgolia({
  searchTerm,
  limit = 20,
  indices = {},
  isLatest = () => true,
}: Search): Promise<SearchResultSet | null> {
  const {series = '', season = '', episode = '', curatedmix = ''} = indices
  const shared = {
    query: searchTerm,
    hitsPerPage: limit,
    page: 0,
    clickAnalytics: true,
    filters: `NOT seriesType:"${SERIES_TYPE.PRODUCT_TIE_IN}"`,
    // Matches are not highlighted in the results. Without this, the response would have all texts twice.
    attributesToHighlight: [],
  }
  const requests = [series, season, episode, curatedmix].map(indexName => ({indexName, ...shared}))
  // `search` would return responses cached days ago.
  const {data} = await ALGOLIA_SEARCH_CLIENT.searchWithHTTPInfo({requests})
  const results = data.results as ServiceResult[]
  if (!isLatest()) return null
  storeQueryIds(results, {series, season, episode, curatedmix})
  try {
    return transformAlgoliaSearchResults(results)
  } catch (failure) {
    logError('transformAlgoliaSearchResults failed', {error: errorText(failure)})
    return null
  }
}
