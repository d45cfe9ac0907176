import {useCallback} from 'react'
import {errorText, warn} from '#/core/logger/logger'
import {logged} from '#/data/api/failures'
import {isKidsMode} from '#/data/content/appMode'
import type {UserFavoriteSeries, UserFavoriteSeriesPage} from '#/data/content/records'
import {graphqlClient} from '#/data/graphql/client'
import {getUserFavoriteSeries} from '#/data/graphql/documents/user'
import {useAsyncData} from '#/data/hooks/useAsyncData'
import {useAppSelector} from '#/data/store/hooks'
import {isOffline} from '#/data/store/selectors'
import {appStore} from '#/data/store/store'
import {phone} from '#/platform/phone/phone'
import {type CarItem, getViewer, parseShowsCollection} from './items'

const PAGE_LENGTH = 15

async function fetchPage(carplayPage: number): Promise<UserFavoriteSeriesPage> {
  const {data} = await graphqlClient.query<{getUserFavoriteSeries?: UserFavoriteSeriesPage | null}>({
    query: getUserFavoriteSeries,
    variables: {carplayLimit: PAGE_LENGTH, carplayPage},
    fetchPolicy: 'network-only',
  })
  return data.getUserFavoriteSeries ?? {}
}

/** Returns at most `listCount` followed shows. Rejects only if the first page fails. */
async function fetchCarplayShows({listCount}: {listCount: number}): Promise<UserFavoriteSeries[]> {
  const first = await logged('fetchCarplayShows', fetchPage(1))
  const shows = [...(first.items ?? [])]
  const pages = Math.min(first.total_pages ?? 1, Math.ceil(listCount / PAGE_LENGTH))
  try {
    for (let page = 2; page <= pages; page++) shows.push(...((await fetchPage(page)).items ?? []))
  } catch (failure) {
    warn('fetchCarplayShows', {error: errorText(failure)}) // the pages before it can still be listed
  }
  return shows.slice(0, listCount)
}

/** Returns the followed shows: undefined while loading, null on failure. */
export function useFollowedShows(): CarItem[] | null | undefined {
  const configured = useAppSelector(state => state.config.carplay.listCounts?.showsListCount || 200)
  const listCount = phone.os === 'ios' ? configured : Number.POSITIVE_INFINITY
  const followed = useAppSelector(state => state.favoritesList.favorites)
  const isForKids = useAppSelector(state => isKidsMode(state.appMode))
  const isWithoutNetwork = useAppSelector(isOffline)
  const fetchShows = useCallback(async () => {
    const shows = await fetchCarplayShows({listCount})
    const viewer = getViewer(appStore.getState())
    // In kids mode only children's shows are listed. Only the followed shows in the store have that information.
    const listed = isForKids ? shows.filter(({id}) => followed[id]?.series?.childFriendly) : shows
    return listed.map(show => parseShowsCollection(viewer, show))
  }, [listCount, followed, isForKids])
  return useAsyncData(isWithoutNetwork ? null : fetchShows).data
}
