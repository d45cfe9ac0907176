import {useEffect, useMemo, useState} from 'react'
import {afterPaint} from '#/core/afterPaint'
import {errorText, warn} from '#/core/logger/logger'
import type {ModelConnection, Series} from '#/data/content/records'
import {searchSeries, seriesGenresByGenre} from '#/data/graphql/documents/discovery'
import {useLiveQuery} from '#/data/graphql/useLiveQuery'
import {useUserId} from '#/data/session/currentUser'
import {useAppSelector} from '#/data/store/hooks'
import {type BrowseSelection, buildQueryOptions, buildQueryVariables, type GenreAnswer, type Listed, sortAndFilterSeriesByGenreResults} from './browseQuery'

type SearchAnswer = {searchSeriess?: ModelConnection<Series> | null}

/** A few screens full. Thousands take seconds on a slow network, and longer still on a slow phone. */
const FIRST_SHOWS = 60

const onError = (failure: Error) => warn(`useQuery::Browse::${errorText(failure)}`)

/** The shows that the listener's choices leave; undefined until the first of them are here. */
export function useBrowse(selection: BrowseSelection) {
  const {enabled, mode} = useAppSelector(state => state.appMode)
  const wordmarkGenre = useAppSelector(state => state.wordmark.selectedWordmark?.genre) ?? ''
  const user = useUserId()

  const options = useMemo(() => buildQueryOptions(enabled, selection, mode, wordmarkGenre), [enabled, selection, mode, wordmarkGenre])
  const isByGenre = !enabled && Boolean(options.genre)
  const variables = buildQueryVariables(isByGenre, options)

  const ofGenre = useLiveQuery<GenreAnswer>(seriesGenresByGenre, {variables, onError, skip: !user || !isByGenre})
  const first = useLiveQuery<SearchAnswer>(searchSeries, {variables: {...variables, limit: FIRST_SHOWS}, onError, skip: !user || isByGenre})
  const {items: firstShows, total} = first.data?.searchSeriess ?? {}
  const hasMore = firstShows !== undefined && (total ?? 0) > firstShows.length
  // Taking in thousands keeps the script busy: the first ones are on the screen before that.
  const [drawn, setDrawn] = useState<typeof options>()
  useEffect(() => {
    if (hasMore) return afterPaint(() => setDrawn(options))
  }, [hasMore, options])
  const all = useLiveQuery<SearchAnswer>(searchSeries, {variables, onError, skip: !hasMore || drawn !== options})

  const sorted = useMemo(() => ofGenre.data && sortAndFilterSeriesByGenreResults(ofGenre.data, options), [ofGenre.data, options])
  const shows: readonly Listed[] | undefined = isByGenre ? sorted : (all.data?.searchSeriess?.items ?? firstShows)
  const asked = isByGenre ? ofGenre : hasMore ? all : first
  return {
    shows,
    /** Some or all are still missing, and will stay so until they are asked for again. */
    hasFailed: asked.failures > 0 && !asked.data,
    /** The rest is on its way. */
    isPartial: hasMore && !all.data,
    refetch: asked.refetch,
  }
}
