import {useMemo} from 'react'
import {errorText, warn} from '#/core/logger/logger'
import type {ModelConnection, Series} from '#/data/content/records'
import {searchSeries, seriesGenresByGenre} from '#/data/graphql/documents/screens'
import {useLiveQuery} from '#/data/graphql/useLiveQuery'
import {useUserId} from '#/data/session/currentUser'
import {useAppSelector} from '#/data/store/hooks'
import {type BrowseSelection, buildQueryOptions, buildQueryVariables, type GenreAnswer, type Listed, sortAndFilterSeriesByGenreResults} from './browseQuery'

type Answer = GenreAnswer & {searchSeriess?: ModelConnection<Series> | null}

/** The shows that the listener's choices leave; undefined until they are here. */
export function useBrowse(selection: BrowseSelection) {
  const {enabled, mode} = useAppSelector(state => state.appMode)
  const wordmarkGenre = useAppSelector(state => state.wordmark.selectedWordmark?.genre) ?? ''
  const user = useUserId()

  const options = useMemo(() => buildQueryOptions(enabled, selection, mode, wordmarkGenre), [enabled, selection, mode, wordmarkGenre])
  const isByGenre = !enabled && Boolean(options.genre)
  const {data, error, refetch} = useLiveQuery<Answer>(isByGenre ? seriesGenresByGenre : searchSeries, {
    variables: buildQueryVariables(isByGenre, options),
    fetchPolicy: options.fetchPolicy,
    skip: !user,
    onError: failure => warn(`useQuery::Browse::${errorText(failure)}`),
  })
  const shows = useMemo<readonly Listed[] | undefined>(
    () => (data && isByGenre ? sortAndFilterSeriesByGenreResults(data, options) : data?.searchSeriess?.items),
    [data, isByGenre, options],
  )
  return {shows, hasFailed: Boolean(error), refetch}
}
