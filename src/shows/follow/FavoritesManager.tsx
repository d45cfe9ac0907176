import {useAllFavorites} from './useFavorites'

/** Keeps the followed shows in the store for as long as somebody is signed in. */
export function FavoritesManager() {
  useAllFavorites()
  return null
}
