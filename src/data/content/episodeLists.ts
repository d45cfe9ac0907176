import {isEpisodeComplete} from './progress'
import type {DownloadedEpisodeItem, Episode} from './records'

export const SORT_NEW_TO_OLD = 'SortNew'
export const SORT_OLD_TO_NEW = 'SortOld'
export const DEFAULT_SORT_SERIALIZED = SORT_OLD_TO_NEW
export const DEFAULT_SORT_NONSERIALIZED = SORT_NEW_TO_OLD

/** Keys of the order and of the filter inside a choice. */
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

/** How the listener wants one show's episodes. */
export type SeriesSortFilter = {[SORT]: string; [FILTER]: Filter}
/** What was chosen in one place: a show, or the browse screen. */
export type SortChoice = Readonly<Record<string, string | string[] | null>>
/** By series id, and "browse" for the browse screen. */
export type SortSettings = Readonly<Record<string, SortChoice>>
