import {useEffect, useEffectEvent, useMemo, useState} from 'react'
import {shallowEqual} from 'react-redux'
import {FILTER, Filter, getFilteredEpisodes, SORT, SORT_NEW_TO_OLD, type SortSettings} from '#/data/content/episodeLists'
import type {CuratedMix, Episode, Season} from '#/data/content/records'
import type {Variables} from '#/data/graphql/document'
import {useLiveQuery} from '#/data/graphql/useLiveQuery'
import {useAppSelector} from '#/data/store/hooks'
import {useIsEntitled} from '#/data/store/useIsEntitled'
import {ifStillMounted} from '#/platform/async/staleResponses'
import {useNextPage} from './pages'
import {getLocalProgress, getNewestProgress, type PlacesById} from './progress'
import {buildRows, type EpisodeRow, type PreparedEpisode, prepareEpisodes} from './rows'

/** The query of a list. Its functions must be stable, or the list reloads on each render. */
export type EpisodeSource<Data> = {
  query: string
  queryVariables: Variables
  skipQuery?: boolean
  /** Pass a sort direction to the query, with the values `sortAsc` and `sortDesc`. */
  useSort?: boolean
  sortAsc?: string
  sortDesc?: string
  queryParseFunction(data: Data): Episode[] | null | undefined
  /** Returns the variables of the next page, or null after the last one. Without this function the list has only one page. */
  fetchMoreVariables?(data: Data, episodes: readonly Episode[]): Variables | null
}

export type EpisodeListOptions<Data> = EpisodeSource<Data> & {
  seriesID: string
  currentSortFilter: SortSettings
  fontScale: number
  /** Undefined while it loads: no rows are shown until then. */
  listeningHistoryCloud?: PlacesById
  isCuratedMix?: boolean
  isSerialized?: boolean
  hasSeasons?: boolean
  /** In a playlist, the curated mix. */
  selectedSeason?: Season | CuratedMix | null
  episodeCountFull?: number | null
  episodeCountBonus?: number | null
}

const NO_ROWS: EpisodeRow[] = []

/** Fetches a list of a show's episodes with their progress, and sorts, filters and paginates it. */
export function useEpisodeList<Data>({seriesID, currentSortFilter, selectedSeason, fontScale, isCuratedMix, isSerialized, ...o}: EpisodeListOptions<Data>) {
  const isEntitled = useIsEntitled()
  const {[SORT]: sortBy, [FILTER]: currentFilter} = (currentSortFilter[seriesID] ?? {}) as {[SORT]?: string; [FILTER]?: string}
  const seasonID = selectedSeason?.id
  const {listeningHistoryCloud, queryParseFunction, fetchMoreVariables, sortAsc = 'asc', sortDesc = 'desc'} = o

  // ---- Response

  const variables = o.useSort ? {...o.queryVariables, sortDirection: sortBy === SORT_NEW_TO_OLD ? sortDesc : sortAsc} : o.queryVariables
  const query = useLiveQuery<Data>(o.query, {variables, skip: o.skipQuery})
  const hasList = Boolean(query.data && queryParseFunction(query.data))
  const response = hasList && !o.skipQuery ? query.data : undefined
  const hasFailed = Boolean(query.error || (query.data && !hasList))
  // While the query with another sort direction loads, keep the previous data. Offline, there will be no response.
  const [latestData, setLatestData] = useState(response)
  if (response && response !== latestData) setLatestData(response)
  const currentData = response ?? latestData
  const received = useMemo(() => {
    if (currentData) return queryParseFunction(currentData) ?? []
    return hasFailed ? [] : undefined
  }, [currentData, hasFailed, queryParseFunction])

  // ---- Rows

  const isForDownloads = currentFilter === Filter.FILTER_DOWNLOADS
  const downloadedEpisodes = useAppSelector(state => (isForDownloads ? state.downloads.downloadedEpisodes : undefined))
  const preparation = useMemo(() => {
    const downloads = downloadedEpisodes && getFilteredEpisodes({downloadedEpisodes, currentFilter, seriesID, seasonID})
    // Downloads are shown without waiting for the server.
    return received || downloads?.length ? {received: received ?? [], downloads, isEntitled, fontScale, isCuratedMix} : undefined
  }, [received, downloadedEpisodes, currentFilter, seriesID, seasonID, isEntitled, fontScale, isCuratedMix])

  const [prepared, setPrepared] = useState<{of: typeof preparation; episodes: PreparedEpisode[]; downloads?: PreparedEpisode[]}>()
  useEffect(() => {
    if (!preparation) return
    const {received: all, downloads, ...titleOptions} = preparation
    const preparing = Promise.all([prepareEpisodes({episodes: all, ...titleOptions}), downloads && prepareEpisodes({episodes: downloads, ...titleOptions})])
    return ifStillMounted(preparing, ([episodes, stored]) => setPrepared({of: preparation, episodes, downloads: stored}))
  }, [preparation])

  const localProgress = useAppSelector(state => getLocalProgress(state.episodeList.episodes), shallowEqual)

  const progress = useMemo(
    () => listeningHistoryCloud && getNewestProgress({cloud: listeningHistoryCloud, local: localProgress, episodes: received}),
    [listeningHistoryCloud, localProgress, received],
  )

  const source = isForDownloads ? prepared?.downloads : prepared?.episodes
  const rows = useMemo(
    () => source && progress && buildRows({episodes: source, progress, currentFilter, sortBy, isSerialized, isCuratedMix, fontScale}),
    [source, progress, currentFilter, sortBy, isSerialized, isCuratedMix, fontScale],
  )

  // ---- Pagination

  const counts = o.hasSeasons ? (selectedSeason as Season | undefined) : o
  const expectedCount = Number(counts?.episodeCountFull ?? Number.NaN) + Number(counts?.episodeCountBonus ?? Number.NaN)
  const next = response && received ? fetchMoreVariables?.(response, received) : undefined
  const {fetchMore, hasFetchedAllEpisodes, status} = useNextPage({query, hasFirstPage: Boolean(response), received, next, expectedCount})

  const isUpToDate = Boolean(preparation && prepared?.of === preparation && rows && (response || hasFailed || isForDownloads))
  const hasMore = Boolean(fetchMoreVariables) && !hasFetchedAllEpisodes && !hasFailed && !isForDownloads
  // The filter hides all loaded episodes, but later pages may have matches: keep loading.
  const isLoadingMatches = isUpToDate && rows?.length === 0 && hasMore && status !== 'failed'
  const loadNextPage = useEffectEvent(fetchMore)
  const shouldLoadMatches = isLoadingMatches && !query.loading && status === undefined
  useEffect(() => {
    if (shouldLoadMatches) void loadNextPage()
  }, [shouldLoadMatches])

  return {
    fetchMore,
    sortedAndFilteredEpisodes: rows ?? NO_ROWS,
    /** All loaded episodes, unfiltered. Undefined while loading, or if that has failed. */
    episodes: currentData && prepared?.episodes,
    progress,
    isLoadingEpisodeList: !o.skipQuery && (!isUpToDate || isLoadingMatches || status === 'loading'),
    currentFilter,
    hasFetchedAllEpisodes,
    /** The query has failed and there is nothing to show. False if the list is only empty because of the filter. */
    hasFailed: hasFailed && rows?.length === 0 && !(currentData && (hasFetchedAllEpisodes || isForDownloads)),
  }
}
