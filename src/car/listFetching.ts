import {errorText, warn} from '#/core/logger/logger'
import {queryCuratedMix} from '#/data/api/curatedMixes'
import {getEpisodeList} from '#/data/api/episodes'
import {isKidsMode, suitsMode} from '#/data/content/appMode'
import {FILTER, Filter, filterBy, findDownloads, type SeriesSortFilter, SORT, sortEpisodes} from '#/data/content/episodeLists'
import {SERIES_ORDER_NON_SERIALIZED, SERIES_ORDER_SERIALIZED} from '#/data/content/media'
import type {ModelConnection, Season} from '#/data/content/records'
import {graphqlClient} from '#/data/graphql/client'
import {seasonsBySeries} from '#/data/graphql/documents/cars'
import type {AppThunk, RootState} from '#/data/store/rootReducer'
import {phone} from '#/platform/phone/phone'
import {getDownloadRows} from '#/shows/library/downloadRows'
import {type CarItem, generateDownloadedEpisodeItems, generateEpisodeItems, generateSeasonItems, getViewer} from './items'
import {CARPLAY_ROW_LIMIT, CARPLAY_SORT_ASC, CARPLAY_SORT_DESC, ITEM_TYPE} from './vocabulary'

// Fetches the lists of shows, seasons and mixes page by page, for both cars.

export type ListOfItem = Pick<CarItem, 'id' | 'type' | 'seriesId' | 'order' | 'imageUrl'>

export type ListPage = {
  items: CarItem[]
  /** Token to request the next page; null at the end. */
  nextToken: string | null
  /** Total number of entries, as far as the server knows. */
  total: number
  /** The sort order and filter that the user has set for the show. All pages use those of the first one. */
  sort?: SeriesSortFilter
  seriesTitle?: string
}
type PageBefore = Pick<ListPage, 'nextToken' | 'sort'>

const showOf = ({id, type, seriesId}: ListOfItem) => (type === ITEM_TYPE.SEASON ? (seriesId ?? '') : id)

export const getChosenSort = ({sort}: RootState, list: ListOfItem) => sort.sortSettings[showOf(list)] as SeriesSortFilter | undefined

/** A head unit limits the length of its lists. */
const limitToCar = ({carplay}: RootState, count: number) => (phone.os === 'ios' ? Math.min(count, carplay.maximumListItems) : count)

/** Resolves to null on failure. */
export const fetchListPage =
  (list: ListOfItem, before?: PageBefore): AppThunk<Promise<ListPage | null>> =>
  async (dispatch, getState) => {
    try {
      if (list.type === ITEM_TYPE.SERIES_WITH_SEASONS) return await dispatch(fetchSeasonsBySeries(list, before))
      const sort = before ? before.sort : getChosenSort(getState(), list)
      if (list.type === ITEM_TYPE.CURATED_MIX) return await dispatch(fetchMix(list, before))
      if (sort?.[FILTER] === Filter.FILTER_DOWNLOADS) return listDownloadsOfShow(getState(), list, sort)
      return await dispatch(fetchEpisodes(list, sort, before?.nextToken))
    } catch (failure) {
      warn('fetchListPage', {type: list.type, error: errorText(failure)})
      return null
    }
  }

/** Seasons, newest first. */
const fetchSeasonsBySeries =
  (list: ListOfItem, before?: PageBefore): AppThunk<Promise<ListPage>> =>
  async (_dispatch, getState) => {
    const limit = limitToCar(getState(), getState().config.carplay.listCounts?.seasonListCount || 150)
    const variables = {seriesID: list.id, sortDirection: CARPLAY_SORT_DESC, limit, ...(before?.nextToken && {nextToken: before.nextToken})}
    const {data} = await graphqlClient.query<{seasonsBySeries?: ModelConnection<Season> | null}>({
      query: seasonsBySeries,
      variables,
      fetchPolicy: 'network-only',
    })
    const seasons = data.seasonsBySeries?.items ?? []
    const items = generateSeasonItems(getViewer(getState()), seasons, {...list, seriesId: list.id})
    return {items, nextToken: data.seasonsBySeries?.nextToken ?? null, total: items.length}
  }

