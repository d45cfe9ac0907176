import {useEffect, useMemo, useState} from 'react'
import {afterPaint} from '#/core/afterPaint'
import {errorText, warn} from '#/core/logger/logger'
import type {ModelConnection, Series} from '#/data/content/records'
import {searchSeries, seriesGenresByGenre} from '#/data/graphql/documents/discovery'
import {useLiveQuery} from '#/data/graphql/useLiveQuery'
import {useUserId} from '#/data/session/currentUser'
import {useAppSelector} from '#/data/store/hooks'
import {type BrowseSelection, buildQueryOptions, buildQueryVariables, type GenreResponse, type Listed, sortAndFilterSeriesByGenreResults} from './browseQuery'

type SearchResponse = {searchSeriess?: ModelConnection<Series> | null}

/** A few screens full. Loading and rendering thousands of shows takes seconds on a slow network or phone. */
const FIRST_PAGE_SIZE = 60

const onError = (failure: Error) => warn(`useQuery::Browse::${errorText(failure)}`)

/** Fetches the shows for the selected filters. `shows` is undefined until the first page has loaded. */
export function useBrowse(selection: BrowseSelection) {
  const {enabled, mode} = useAppSelector(state => state.appMode)
  const wordmarkGenre = useAppSelector(state => state.wordmark.selectedWordmark?.genre) ?? ''
  const user = useUserId()

  const options = useMemo(() => buildQueryOptions(enabled, selection, mode, wordmarkGenre), [enabled, selection, mode, wordmarkGenre])
  const isByGenre = !enabled && Boolean(options.genre)
  const variables = buildQueryVariables(isByGenre, options)

  const byGenre = useLiveQuery<GenreResponse>(seriesGenresByGenre, {variables, onError, skip: !user || !isByGenre})
  const firstPage = useLiveQuery<SearchResponse>(searchSeries, {variables: {...variables, limit: FIRST_PAGE_SIZE}, onError, skip: !user || isByGenre})
  const {items: firstShows, total} = firstPage.data?.searchSeriess ?? {}
  const hasMore = firstShows !== undefined && (total ?? 0) > firstShows.length
  // Processing thousands of shows blocks the JS thread, so render the first page before fetching all of them.
  const [paintedOptions, setPaintedOptions] = useState<typeof options>()
  useEffect(() => {
    if (hasMore) return afterPaint(() => setPaintedOptions(options))
  }, [hasMore, options])
  const all = useLiveQuery<SearchResponse>(searchSeries, {variables, onError, skip: !hasMore || paintedOptions !== options})

  const sorted = useMemo(() => byGenre.data && sortAndFilterSeriesByGenreResults(byGenre.data, options), [byGenre.data, options])
  const shows: readonly Listed[] | undefined = isByGenre ? sorted : (all.data?.searchSeriess?.items ?? firstShows)
  const current = isByGenre ? byGenre : hasMore ? all : firstPage
  return {
    shows,
    /** Whether some or all shows are missing after a failed request. */
    hasFailed: current.failures > 0 && !current.data,
    /** Whether the remaining shows are still loading. */
    isPartial: hasMore && !all.data,
    refetch: current.refetch,
  }
}
