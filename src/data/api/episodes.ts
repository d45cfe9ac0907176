import {useMemo} from 'react'
import {SHORT_ABSENCE_MS, useRefetchOnReturn} from '#/core/hooks/useRefetchOnReturn'
import {error, errorText, trace, warn} from '#/core/logger/logger'
import {SORT, SORT_OLD_TO_NEW, type SortSettings} from '#/data/content/episodeLists'
import {isEpisodeExclusive} from '#/data/content/media'
import type {CuratedMix, Episode, ModelConnection, Season, Series} from '#/data/content/records'
import {type FetchPolicy, graphqlClient} from '#/data/graphql/client'
import {
  allEpisodesBySeries,
  episodesBySeries,
  fetchSingleSeriesOrderAndImages,
  getEpisode,
  getEpisodeForDownload,
  searchEpisodes,
} from '#/data/graphql/documents/content'
import {useLiveQuery} from '#/data/graphql/useLiveQuery'
import {useAsyncData} from '#/data/hooks/useAsyncData'
import {getUserId, useUserId} from '#/data/session/currentUser'
import {useAppSelector} from '#/data/store/hooks'
import {isOffline} from '#/data/store/selectors'
import {fetchCuratedMix} from './curatedMixes'
import {logged, withFallback} from './failures'

const GET_EPISODES_LIMIT = 60
export const FullOrBonusEpisodeFilter = {or: [{episodeType: {eq: 'full'}}, {episodeType: {eq: 'bonus'}}]}

type EpisodeListPage = {items: Episode[]; nextToken: string | null; total: number}

type WithPolicy = {fetchPolicy?: FetchPolicy}
type EpisodeData = {getEpisode?: Episode | null}

// ---- One episode

type EpisodeQuery = WithPolicy & {episodeID: string}

/** Takes a percent-encoded id, as links contain it. Returns null if the episode doesn't exist. */
export async function queryEpisode({episodeID, fetchPolicy = 'network-only'}: EpisodeQuery): Promise<Episode | null> {
  const user = getUserId()
  if (!user) return null
  const {data} = await graphqlClient.query<EpisodeData>({query: getEpisode, variables: {id: decodeURIComponent(episodeID), user}, fetchPolicy})
  return data.getEpisode ?? null
}

export const fetchEpisode = (episode: EpisodeQuery): Promise<Episode | null> => withFallback('fetchEpisode', null, () => queryEpisode(episode))

function decodedId(episodeID?: string | null): string {
  try {
    return decodeURIComponent(episodeID ?? '')
  } catch {
    // The link contains an invalid escape sequence.
    return ''
  }
}

export function useEpisode({episodeID}: {episodeID?: string | null}) {
  const user = useUserId()
  const id = decodedId(episodeID)
  const isDeviceOffline = useAppSelector(isOffline)
  const query = useLiveQuery<EpisodeData>(getEpisode, {
    variables: {id, user},
    skip: !user || !id,
    onError: failure => warn('useEpisode', {error: errorText(failure)}),
  })
  useRefetchOnReturn(query.refetch, SHORT_ABSENCE_MS)
  return {
    episode: query.data?.getEpisode,
    /** False while offline, so that no spinner shows. The query retries by itself once the network is back. */
    loading: query.loading && !isDeviceOffline,
    /** Defined if the request has failed and there is nothing to show. */
    retry: query.failures > 0 && !query.data ? query.refetch : undefined,
  }
}

/** The record that is stored with a download. */
export async function fetchEpisodeForDownload({episodeId}: {episodeId?: string | null}): Promise<Episode | null> {
  const user = getUserId()
  if (!user || !episodeId) return null
  trace(`fetchEpisodeForDownload::${episodeId}`)
  return withFallback('fetchEpisodeForDownload::', null, async () => {
    const {data} = await graphqlClient.query<EpisodeData>({
      query: getEpisodeForDownload,
      variables: {id: episodeId, user},
      fetchPolicy: 'network-only',
    })
    return data.getEpisode ?? null
  })
}

// ---- A page of a show's episodes

