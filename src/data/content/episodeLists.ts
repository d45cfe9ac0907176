import {isEpisodeComplete} from './progress'
import type {DownloadedEpisodeItem, Episode} from './records'

export const SORT_NEW_TO_OLD = 'SortNew'
export const SORT_OLD_TO_NEW = 'SortOld'
const DEFAULT_SORT_SERIALIZED = SORT_OLD_TO_NEW
const DEFAULT_SORT_NONSERIALIZED = SORT_NEW_TO_OLD

/** Keys of a `SeriesSortFilter` */
export const SORT = 'Sort By'
export const FILTER = 'Filter'

export const Filter = {
  FILTER_ALL_EPISODES: 'FilterAll',
  FILTER_UNPLAYED: 'FilterUnplayed',
  FILTER_DOWNLOADS: 'FilterDownloads',
  FILTER_COMPLETED: 'FilterCompleted',
  FILTER_SCRUB: 'FilterScrub',
} as const
export type Filter = (typeof Filter)[keyof typeof Filter]

/** Ordinary shows, and shows tied to a product. */
export const SERIES_TYPE = {PODCAST: 'Podcast', PRODUCT_TIE_IN: 'Product Tie in'} as const

/** The order and filter that the user has chosen for a show. */
export type SeriesSortFilter = {[SORT]: string; [FILTER]: Filter}
/** The choices for one show or for the browse screen. */
export type SortChoice = Readonly<Record<string, string | string[] | null>>
/** By series id, and "browse" for the browse screen. */
export type SortSettings = Readonly<Record<string, SortChoice>>

// ---- Sorting

type Key = string | number | null | undefined
type KeyOf<Item> = (item: Item) => Key

const compareKeys = (a: Key, b: Key) => (a === b ? 0 : (a as number) < (b as number) ? -1 : 1)

/** Sorts in place, so copy query results first. The second key decides if the first ones are equal. */
const sortByKey =
  (direction: 1 | -1) =>
  <Item>(list: Item[], key: KeyOf<Item>, secondKey: KeyOf<Item> = () => 0): Item[] =>
    list.sort((a, b) => direction * (compareKeys(key(a), key(b)) || compareKeys(secondKey(a), secondKey(b))))

export const sortByKeyAscending = sortByKey(1)
export const sortByKeyDescending = sortByKey(-1)

export function sortEpisodes<Item extends Partial<Episode>>({
  episodes,
  isSerialized = false,
  sortBy = isSerialized ? DEFAULT_SORT_SERIALIZED : DEFAULT_SORT_NONSERIALIZED,
  sortKeyFunction = episode => episode.releaseDate,
  secondarySortKeyFunction,
}: {
  episodes: Item[]
  isSerialized?: boolean
  sortBy?: string
  sortKeyFunction?: KeyOf<Item>
  secondarySortKeyFunction?: KeyOf<Item>
}): Item[] {
  const sort = sortBy === SORT_OLD_TO_NEW ? sortByKeyAscending : sortByKeyDescending
  return sort(episodes, sortKeyFunction, secondarySortKeyFunction)
}

/** The user's choice for the show, or the default, under the show's id. */
export function getInitialSortFilter(seriesID: string, settings: SortSettings, isSerialized: boolean): Record<string, SeriesSortFilter> {
  const chosen = settings[seriesID] as SeriesSortFilter | undefined
  const byDefault = {[SORT]: isSerialized ? DEFAULT_SORT_SERIALIZED : DEFAULT_SORT_NONSERIALIZED, [FILTER]: Filter.FILTER_ALL_EPISODES}
  return {[seriesID]: chosen ?? byDefault}
}

// ---- Filters

export type ParentIds = {seriesID?: string | null; seasonID?: string | null}

/** Compares the season in a show with seasons, otherwise the show. */
const belongsTo =
  ({seriesID, seasonID, hasSeasons}: ParentIds & {hasSeasons?: boolean}) =>
  (episode: ParentIds) =>
    hasSeasons ? episode.seasonID === (seasonID ?? '') : episode.seriesID === (seriesID ?? '')

export const findDownloads = ({downloadedEpisodes, ...parent}: ParentIds & {downloadedEpisodes?: DownloadedEpisodeItem[]; hasSeasons?: boolean}) =>
  (downloadedEpisodes ?? []).filter(({episodeData}) => belongsTo(parent)(episodeData.episode))

export function filterBy<Item extends Episode>({
  filterBy: filter,
  episodes = [],
  completedEpisodes = [],
  ...downloads
}: ParentIds & {
  filterBy?: string
  episodes?: Item[]
  completedEpisodes?: Pick<Episode, 'id'>[]
  downloadedEpisodes?: DownloadedEpisodeItem[]
  hasSeasons?: boolean
}): (Item | Episode)[] {
  switch (filter) {
    case Filter.FILTER_UNPLAYED: {
      const completed = new Set(completedEpisodes.map(({id}) => id))
      return episodes.filter(episode => !completed.has(episode.id) && !isEpisodeComplete({episode}))
    }
    case Filter.FILTER_DOWNLOADS:
      return findDownloads(downloads).map(({episodeData}) => episodeData.episode)
    case Filter.FILTER_COMPLETED:
      return episodes.filter(episode => isEpisodeComplete({episode}))
    default:
      return episodes
  }
}

type ListOf<Item, Extracted, Returned> = ParentIds & {
  episodes?: readonly Item[] | null
  /** Returns the record with the ids of show and season. */
  itemExtractor: (item: Item) => Extracted
  returnedItemExtractor?: (item: Extracted) => Returned
}

/** Filters by show and, if there is one, by season. */
export function reduceBySeriesAndSeason<Item, Extracted extends ParentIds, Returned = Extracted>({
  episodes,
  seriesID,
  seasonID,
  itemExtractor,
  returnedItemExtractor = item => item as unknown as Returned,
}: ListOf<Item, Extracted, Returned>): Returned[] {
  const found = (episodes ?? []).map(itemExtractor).filter(item => item.seriesID === seriesID && (!seasonID || item.seasonID === seasonID))
  return found.map(returnedItemExtractor)
}

export function getFilteredEpisodes<Item extends Episode>({
  episodes = [],
  downloadedEpisodes = [],
  completedEpisodeIDs = new Set(),
  currentFilter,
  seriesID,
  seasonID,
}: ParentIds & {
  episodes?: readonly Item[]
  downloadedEpisodes?: readonly DownloadedEpisodeItem[]
  completedEpisodeIDs?: ReadonlySet<string>
  currentFilter?: string
}): (Item | Episode)[] {
  switch (currentFilter) {
    case Filter.FILTER_UNPLAYED:
      return episodes.filter(({id}) => !completedEpisodeIDs.has(id))
    case Filter.FILTER_DOWNLOADS:
      return reduceBySeriesAndSeason({episodes: downloadedEpisodes, seriesID, seasonID, itemExtractor: ({episodeData}) => episodeData.episode})
    default:
      return [...episodes]
  }
}
