import {getHasSeasons, SERIES_ORDER_NON_SERIALIZED} from '#/data/content/media'
import type {CuratedMix, Episode, Season, Series} from '#/data/content/records'
import {type ShowParams, TAB_CURATED_MIXES, TAB_EPISODES, TAB_EXTRAS} from '#/data/screens'
import {SCROLL_VIEW_TOP_OFFSET} from './layout'

// What the show's page makes of its record, its route and the listener's choices.

/** Records know their ids as texts. What is not a number names no show. */
export const getSeriesID = (seriesID: ShowParams['seriesID']): string | undefined =>
  seriesID === null || seriesID === undefined || seriesID === '' || Number.isNaN(Number(seriesID)) ? undefined : String(seriesID)

export const isSerialized = (series?: Series | null): boolean => series?.order !== SERIES_ORDER_NON_SERIALIZED

export const getCuratedMixes = (series?: Series | null): CuratedMix[] =>
  (series?.curatedMix?.items ?? []).flatMap(({curatedMix}) => (curatedMix?.id ? curatedMix : []))

/** The season that was asked for, the featured one, or the last. The featured one is named by its number, perhaps as a text. */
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

type TabWish = Content & {
  /** The tab that the listener pressed last. */
  pressedTab?: number
  /** The tab that the route asks for. */
  defaultTabIndex?: number
  hasFetchedExtras: boolean
}

/** A route may ask for a tab that turns out to be empty. */
export function getShownTab({pressedTab, defaultTabIndex = TAB_EPISODES, hasFetchedExtras, series, extrasEpisodes}: TabWish): number {
  if (pressedTab !== undefined) return pressedTab
  const isEmpty =
    (defaultTabIndex === TAB_CURATED_MIXES && series && !getCuratedMixes(series).length) ||
    (defaultTabIndex === TAB_EXTRAS && hasFetchedExtras && !extrasEpisodes.length)
  return isEmpty ? TAB_EPISODES : defaultTabIndex
}

type PickerPlace = {tab: number; series?: Series | null; selectedSeason?: Season}

/** Whether the listener may choose among seasons, or among playlists. */
export function showsPicker({tab, series, selectedSeason}: PickerPlace): boolean {
  if (tab !== TAB_EPISODES) return tab === TAB_CURATED_MIXES
  return getHasSeasons(series) && series?.seasons?.items?.length !== 1 && Boolean(selectedSeason) && series?.episodeCountFull !== 0
}

const HEADER_HEIGHT = 48
// A little less than they take: with a shorter list under them the tabs would never be pinned.
const TAB_STRIP_HEIGHT = 48
const PICKER_HEIGHT = 28

/** How far the tabs, once they are pinned, stand below the top of the scrolling page. In points, as all heights. */
export const getHeaderInset = (headerMarginTop: number): number => HEADER_HEIGHT - SCROLL_VIEW_TOP_OFFSET + headerMarginTop

type Room = {pageHeight: number; headerInset: number; hasPicker: boolean}

/** What a short list fills, so that the tabs can be pinned above it and nothing of it goes under them. */
export const getMinimumListHeight = ({pageHeight, headerInset, hasPicker}: Room): number =>
  Math.max(pageHeight - headerInset - TAB_STRIP_HEIGHT - (hasPicker ? PICKER_HEIGHT : 0), 0)