const fetchMix =
  ({id}: ListOfItem, before?: PageBefore): AppThunk<Promise<ListPage>> =>
  async (_dispatch, getState) => {
    const viewer = getViewer(getState())
    const {episodes, nextToken} = await queryCuratedMix({
      curatedMixId: id,
      nextTokenParam: before?.nextToken,
      isCarplay: true,
      hasBrimolaPlus: viewer.isEntitled,
    })
    const {appMode} = getState()
    const suitable = episodes.filter(({series}) => suitsMode(appMode, series))
    const items = generateEpisodeItems(viewer, suitable).map(item => ({...item, curatedMixId: id}))
    return {items, nextToken, total: items.length}
  }

/** Returns all downloads, newest first. The next download follows each of them. */
export function listDownloads(state: RootState): CarItem[] {
  const downloads = getDownloadRows(state.downloads.downloadedEpisodes, isKidsMode(state.appMode))
  return generateDownloadedEpisodeItems(getViewer(state), downloads).map(item => ({...item, isFromDownloads: true}))
}

function listDownloadsOfShow(state: RootState, list: ListOfItem, sort: SeriesSortFilter): ListPage {
  const hasSeasons = list.type === ITEM_TYPE.SEASON
  const downloads = findDownloads({downloadedEpisodes: state.downloads.downloadedEpisodes, seriesID: showOf(list), seasonID: list.id, hasSeasons})
  const viewer = getViewer(state)
  const byEpisode = new Map(downloads.map(download => [download.episodeData.episode, download]))
  const episodes = sortEpisodes({
    episodes: [...byEpisode.keys()],
    sortBy: sort[SORT],
    sortKeyFunction: ({releaseDate, releaseDatePlus}) => (viewer.isEntitled ? releaseDatePlus || releaseDate : releaseDate || releaseDatePlus),
    secondarySortKeyFunction: ({episodeNumber}) => episodeNumber,
  })
  const items = generateDownloadedEpisodeItems(
    viewer,
    episodes.flatMap(episode => byEpisode.get(episode) ?? []),
  )
  return {items, nextToken: null, total: items.length, sort, seriesTitle: episodes[0]?.series?.title ?? ''}
}

const fetchEpisodes =
  (list: ListOfItem, sort: SeriesSortFilter | undefined, nextToken?: string | null): AppThunk<Promise<ListPage>> =>
  async (dispatch, getState) => {
    const viewer = getViewer(getState())
    const hasSeasons = list.type === ITEM_TYPE.SEASON
    const isAscending = hasSeasons ? list.order !== SERIES_ORDER_NON_SERIALIZED : list.order === SERIES_ORDER_SERIALIZED
    const isFiltered = sort !== undefined && sort[FILTER] !== Filter.FILTER_ALL_EPISODES
    const count = getState().config.carplay.listCounts?.episodeListCount || CARPLAY_ROW_LIMIT
    let hasFailed = false
    const page = await getEpisodeList({
      seriesID: showOf(list),
      selectedSeason: hasSeasons ? {id: list.id} : null,
      hasSeasons,
      currentSortFilter: sort && {[showOf(list)]: sort},
      sortDirectionOverride: sort ? undefined : isAscending ? CARPLAY_SORT_ASC : CARPLAY_SORT_DESC,
      // A filter may remove most of a page, so the car's limit is not applied here.
      limit: isFiltered ? count : limitToCar(getState(), count),
      isCarplay: true,
      hasBrimolaPlus: viewer.isEntitled,
      nextTokenParam: nextToken,
      setTechnicalError: failed => {
        hasFailed = failed
      },
    })
    if (hasFailed) throw new Error('The server does not tell')
    const episodes = filterBy({filterBy: sort?.[FILTER], episodes: page.items})
    // An empty page would look like the end of the show, so continue with the next one.
    if (episodes.length === 0 && page.nextToken) return dispatch(fetchEpisodes(list, sort, page.nextToken))
    return {
      items: generateEpisodeItems(viewer, episodes),
      nextToken: page.nextToken,
      total: page.total - (page.items.length - episodes.length),
      sort,
      seriesTitle: episodes[0]?.series?.title ?? '',
    }
  }
