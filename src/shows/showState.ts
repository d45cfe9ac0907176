import {getHasSeasons, SERIES_ORDER_NON_SERIALIZED} from '#/data/content/media'
import type {CuratedMix, Episode, Season, Series} from '#/data/content/records'
import {type ShowRouteParams, TAB_CURATED_MIXES, TAB_EPISODES, TAB_EXTRAS} from '#/data/screens'
import {SCROLL_VIEW_TOP_OFFSET} from './layout'

// Selectors for the show page: they combine the show's data, the route parameters and the user's choices.

/** Converts the id to a string, as in the data. Undefined if it is not numeric. */
export const getSeriesID = (seriesID: ShowRouteParams['seriesID']): string | undefined =>
  seriesID === null || seriesID === undefined || seriesID === '' || Number.isNaN(Number(seriesID)) ? undefined : String(seriesID)

export const isSerialized = (series?: Series | null): boolean => series?.order !== SERIES_ORDER_NON_SERIALIZED

export const getCuratedMixes = (series?: Series | null): CuratedMix[] =>
  (series?.curatedMix?.items ?? []).flatMap(({curatedMix}) => (curatedMix?.id ? curatedMix : []))

/** The requested season, else the featured one, else the last. `featuredSeason` is a season number, possibly as a string. */
export function chooseSeason({series, seasonID}: {series?: Series | null; seasonID?: string}): Season | undefined {
  const seasons = series?.seasons?.items ?? []
  const featured = Number(series?.featuredSeason ?? Number.NaN)
  return seasons.find(({id}) => id === seasonID) ?? seasons.find(({seasonNumber}) => seasonNumber === featured) ?? seasons.at(-1)
}

export const chooseCuratedMix = (mixes: readonly CuratedMix[], mixID?: string): CuratedMix | undefined => mixes.find(({id}) => id === mixID) ?? mixes[0]

type Content = {series?: Series | null; extrasEpisodes: readonly Episode[]}

export const getTabs = ({series, extrasEpisodes}: Content) => [
  {label: 'All Episodes', index: TAB_EPISODES, display: true},
  {label: 'Playlists', index: TAB_CURATED_MIXES, display: getCuratedMixes(series).length > 0},
  {label: 'Extras', index: TAB_EXTRAS, display: Boolean(series?.episodeCountTrailer) || extrasEpisodes.length > 0},
]

type TabOptions = Content & {
  /** The tab that the user pressed last. */
  pressedTab?: number
  /** The tab from the route parameters. */
  defaultTabIndex?: number
  hasFetchedExtras: boolean
}

/** Falls back to the episodes if the tab from the route is empty. */
export function getShownTab({pressedTab, defaultTabIndex = TAB_EPISODES, hasFetchedExtras, series, extrasEpisodes}: TabOptions): number {
  if (pressedTab !== undefined) return pressedTab
  const isEmpty =
    (defaultTabIndex === TAB_CURATED_MIXES && series && !getCuratedMixes(series).length) ||
    (defaultTabIndex === TAB_EXTRAS && hasFetchedExtras && !extrasEpisodes.length)
  return isEmpty ? TAB_EPISODES : defaultTabIndex
}

type PickerOptions = {tab: number; series?: Series | null; selectedSeason?: Season}

/** Whether to show the season or playlist picker. */
export function showsPicker({tab, series, selectedSeason}: PickerOptions): boolean {
  if (tab !== TAB_EPISODES) return tab === TAB_CURATED_MIXES
  return getHasSeasons(series) && series?.seasons?.items?.length !== 1 && Boolean(selectedSeason) && series?.episodeCountFull !== 0
}

const HEADER_HEIGHT = 48
// Slightly less than the real heights, so that the page can scroll far enough to pin the tabs above a short list.
const TAB_STRIP_HEIGHT = 48
const PICKER_HEIGHT = 28

/** Distance between the top of the scrolling page and the pinned tabs. */
export const getHeaderInset = (headerMarginTop: number): number => HEADER_HEIGHT - SCROLL_VIEW_TOP_OFFSET + headerMarginTop

type ListHeightOptions = {pageHeight: number; headerInset: number; hasPicker: boolean}

/** Minimum height of a short list, so that the page can still scroll until the tabs are pinned. */
export const getMinimumListHeight = ({pageHeight, headerInset, hasPicker}: ListHeightOptions): number =>
  Math.max(pageHeight - headerInset - TAB_STRIP_HEIGHT - (hasPicker ? PICKER_HEIGHT : 0), 0)
