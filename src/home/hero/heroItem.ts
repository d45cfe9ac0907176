import {getShowTypes} from '#/data/analytics/playerAttributes'
import type {EventProperties} from '#/data/analytics/track'
import {
  getEpisodeImage,
  getSeasonImage,
  getSeriesImage,
  getTrailerFilename,
  getTrailerFilenameFromSeries,
  getTrailerVideo,
  getTrailerVideoFromSeries,
  IMAGE_STANDARD_SIZES,
  type ImageSource,
} from '#/data/content/artwork'
import {ITEM_TYPES, type ItemType} from '#/data/content/media'
import type {ContentCollectionItem} from '#/data/content/records'
import {TAB_CURATED_MIXES, TAB_EPISODES, TAB_EXTRAS} from '#/data/screens'
import type {HeroInfo} from '#/home/contexts'

// Artwork, navigation parameters and analytics properties of a hero card, by the type of its item.

type Item = ContentCollectionItem

export function getItemType({episode, season, series, curatedMix, action}: Item): ItemType | undefined {
  if (episode?.id) return ITEM_TYPES.EPISODE
  if (season?.id) return ITEM_TYPES.SEASON
  if (series?.id) return ITEM_TYPES.SERIES
  if (curatedMix?.id) return ITEM_TYPES.CURATED_MIX
  return action?.actionType ? ITEM_TYPES.MEDIA : undefined
}

export const getTitle = ({episode, season, series, curatedMix}: Item): string => episode?.title || season?.title || series?.title || curatedMix?.title || ''

/** The item's own image, or else the artwork of its episode, season, show or playlist. */
export function getHeroImage(item: Item): ImageSource {
  const url = item.images?.[0]?.url
  if (url) return {uri: url}
  const size = {width: IMAGE_STANDARD_SIZES.MEDIUM}
  const {episode, season, curatedMix, series} = item
  if (episode?.id) return getEpisodeImage({episode, images: episode.images ?? [], ...size})
  if (season?.id) return getSeasonImage({season, series: season.series, ...size})
  return getSeriesImage({series: series?.id ? series : curatedMix && {images: curatedMix.images}, ...size})
}

/** The trailer that can replace the artwork. */
export const getTrailer = ({episode, season, series}: Item) =>
  episode?.id ? getTrailerVideo(episode) : season?.id ? getTrailerVideo(season) : getTrailerVideoFromSeries(series)

/** Null for a playlist, which does not change the reported info. */
export function getHeroInfo({episode, season, series, action}: Item): HeroInfo | null {
  if (episode) {
    return {
      showName: episode.series?.title,
      episodeName: episode.title,
      episodeId: episode.id,
      trailerFilename: getTrailerFilename(episode),
      showTypes: getShowTypes(episode.series?.genres),
    }
  }
  if (season) {
    return {
      showName: season.series?.title,
      seasonName: season.title,
      seasonId: season.id,
      trailerFilename: getTrailerFilename(season),
      showTypes: getShowTypes(season.series?.genres),
    }
  }
  if (series) {
    return {showName: series.title, showId: series.id, trailerFilename: getTrailerFilenameFromSeries(series), showTypes: getShowTypes(series.genres)}
  }
  return action?.actionType ? {destination: action.destination, actionType: action.actionType} : null
}

/** Analytics properties of a press on the card. */
export function getSelectionProperties(item: Item): EventProperties {
  const {episode, season, series, curatedMix, action} = item
  const selection_type = getItemType(item)
  switch (selection_type) {
    case ITEM_TYPES.EPISODE:
      return {
        selection_type,
        shelf_name: `${episode?.series?.title}: ${episode?.title}`,
        show_name: episode?.series?.title,
        season_name: episode?.season?.title,
        episode_name: episode?.title,
        show_types: getShowTypes(episode?.series?.genres),
      }
    case ITEM_TYPES.SEASON:
      return {
        selection_type,
        shelf_name: `${season?.series?.title}: ${season?.title}`,
        show_name: season?.series?.title,
        season_name: season?.title,
        show_types: getShowTypes(season?.series?.genres),
      }
    case ITEM_TYPES.SERIES:
      return {selection_type, shelf_name: series?.title, show_name: series?.title, show_types: getShowTypes(series?.genres)}
    case ITEM_TYPES.CURATED_MIX:
      return {selection_type, shelf_name: curatedMix?.title, show_name: curatedMix?.title}
    default:
      return {selection_type, destination: action?.destination}
  }
}

/** Parameters of the show screen, or null for items that play instead. */
export function getShowParams(item: Item): object | null {
  const {season, series, curatedMix, tab} = item
  switch (getItemType(item)) {
    case ITEM_TYPES.SERIES:
      return {seriesID: series?.id, series, defaultTabIndex: tab === 'extras' ? TAB_EXTRAS : TAB_EPISODES}
    case ITEM_TYPES.SEASON:
      return {seriesID: season?.series?.id, series: season?.series, selectedSeason: season?.id}
    case ITEM_TYPES.CURATED_MIX:
      return {seriesID: curatedMix?.curatedMixSeries?.items?.[0]?.seriesId, defaultTabIndex: TAB_CURATED_MIXES, curatedMixId: curatedMix?.id}
    default:
      return null
  }
}
