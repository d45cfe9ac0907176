import {getShowTypes} from '#/data/analytics/playerAttributes'
import type {EventProperties} from '#/data/analytics/track'
import {ITEM_TYPES} from '#/data/content/media'
import type {CuratedMix, Episode, Season, Series} from '#/data/content/records'
import {SCREEN_SEARCH_COLLECTION} from '#/data/screens'

/** The content of a card. The first record that is set decides which card is rendered. */
export type FeaturedItem = {
  id?: string | null
  series?: Series | null
  season?: Season | null
  episode?: Episode | null
  curatedMix?: (CuratedMix & {episodeCount?: number | null}) | null
  /** Whether the season is for Plus users only. */
  exclusiveSeason?: boolean | null
}

/** The position of a card. Indexes start at 0. */
export type CardPlace = {rowIndex: number; columnIndex: number; shelfName: string; shelfSource: string; collectionScreenTitle?: string}

function describe({series, season, episode, curatedMix}: FeaturedItem): EventProperties {
  if (series) return {selection_type: ITEM_TYPES.SERIES, show_name: series.title, show_types: getShowTypes(series.genres)}
  if (season) {
    const {title, series: show} = season
    return {selection_type: ITEM_TYPES.SEASON, show_name: show?.title, season_name: title, show_types: getShowTypes(show?.genres)}
  }
  if (episode) {
    const {title, series: show, season: part} = episode
    return {selection_type: ITEM_TYPES.EPISODE, show_name: show?.title, season_name: part?.title, episode_name: title, show_types: getShowTypes(show?.genres)}
  }
  return {selection_type: ITEM_TYPES.CURATED_MIX, show_name: curatedMix?.title}
}

/** Analytics properties of a press on a card. */
export const selectionProperties = (
  item: FeaturedItem,
  {rowIndex, columnIndex, shelfName, shelfSource, collectionScreenTitle}: CardPlace,
): EventProperties => ({
  ...describe(item),
  ...(collectionScreenTitle && {collection_label: collectionScreenTitle, screen_name: SCREEN_SEARCH_COLLECTION}),
  shelf_source: shelfSource,
  shelf_type: 'Featured Content',
  shelf_name: shelfName,
  shelf_selection: rowIndex + 1,
  position_on_shelf_selection: columnIndex + 1,
})
