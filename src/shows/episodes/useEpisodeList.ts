import {useEffect, useEffectEvent, useMemo, useState} from 'react'
import {shallowEqual} from 'react-redux'
import {useRefetchOnReturn} from '#/core/hooks/useRefetchOnReturn'
import {errorText, warn} from '#/core/logger/logger'
import {FILTER, Filter, getFilteredEpisodes, SORT, SORT_NEW_TO_OLD, type SortSettings} from '#/data/content/episodeLists'
import type {CuratedMix, Episode, Season} from '#/data/content/records'
import type {Variables} from '#/data/graphql/document'
import {useLiveQuery} from '#/data/graphql/useLiveQuery'
import {useAppSelector} from '#/data/store/hooks'
import {useIsEntitled} from '#/data/store/useIsEntitled'
import {ifStillMounted} from '#/platform/async/staleResponses'
import {getLocalProgress, getNewestProgress, type PlacesById} from './progress'
import {buildRows, type EpisodeRow, type PreparedEpisode, prepareEpisodes} from './rows'

/** Where a list's episodes come from. Its functions must keep their identity. */
export type EpisodeSource<Data> = {
  query: string
  queryVariables: Variables
  skipQuery?: boolean
  /** The query takes a sort direction, under these names. */
  useSort?: boolean
  sortAsc?: string
  sortDesc?: string
  queryParseFunction(data: Data): Episode[] | null | undefined
  /** What asks for the page after the last one; null when that was the end. A list without this has one page. */
  fetchMoreVariables?(data: Data, episodes: readonly Episode[]): Variables | null
}

export type EpisodeListOptions<Data> = EpisodeSource<Data> & {
  seriesID: string
  currentSortFilter: SortSettings
  fontScale: number
  /** Undefined until it is known: rows wait for it. */
  listeningHistoryCloud?: PlacesById
  isCuratedMix?: boolean
  isSerialized?: boolean
  hasSeasons?: boolean
  /** In a curated-mix list the mix. */
  selectedSeason?: Season | CuratedMix | null
  episodeCountFull?: number | null
  episodeCountBonus?: number | null
}

/** How it stands with the page after these episodes. It says nothing about any other list. */
type NextPage = {after: readonly Episode[]; is: 'asked for' | 'refused' | 'empty'}

const NO_ROWS: EpisodeRow[] = []

/** A list of a show's episodes as the listener wants it, with their progress. It lives as long as the view that shows it. */
export function useEpisodeList<Data>({seriesID, currentSortFilter, selectedSeason, fontScale, isCuratedMix, isSerialized, ...o}: EpisodeListOptions<Data>) {
  const isEntitled = useIsEntitled()
  const {[SORT]: sortBy, [FILTER]: currentFilter} = (currentSortFilter[seriesID] ?? {}) as {[SORT]?: string; [FILTER]?: string}
  const seasonID = selectedSeason?.id
  const {listeningHistoryCloud, queryParseFunction, fetchMoreVariables, sortAsc = 'asc', sortDesc = 'desc'} = o

  // ---- What the server has sent

  const variables = o.useSort ? {...o.queryVariables, sortDirection: sortBy === SORT_NEW_TO_OLD ? sortDesc : sortAsc} : o.queryVariables
  const query = useLiveQuery<Data>(o.query, {variables, skip: o.skipQuery})
  const answer = o.skipQuery ? undefined : query.data
  const hasFailed = Boolean(query.error)
  // Sorted anew, the list keeps what was here until the server's answer, which without a network does not come.
  const [latest, setLatest] = useState(answer)
  if (answer && answer !== latest) setLatest(answer)
  const known = answer ?? latest
  const received = useMemo(() => {
    if (known) return queryParseFunction(known) ?? []
    return hasFailed ? [] : undefined
  }, [known, hasFailed, queryParseFunction])

  // ---- What can be drawn of it

  const isForDownloads = currentFilter === Filter.FILTER_DOWNLOADS
  const downloadedEpisodes = useAppSelector(state => (isForDownloads ? state.downloads.downloadedEpisodes : undefined))
  const preparation = useMemo(() => {
    const downloads = downloadedEpisodes && getFilteredEpisodes({downloadedEpisodes, currentFilter, seriesID, seasonID})
    // What is on the device waits for no server.
    return received || downloads?.length ? {received: received ?? [], downloads, isEntitled, fontScale, isCuratedMix} : undefined
  }, [received, downloadedEpisodes, currentFilter, seriesID, seasonID, isEntitled, fontScale, isCuratedMix])

  const [prepared, setPrepared] = useState<{of: typeof preparation; episodes: PreparedEpisode[]; downloads?: PreparedEpisode[]}>()
  useEffect(() => {
    if (!preparation) return
    const {received: all, downloads, ...look} = preparation
    const preparing = Promise.all([prepareEpisodes({episodes: all, ...look}), downloads && prepareEpisodes({episodes: downloads, ...look})])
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

  // ---- Further pages

  const [page, setPage] = useState<NextPage>()
  const nextPage = page?.after === received ? page?.is : undefined
  const counts = o.hasSeasons ? (selectedSeason as Season | undefined) : o
  const expected = Number(counts?.episodeCountFull ?? Number.NaN) + Number(counts?.episodeCountBonus ?? Number.NaN)
  const next = answer && received ? fetchMoreVariables?.(answer, received) : undefined
  const hasFetchedAllEpisodes = Boolean(received?.length && received.length === expected) || next === null || nextPage === 'empty'

  useRefetchOnReturn(() => {
    // Newer episodes may have come after the last one.
    setPage(current => (current?.is === 'empty' ? undefined : current))
    return query.refetch()
  })

  async function fetchMore() {
    if (!received) return
    const tell = (is: NextPage['is']) => setPage(current => (current?.after === received ? {after: received, is} : current))
    setPage({after: received, is: 'asked for'})
    if (!answer) {
      // Not even the first page is here.
      await query.refetch()
      return tell('refused')
    }
    try {
      await query.fetchMore({...next})
      tell('empty') // a list that has grown is another one by now
    } catch (failure) {
      warn('useEpisodeList -> fetchMore', {error: errorText(failure)})
      tell('refused')
    }
  }

  const isUpToDate = Boolean(preparation && prepared?.of === preparation && rows && (answer || hasFailed || isForDownloads))
  const hasMore = Boolean(fetchMoreVariables) && !hasFetchedAllEpisodes && !hasFailed && !isForDownloads
  // The filter left nothing of what has arrived: what the listener looks for may be on a later page.
  const isSearching = isUpToDate && rows?.length === 0 && hasMore && nextPage !== 'refused'
  const search = useEffectEvent(fetchMore)
  const shouldSearch = isSearching && !query.loading && nextPage === undefined
  useEffect(() => {
    if (shouldSearch) void search()
  }, [shouldSearch])

  return {
    fetchMore,
    sortedAndFilteredEpisodes: rows ?? NO_ROWS,
    /** All that the server has sent, unfiltered; undefined also when it could not be asked. */
    episodes: known && prepared?.episodes,
    progress,
    isLoadingEpisodeList: !o.skipQuery && (!isUpToDate || isSearching || nextPage === 'asked for'),
    currentFilter,
    hasFetchedAllEpisodes,
    /** The query has failed, and there is nothing to show instead; not where it is the filter that leaves nothing. */
    hasFailed: hasFailed && rows?.length === 0 && !(known && (hasFetchedAllEpisodes || isForDownloads)),
  }
}
