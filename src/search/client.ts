import {liteClient} from 'algoliasearch/lite'
import {ALGOLIA_API_KEY, ALGOLIA_APPLICATION_ID, ALGOLIA_QUERY_SUGGESTIONS_API_KEY, SEARCH_ENDPOINT} from '#/core/env'
import {errorText, error as logError} from '#/core/logger/logger'
import {setAnalyticsCuratedMixQueryID, setAnalyticsEpisodeQueryID, setAnalyticsSeasonQueryID, setAnalyticsSeriesQueryID} from '#/data/analytics/origin'
import {SERIES_TYPE} from '#/data/content/episodeLists'
import {type SearchResultSet, type ServiceResult, transformAlgoliaSearchResults} from './records'

// The hosted search service.

const [, protocol, url] = /^(https?):\/\/(.+?)\/?$/.exec(SEARCH_ENDPOINT) ?? []
const SLOW_NETWORK_MS = 30_000

const options = {
  // Without an address of ours the client knows the service's own.
  ...(url && {hosts: [{url, protocol: protocol as 'http' | 'https', accept: 'readWrite' as const}]}),
  // The client would give up after a second, which a train often takes.
  timeouts: {connect: SLOW_NETWORK_MS, read: SLOW_NETWORK_MS, write: SLOW_NETWORK_MS},
}

const ALGOLIA_SEARCH_CLIENT = liteClient(ALGOLIA_APPLICATION_ID, ALGOLIA_API_KEY, options)
export const ALGOLIA_INSTANT_SEARCH_CLIENT = liteClient(ALGOLIA_APPLICATION_ID, ALGOLIA_QUERY_SUGGESTIONS_API_KEY, options)

/** Names of the service's indices. */
export type SearchIndices = {series?: string; season?: string; episode?: string; curatedmix?: string}

/** Lets later events name the search that led to them. */
function rememberQueryIds(results: ServiceResult[], {series, season, episode, curatedmix}: SearchIndices) {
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
  /** Asked when the answer is here. One that nobody waits for any more leaves no trace. */
  isWanted?: () => boolean
}

/** One request for all four kinds. Rejects when the service fails; null: its answer makes no sense. */
export async function fetchSeriesAndEpisodesSearchAlgolia({
  searchTerm,
  limit = 20,
  indices = {},
  isWanted = () => true,
}: Search): Promise<SearchResultSet | null> {
  const {series = '', season = '', episode = '', curatedmix = ''} = indices
  const shared = {
    query: searchTerm,
    hitsPerPage: limit,
    page: 0,
    clickAnalytics: true,
    filters: `NOT seriesType:"${SERIES_TYPE.PRODUCT_TIE_IN}"`,
    // Results show no matches, and all texts would come twice.
    attributesToHighlight: [],
  }
  const requests = [series, season, episode, curatedmix].map(indexName => ({indexName, ...shared}))
  // The plain `search` would repeat the answers of days ago.
  const {data} = await ALGOLIA_SEARCH_CLIENT.searchWithHTTPInfo({requests})
  const results = data.results as ServiceResult[]
  if (!isWanted()) return null
  rememberQueryIds(results, {series, season, episode, curatedmix})
  try {
    return transformAlgoliaSearchResults(results)
  } catch (failure) {
    logError('transformAlgoliaSearchResults failed', {error: errorText(failure)})
    return null
  }
}
