import {useRefetchOnReturn} from '#/core/hooks/useRefetchOnReturn'
import {useAllFavorites} from './useFavorites'

/** Keeps the followed shows in the store while a user is signed in. */
export function FavoritesManager() {
  const {refetch} = useAllFavorites()
  useRefetchOnReturn(refetch)
  return null
}
