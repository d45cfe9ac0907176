import {useEffect, useMemo, useState} from 'react'
import {useNonInitialEffect} from '#/core/hooks/useNonInitialEffect'
import {useRefetchOnReturn} from '#/core/hooks/useRefetchOnReturn'
import {error, errorText, trace} from '#/core/logger/logger'
import type {Favorite, ModelConnection, Screen} from '#/data/content/records'
import {fetchHomeScreenByType} from '#/data/graphql/documents/screens'
import {useLiveQuery} from '#/data/graphql/useLiveQuery'
import {useRetry} from '#/data/hooks/useRetry'
import {useUserId} from '#/data/session/currentUser'
import {useAppSelector} from '#/data/store/hooks'
import {isOffline} from '#/data/store/selectors'
import {handleFavoriteShows} from '#/shows/follow/favorites'
import {SUPPORTED_COLLECTION_TYPES, sortAndFilterHomeScreenCollections} from './collectionRules'

/** After this, an error message replaces the spinner. As long as the timeout for a server that does not respond. */
const LOADING_TIMEOUT_MS = 19_000

type HomeScreenData = {carouselData?: Screen | null; favoriteShows?: ModelConnection<Favorite> | null}

/** Fetches the rows of the selected home page. `pull` is for pull-to-refresh. */
export function useHomeCollections() {
  const wordmark = useAppSelector(state => state.wordmark.selectedWordmark)
  const cannotFetch = useAppSelector(isOffline)
  const user = useUserId()
  const {data, failures, refetch} = useLiveQuery<HomeScreenData>(fetchHomeScreenByType, {
    variables: {user, type: wordmark?.value},
    skip: !wordmark || !user,
    onError: failure => error(`useQuery::fetchHomeScreen::${errorText(failure)}`),
  })
  // Memoized separately, so that a change of one does not re-render the rows of the other.
  const {carouselData, favoriteShows} = data ?? {}
  const rows = useMemo(() => sortAndFilterHomeScreenCollections(carouselData?.contentCollections?.items ?? [], SUPPORTED_COLLECTION_TYPES), [carouselData])
  const favoriteEpisodes = useMemo(() => handleFavoriteShows(favoriteShows?.items ?? []), [favoriteShows])

  const [isPulling, setIsPulling] = useState(false)
  const pull = async () => {
    if (isPulling) return
    setIsPulling(true)
    await refetch()
    setIsPulling(false)
  }

  // Treat a page without rows as a failed request.
  const isEmpty = data !== undefined && rows.length === 0
  useRetry(isEmpty, refetch)
  // Refetch when the user returns after a long time, for example the next morning.
  useRefetchOnReturn(refetch)
  const isLoading = data === undefined
  useNonInitialEffect(() => {
    if (isLoading && !cannotFetch) trace('Refreshing home screen after exiting offline mode')
  }, [cannotFetch])
  const [hasTimedOut, setHasTimedOut] = useState(false)
  // biome-ignore lint/correctness/useExhaustiveDependencies(wordmark): restart the timeout for each page
  useEffect(() => {
    if (!isLoading) return
    const timer = setTimeout(() => setHasTimedOut(true), LOADING_TIMEOUT_MS)
    return () => {
      clearTimeout(timer)
      setHasTimedOut(false)
    }
  }, [isLoading, wordmark])
  // Don't report a single failure: the retry may succeed.
  const hasFailed = isEmpty || failures > 1 || (failures > 0 && (cannotFetch || hasTimedOut))

  return {wordmark, rows, favoriteEpisodes, hasFailed, isPulling, pull, refetch}
}
