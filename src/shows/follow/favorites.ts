import {sortByKeyDescending} from '#/data/content/episodeLists'
import {isEpisodeComplete} from '#/data/content/progress'
import type {Episode, Favorite, ModelConnection} from '#/data/content/records'
import type {FavoriteShows} from '#/data/store/slices/favoritesList'

export const FAVORITE_STATUS_ACTIVE = 'active'
/** For shows that are no longer followed: records are never deleted. */
export const FAVORITE_STATUS_INACTIVE = 'inactive'
export type FavoriteStatus = typeof FAVORITE_STATUS_ACTIVE | typeof FAVORITE_STATUS_INACTIVE

export type FavoritesResponse = {favoritesByUser?: ModelConnection<Favorite> | null}

/** Also the id of the show's alert for new episodes. */
export const getFavoriteId = ({seriesID, user}: {seriesID: string; user: string}): string => `${user}-${seriesID}`

export const isFollowed = (favorites: FavoriteShows, seriesID?: string | null): boolean =>
  Boolean(seriesID && favorites[seriesID]?.status === FAVORITE_STATUS_ACTIVE)

/** Returns a copy with this record added or replaced, or removed if the show is no longer followed. */
export function withFavorite(favorites: FavoriteShows, favorite: Favorite): FavoriteShows {
  const seriesID = favorite.seriesID ?? ''
  const {[seriesID]: _replaced, ...others} = favorites
  return favorite.status === FAVORITE_STATUS_ACTIVE ? {...others, [seriesID]: favorite} : others
}

export function extractFavorites({favoritesData}: {favoritesData?: FavoritesResponse | null}): FavoriteShows {
  const followed = (favoritesData?.favoritesByUser?.items ?? []).filter(({status, series}) => status === FAVORITE_STATUS_ACTIVE && series)
  return Object.fromEntries(followed.map(favorite => [favorite.seriesID, favorite]))
}

/** The newest episode of each show, unless the user has finished it. Newest first. */
export function handleFavoriteShows(favorites: readonly Favorite[] = []): Episode[] {
  const newest = favorites.flatMap(({series}) => series?.episodes?.items?.[0] ?? [])
  const unfinished = newest.filter(episode => !isEpisodeComplete({episode}))
  return sortByKeyDescending(unfinished, ({releaseDate}) => releaseDate ?? '')
}