export async function fetchLatestEpisodeForSeries({seriesID}: {seriesID?: string | null}): Promise<Partial<Episode>> {
  const user = getUserId()
  if (!user || !seriesID) return {}
  return withFallback('fetchEpisodesBySeries', {}, async () => {
    const {data} = await graphqlClient.query<{episodesBySeries?: ModelConnection<Episode> | null}>({
      query: episodesBySeries,
      variables: {seriesID, user, limit: 1, sortDirection: 'DESC'},
      fetchPolicy: 'network-only',
    })
    return data.episodesBySeries?.items?.[0] ?? {}
  })
}

type EpisodeSearch = WithPolicy & {
  seriesID: string
  /** "0" holds the episodes of a show without seasons. */
  seasonID?: string
  limit: number
  /** Page number, from 0. */
  click?: number
  nextTokenParam?: string | null
  sortDirection?: 'asc' | 'desc'
  sortField?: string
  hasBrimolaPlus?: boolean
  isCarplay?: boolean
}

async function searchPage({seriesID, seasonID = '0', limit, click = 0, nextTokenParam, fetchPolicy, ...o}: EpisodeSearch) {
  const seriesNumber = Number.parseInt(seriesID, 10)
  trace(`Executing searchEpisodes for seriesId: ${seriesNumber}`)
  const filter = {
    seriesID: {eq: seriesNumber},
    or: [{episodeTypeString: {eq: 'full'}}, {episodeTypeString: {eq: 'bonus'}}],
    seasonID: {eq: seasonID},
    // A car screen cannot explain why an episode doesn't play, so free users don't see plus-only episodes there.
    ...(o.isCarplay && !o.hasBrimolaPlus && {publishDate: {exists: true}}),
  }
  const {data} = await graphqlClient.query<{searchEpisodes?: ModelConnection<Episode> | null}>({
    query: searchEpisodes,
    variables: {
      filter,
      from: limit * click,
      limit,
      sortDirection: o.sortDirection,
      sortField: o.sortField,
      user: getUserId(),
      nextToken: nextTokenParam,
    },
    fetchPolicy,
  })
  trace('searchEpisodes response: success')
  return data.searchEpisodes
}

async function fetchSeriesOrderAndImages({seriesID, fetchPolicy}: EpisodeSearch) {
  const {data} = await graphqlClient.query<{getSeries?: Series | null}>({
    query: fetchSingleSeriesOrderAndImages,
    variables: {id: seriesID},
    fetchPolicy,
  })
  return data.getSeries
}

/** Rejects if either of its two requests fails. */
async function searchEpisodesBySeriesID(search: EpisodeSearch): Promise<EpisodeListPage> {
  const options: EpisodeSearch = {fetchPolicy: 'network-only', ...search}
  return logged(
    'searchEpisodesBySeriesID',
    Promise.all([
      logged('searchEpisodesBySeriesID - searchEpisodes', searchPage(options), warn),
      logged('searchEpisodesBySeriesID - fetchSingleSeriesOrderAndImages', fetchSeriesOrderAndImages(options), warn),
    ]).then(([page, series]) => {
      if (!page?.items) throw new Error('The search answered without a list')
      const items = page.items.map(item => ({...item, series: {...series} as Series}))
      return {items, nextToken: page.nextToken ?? null, total: page.total ?? 0}
    }),
    warn,
  )
}

type EpisodeList = {
  limit?: number
  curatedMix?: Pick<CuratedMix, 'id'> | null
  selectedSeason?: Pick<Season, 'id'> | null
  seriesID?: string
  hasSeasons?: boolean
  currentSortFilter?: SortSettings
  pageCount?: number
  setTechnicalError?(hasFailed: boolean): void
  sortDirectionOverride?: string
  hasBrimolaPlus?: boolean
  isCarplay?: boolean
  nextTokenParam?: string | null
}

