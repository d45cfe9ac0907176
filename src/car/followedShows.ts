import {useCallback} from 'react'
import {errorText, warn} from '#/core/logger/logger'
import {logged} from '#/data/api/failures'
import {isKidsMode} from '#/data/content/appMode'
import type {UserFavoriteSeries, UserFavoriteSeriesPage} from '#/data/content/records'
import {graphqlClient} from '#/data/graphql/client'
import {getUserFavoriteSeries} from '#/data/graphql/documents/listener'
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

/** The followed shows, `listCount` of them at most. Rejects when not even the first page can be had. */
async function fetchCarplayShows({listCount}: {listCount: number}): Promise<UserFavoriteSeries[]> {
  const first = await logged('fetchCarplayShows', fetchPage(1))
  const shows = [...(first.items ?? [])]
  const pages = Math.min(first.total_pages ?? 1, Math.ceil(listCount / PAGE_LENGTH))
  try {
    for (let page = 2; page <= pages; page++) shows.push(...((await fetchPage(page)).items ?? []))
  } catch (failure) {
    warn('fetchCarplayShows', {error: errorText(failure)}) // the shows before it can be listed
  }
  return shows.slice(0, listCount)
}

/** The followed shows as they are now: undefined until they are here, null when they could not be had. */
export function useFollowedShows(): CarItem[] | null | undefined {
  const configured = useAppSelector(state => state.config.carplay.listCounts?.showsListCount || 200)
  const listCount = phone.os === 'ios' ? configured : Number.POSITIVE_INFINITY
  const followed = useAppSelector(state => state.favoritesList.favorites)
  const isForKids = useAppSelector(state => isKidsMode(state.appMode))
  const cannotAsk = useAppSelector(isOffline)
  const ask = useCallback(async () => {
    const shows = await fetchCarplayShows({listCount})
    const viewer = getViewer(appStore.getState())
    // Among the children's only theirs, which the list of the phone knows.
    const listed = isForKids ? shows.filter(({id}) => followed[id]?.series?.childFriendly) : shows
    return listed.map(show => parseShowsCollection(viewer, show))
  }, [listCount, followed, isForKids])
  return useAsyncData(cannotAsk ? null : ask).answer
}
