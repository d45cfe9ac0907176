import {useAllFavorites} from './useFavorites'

/** Keeps the followed shows in the store while a user is signed in. */
export function FavoritesManager() {
  useAllFavorites()
  return null
}
