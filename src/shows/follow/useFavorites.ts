import {useMemo} from 'react'
import {errorText, warn} from '#/core/logger/logger'
import type {Favorite} from '#/data/content/records'
import {getFavorite, userFavoritesMyShows} from '#/data/graphql/documents/user'
import {useLiveQuery} from '#/data/graphql/useLiveQuery'
import {useUserId} from '#/data/session/currentUser'
import {useAppDispatch, useAppSelector, useSelectorRef} from '#/data/store/hooks'
import type {RootState} from '#/data/store/rootReducer'
import {extractFavorites, FAVORITE_STATUS_ACTIVE, type FavoritesResponse, getFavoriteId, isFollowed} from './favorites'
import {addFavorite, deleteFavorite, type FavoriteChange, receiveFavorite, receiveFavorites} from './favoritesActions'

const selectFavorites = (state: RootState) => state.favoritesList.favorites

const getAllFavoritesQueryParams = (user?: string) => ({user, status: {eq: FAVORITE_STATUS_ACTIVE}, limit: 1000})

/** All changes are optimistic updates: the store changes before the server responds. */
function useFavoriteMutations() {
  const dispatch = useAppDispatch()
  return useMemo(() => {
    const add = (change: FavoriteChange) => dispatch(addFavorite(change))
    const remove = (change: FavoriteChange) => dispatch(deleteFavorite(change))
    return {
      addFavorite: add,
      deleteFavorite: remove,
      toggleFavorite: ({isFavorite, ...change}: FavoriteChange & {isFavorite: boolean}) => (isFavorite ? remove(change) : add(change)),
    }
  }, [dispatch])
}

/** Returns the followed shows, and fetches them on mount. With `skip`, only reads them from the store. */
export function useAllFavorites({skip = false} = {}) {
  const dispatch = useAppDispatch()
  const user = useUserId()
  const isLoading = useAppSelector(state => state.favoritesList.isLoading)
  const followed = useAppSelector(selectFavorites)
  const latest = useSelectorRef(selectFavorites)
  const {addFavorite, deleteFavorite, toggleFavorite} = useFavoriteMutations()

  const {failures, refetch} = useLiveQuery<FavoritesResponse>(userFavoritesMyShows, {
    variables: getAllFavoritesQueryParams(user),
    skip: skip || !user,
    onCompleted: favoritesData => dispatch(receiveFavorites(extractFavorites({favoritesData}))),
    onError: failure => warn('useAllFavorites -> favorites', {error: errorText(failure)}),
  })

  const favorites = useMemo(() => Object.values(followed), [followed])
  return {
    favorites,
    isLoading,
    /** Set if loading the list has failed. */
    retry: isLoading && failures > 0 ? refetch : undefined,
    refetch,
    addFavorite,
    deleteFavorite,
    toggleFavorite: (change: FavoriteChange) => toggleFavorite({...change, isFavorite: isFollowed(latest.current, change.seriesID)}),
    checkIsFavorite: (seriesID?: string | null) => isFollowed(followed, seriesID),
  }
}

/** Whether one show is followed, and a function to toggle that. */
export function useFavorite({seriesID}: {seriesID: string}) {
  const dispatch = useAppDispatch()
  const user = useUserId()
  const isFavorite = useAppSelector(state => isFollowed(selectFavorites(state), seriesID))
  const isUnknown = useAppSelector(state => state.favoritesList.isLoading)
  const {toggleFavorite} = useFavoriteMutations()

  const {loading} = useLiveQuery<{getFavorite?: Favorite | null}>(getFavorite, {
    variables: {id: getFavoriteId({seriesID, user: user ?? ''})},
    skip: !user,
    onCompleted: response => dispatch(receiveFavorite(response.getFavorite)),
    onError: failure => warn('useFavorite -> isSubscribed', {error: errorText(failure)}),
  })

  return {
    isFavorite,
    isLoading: isUnknown && loading,
    toggleFavorite: (change: Pick<FavoriteChange, 'series' | 'trackEventProps'> = {}) => toggleFavorite({...change, seriesID, isFavorite}),
  }
}
