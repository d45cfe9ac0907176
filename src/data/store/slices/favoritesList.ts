import type {Favorite} from '#/data/content/records'
import type {ActionsOf} from './ActionsOf'

export const FAVORITES_SET_FAVORITE_SHOWS = 'FAVORITES_SET_FAVORITE_SHOWS'

/** By series id. A show is followed when its record is "active". */
export type FavoriteShows = Readonly<Record<string, Favorite>>

export const initialState = {
  /** True until the followed shows are set for the first time. */
  isLoading: true,
  favorites: {} as FavoriteShows,
}
export type FavoritesState = typeof initialState

export type FavoritesAction = ActionsOf<{[FAVORITES_SET_FAVORITE_SHOWS]: FavoriteShows}>

export const setFavorites = (favorites: FavoriteShows) => ({type: FAVORITES_SET_FAVORITE_SHOWS, payload: favorites}) as const

export function favoritesReducer(state: FavoritesState = initialState, action: FavoritesAction): FavoritesState {
  return action.type === FAVORITES_SET_FAVORITE_SHOWS ? {isLoading: false, favorites: action.payload} : state
}