/** A page of a curated mix, a season or a show without seasons, in the order that the user chose for the show. */
export async function getEpisodeList(o: EpisodeList): Promise<EpisodeListPage> {
  const {seriesID = '', selectedSeason, hasSeasons, hasBrimolaPlus, isCarplay, nextTokenParam} = o
  try {
    if (o.curatedMix?.id) {
      const {episodes, nextToken} = await fetchCuratedMix({curatedMixId: o.curatedMix.id, nextTokenParam, isCarplay, hasBrimolaPlus})
      return {items: episodes, nextToken, total: episodes.length}
    }
    if (hasSeasons && !selectedSeason?.id) throw new Error('No season is selected')
    const chosen = o.currentSortFilter?.[seriesID]?.[SORT] === SORT_OLD_TO_NEW ? 'asc' : 'desc'
    const page = await searchEpisodesBySeriesID({
      seriesID,
      seasonID: hasSeasons ? selectedSeason?.id : undefined,
      limit: o.limit || GET_EPISODES_LIMIT,
      click: o.pageCount,
      sortDirection: (o.sortDirectionOverride?.toLowerCase() as 'asc' | 'desc') || chosen,
      sortField: 'releaseDate',
      hasBrimolaPlus,
      isCarplay,
      nextTokenParam,
    })
    return hasSeasons ? {...page, items: page.items.filter(({seasonID}) => seasonID === selectedSeason?.id)} : page
  } catch (failure) {
    o.setTechnicalError?.(true)
    error('searchEpisodesBySeriesID', {error: errorText(failure)})
    return {items: [], nextToken: null, total: 0}
  }
}

// ---- All episodes of a show, and the next one

type WholeSeries = WithPolicy & {seriesID?: string | null; filter?: object}

/** Requests one page after the other, oldest episode first. Rejects if one fails. */
async function forEachPage({seriesID, filter, fetchPolicy = 'network-only'}: WholeSeries, onPage: (page: Episode[]) => void): Promise<void> {
  if (!getUserId() || !seriesID) return
  let nextToken: string | null | undefined
  do {
    const {data} = await graphqlClient.query<{episodesBySeries?: ModelConnection<Episode> | null}>({
      query: allEpisodesBySeries,
      variables: {seriesID, sortDirection: 'ASC', ...(filter && {filter}), ...(nextToken && {nextToken})},
      fetchPolicy,
    })
    onPage(data.episodesBySeries?.items ?? [])
    nextToken = data.episodesBySeries?.nextToken
  } while (nextToken)
}

/** If a page fails, returns the episodes of the pages before it. */
export async function fetchAllEpisodesForSeries(series: WholeSeries): Promise<Episode[]> {
  const episodes: Episode[] = []
  await withFallback('fetchMoreEpisodesBySeries', undefined, () => forEachPage(series, page => episodes.push(...page)))
  return episodes
}

/** For callers that must not mistake a failed page for the end of the show. */
export async function queryAllEpisodesForSeries(series: WholeSeries): Promise<Episode[]> {
  const episodes: Episode[] = []
  await forEachPage(series, page => episodes.push(...page))
  return episodes
}

type EpisodeInShow = {allEpisodes?: readonly Episode[]; episodeID?: string | null}

/** Skips episodes that the user's tier cannot play. */
export function getNextEpisodeIdWithEntitlementCheck({allEpisodes = [], episodeID, isEntitled}: EpisodeInShow & {isEntitled: boolean}): string | undefined {
  const index = allEpisodes.findIndex(({id}) => id === episodeID)
  return index < 0 ? undefined : allEpisodes.slice(index + 1).find(episode => isEntitled || !isEpisodeExclusive({episode}))?.id
}

const getNextEpisodeId = (current: EpisodeInShow) => getNextEpisodeIdWithEntitlementCheck({...current, isEntitled: true})

export const fetchNextSequentialEpisode = ({episodeID, seriesID}: {episodeID: string; seriesID: string}) =>
  withFallback(
    'fetchNextSequentialEpisode',
    null,
    async () => {
      const allEpisodes = await fetchAllEpisodesForSeries({seriesID})
      const nextId = getNextEpisodeId({allEpisodes, episodeID})
      return nextId ? fetchEpisode({episodeID: nextId}) : null
    },
    error,
  )

type NextEpisodeOptions = {episodeID?: string | null; seriesID?: string | null; skip?: boolean}

export function useNextSequentialEpisode({episodeID, seriesID, skip = false}: NextEpisodeOptions): {episode?: Episode | null; loading: boolean} {
  const isEnabled = !skip && Boolean(episodeID)
  const request = useMemo(() => (isEnabled ? () => queryAllEpisodesForSeries({seriesID}) : null), [isEnabled, seriesID])
  const {data: allEpisodes} = useAsyncData(request)
  const {episode, loading} = useEpisode({episodeID: getNextEpisodeId({allEpisodes: allEpisodes ?? [], episodeID})})
  return {episode, loading: isEnabled && (allEpisodes === undefined || loading)}
}
