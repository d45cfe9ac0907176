import {useEffect, useMemo, useState} from 'react'
import {useRefetchOnReturn} from '#/core/hooks/useRefetchOnReturn'
import {error, errorText} from '#/core/logger/logger'
import type {Favorite, ModelConnection, Screen} from '#/data/content/records'
import {fetchHomeScreenByType} from '#/data/graphql/documents/screens'
import {useLiveQuery} from '#/data/graphql/useLiveQuery'
import {useRetry} from '#/data/hooks/useRetry'
import {useUserId} from '#/data/session/currentUser'
import {useAppSelector} from '#/data/store/hooks'
import {isOffline} from '#/data/store/selectors'
import {handleFavoriteShows} from '#/shows/follow/favorites'
import {SUPPORTED_COLLECTION_TYPES, sortAndFilterHomeScreenCollections} from './collectionRules'

/** Nobody waits longer for a page without being told why: this is how long a server is given that stays silent. */
const LONG_WAIT_MS = 19_000

type HomeScreenData = {carouselData?: Screen | null; favoriteShows?: ModelConnection<Favorite> | null}

/** The rows of the selected home page, and the ways to ask for them again. */
export function useHomeCollections() {
  const wordmark = useAppSelector(state => state.wordmark.selectedWordmark)
  const cannotFetch = useAppSelector(isOffline)
  const user = useUserId()
  const {data, failures, refetch} = useLiveQuery<HomeScreenData>(fetchHomeScreenByType, {
    variables: {user, type: wordmark?.value},
    skip: !wordmark || !user,
    onError: failure => error(`useQuery::fetchHomeScreen::${errorText(failure)}`),
  })
  // Each half keeps its identity while only the other one changes.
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

  // A page without rows is as good as none.
  const isEmpty = data !== undefined && rows.length === 0
  useRetry(isEmpty, refetch)
  // Whoever opens the application in the morning finds today's episodes.
  useRefetchOnReturn(refetch)
  const isWaiting = data === undefined
  const [hasWaited, setHasWaited] = useState(false)
  // biome-ignore lint/correctness/useExhaustiveDependencies(wordmark): each page has its own time
  useEffect(() => {
    if (!isWaiting) return
    const timer = setTimeout(() => setHasWaited(true), LONG_WAIT_MS)
    return () => {
      clearTimeout(timer)
      setHasWaited(false)
    }
  }, [isWaiting, wordmark])
  // A single failure may pass unnoticed.
  const hasFailed = isEmpty || failures > 1 || (failures > 0 && (cannotFetch || hasWaited))

  return {wordmark, rows, favoriteEpisodes, hasFailed, isPulling, pull, refetch}
}
