import {warn} from '#/core/logger/logger'
import {htmlToText} from '#/core/text'
import {
  CLOUDINARY_CARPLAY_CURATED_MIX,
  CLOUDINARY_CARPLAY_HELPER_FORMAT_ITEM_IMAGE_WIDTH,
  CLOUDINARY_CARPLAY_HELPER_GENERATE_ROW_IMAGE_WIDTH,
  CLOUDINARY_CARPLAY_HELPER_LIST_ITEM_WIDTH,
  CLOUDINARY_CARPLAY_HELPER_TRANSFORM_GENERATE_SERIES_IMAGE_WIDTH,
  getImageCloudinaryTransform,
  getImageWidth,
} from '#/data/content/artwork'
import {EPISODE_TYPE_FULL, isEpisodeExclusive} from '#/data/content/media'
import type {CuratedMix, DownloadedEpisodeItem, Episode, ImageAsset, Season, Series, UserFavoriteSeries} from '#/data/content/records'
import type {RootState} from '#/data/store/rootReducer'
import {getProgress, isPlus} from '#/data/store/selectors'
import {type EpisodeDetailInput, shapeEpisodeDetailText} from './detailText'
import {ITEM_TYPE} from './vocabulary'

/** An entry of a car's list. Both cars convert it to their own format. */
export type CarItem = {
  id: string
  /** What the entry opens: one of `ITEM_TYPE`, or the type of a row of Home. */
  type: string
  text: string
  detailText: string
  imageUrl?: string
  seriesId?: string | null
  order?: string | null
  /** The entries behind it, if they are known before it is opened. */
  items?: CarItem[]
  /** 0 to 1. */
  percentComplete?: number
  detail?: EpisodeDetailInput
  isDownload?: boolean
  /** Played from the downloads, so the next download follows instead of the show's next episode. */
  isFromDownloads?: boolean
  /** Played from this mix, so the mix continues instead of the show. */
  curatedMixId?: string
}

/** The state that entries depend on, besides their own data. */
export type Viewer = Pick<RootState, 'episodeList' | 'listeningHistory'> & {
  isEntitled: boolean
  imageSize: number
  playing: {id?: string; minutesRemaining: number | null}
}

export function getViewer(state: RootState): Viewer {
  const {audioPlayer, carplay, episodeList, listeningHistory} = state
  const playing = {id: audioPlayer.currentEpisode?.id, minutesRemaining: audioPlayer.minutesRemaining}
  return {episodeList, listeningHistory, isEntitled: isPlus(state), imageSize: carplay.imageSize, playing}
}

type Images = readonly ImageAsset[] | null | undefined
type Sizing = {cloudinaryWidth?: number; bypassCloudinary?: boolean}

/** Returns the URL of the last image, resized to the car's image size if it is larger. */
export function getSizedImageUrl({imageSize}: Viewer, images: Images, {cloudinaryWidth, bypassCloudinary}: Sizing = {}): string | undefined {
  const image = images?.at(-1)
  if (!image?.url) return undefined
  const width = getImageWidth(image)
  if (width && (width <= imageSize || bypassCloudinary)) return image.url
  return getImageCloudinaryTransform({url: image.url, width: imageSize, height: imageSize, cloudinaryWidth})
}

// ---- Shows, seasons and mixes

const pluralize = (count: number, noun: string) => `${count} ${noun}${count === 1 ? '' : 's'}`

export function generateSeriesItem(viewer: Viewer, series: Partial<Series> & {id: string}, sizing: Sizing = {}): CarItem {
  const {id, title, seasonCount, order} = series
  const episodes = pluralize(series.episodeCountFull ?? 0, 'Episode')
  const cloudinaryWidth = CLOUDINARY_CARPLAY_HELPER_TRANSFORM_GENERATE_SERIES_IMAGE_WIDTH
  return {
    id,
    type: seasonCount ? ITEM_TYPE.SERIES_WITH_SEASONS : ITEM_TYPE.SERIES,
    text: htmlToText(title ?? ''),
    detailText: seasonCount ? `${pluralize(seasonCount, 'Season')} • ${episodes}` : episodes,
    imageUrl: getSizedImageUrl(viewer, series.images, {cloudinaryWidth, ...sizing}),
    seriesId: id,
    order,
  }
}

/** Converts a followed show, from either the server's list or the store. */
export function parseShowsCollection(viewer: Viewer, show: UserFavoriteSeries | Series): CarItem {
  const images = 'image' in show && show.image ? [show.image] : 'images' in show ? show.images : null
  if (!images?.length) warn('No image found for show', {id: show.id, title: show.title})
  const item = generateSeriesItem(viewer, {...show, images}, {cloudinaryWidth: CLOUDINARY_CARPLAY_HELPER_LIST_ITEM_WIDTH})
  return show.seasonCount || show.episodeCountFull ? item : {...item, detailText: ''}
}

/** "Season 2: The Crossing", or just "Season 2" if that is the whole title. */
function titleOfSeason({title, seasonNumber}: Season): string {
  const numbered = `Season ${seasonNumber || ''}`
  return title === numbered ? title : `${numbered}: ${htmlToText(title ?? '')}`
}

const countOfEpisodes = (...counts: (number | null | undefined)[]) => {
  const count = counts.find(Boolean)
  return count === undefined ? '' : `${count} Episodes`
}

type Show = Pick<CarItem, 'imageUrl' | 'order' | 'seriesId'>

/** Falls back to the show's image. */
export function generateSeasonItem(viewer: Viewer, season: Season, show: Show, sizing: Sizing = {}): CarItem {
  const cloudinaryWidth = CLOUDINARY_CARPLAY_HELPER_GENERATE_ROW_IMAGE_WIDTH
  return {
    id: season.id,
    type: ITEM_TYPE.SEASON,
    text: titleOfSeason(season),
    detailText: countOfEpisodes(season.episodeCountFull, season.episodeCount),
    imageUrl: getSizedImageUrl(viewer, season.images, {cloudinaryWidth, ...sizing}) ?? show.imageUrl,
    seriesId: season.series?.id ?? show.seriesId,
    order: show.order,
  }
}

/** Whether the user can play it. Free users need an episode of the free feed in a show or season. */
export function isAuthorizedRowItem(type: CarItem['type'], record: Partial<Episode> & Pick<Season, 'episodes'>, isEntitled: boolean): boolean {
  if (isEntitled) return true
  if (type === ITEM_TYPE.EPISODE) return !isEpisodeExclusive({episode: record})
  if (type !== ITEM_TYPE.SERIES && type !== ITEM_TYPE.SEASON) return true
  return Boolean(record.episodes?.items?.some(episode => episode.episodeType === EPISODE_TYPE_FULL && !isEpisodeExclusive({episode})))
}

export const generateSeasonItems = (viewer: Viewer, seasons: readonly Season[], show: Show): CarItem[] =>
  seasons.filter(season => isAuthorizedRowItem(ITEM_TYPE.SEASON, season, viewer.isEntitled)).map(season => generateSeasonItem(viewer, season, show))

export function generateCuratedMixItem(viewer: Viewer, mix: CuratedMix & {episodeCountFull?: number; episodeCount?: number}, sizing: Sizing = {}): CarItem {
  const show = mix.curatedMixSeries?.items?.[0]
  return {
    id: show?.curatedMixId ?? mix.id,
    type: ITEM_TYPE.CURATED_MIX,
    text: htmlToText(mix.title ?? ''),
    detailText: countOfEpisodes(mix.episodeCountFull, mix.episodeCount, mix.curatedMixEpisodes?.items?.length),
    imageUrl:
      getSizedImageUrl(viewer, mix.images, {cloudinaryWidth: CLOUDINARY_CARPLAY_CURATED_MIX, ...sizing}) ?? getSizedImageUrl(viewer, show?.series?.images),
    seriesId: show?.seriesId,
  }
}

// ---- Episodes

function detailOf(viewer: Viewer, episode: Episode): EpisodeDetailInput {
  const {duration, durationPlus, episodeNumber, episodeType, publishDate, publishDatePlus, releaseDate, releaseDatePlus, season, series} = episode
  const seasonNumber = episode.seasonNumber || season?.seasonNumber
  const times = {duration, durationPlus, publishDate, publishDatePlus, releaseDate, releaseDatePlus}
  return {
    ...times,
    episodeNumber,
    episodeType,
    seasonNumber,
    hasSeason: Boolean(season || seasonNumber),
    hasBrimolaPlus: viewer.isEntitled,
    order: series?.order,
    percentageCompleted: getProgress(viewer, episode),
  }
}

export function generateEpisodeItem(viewer: Viewer, episode: Episode): CarItem {
  const {playing} = viewer
  const detail = detailOf(viewer, episode)
  const minutesRemainingOverride = episode.id === playing.id ? playing.minutesRemaining : null
  const images = episode.images?.length ? episode.images : episode.series?.images
  return {
    id: episode.id,
    type: ITEM_TYPE.EPISODE,
    text: htmlToText(episode.title ?? ''),
    ...shapeEpisodeDetailText({...detail, minutesRemainingOverride}),
    imageUrl: getSizedImageUrl(viewer, images, {cloudinaryWidth: CLOUDINARY_CARPLAY_HELPER_FORMAT_ITEM_IMAGE_WIDTH}),
    seriesId: episode.series?.id ?? episode.seriesID,
    detail,
  }
}

export const generateEpisodeItems = (viewer: Viewer, episodes: readonly Episode[]): CarItem[] => episodes.map(episode => generateEpisodeItem(viewer, episode))

/** Uses the image stored on the phone. */
export const generateDownloadedEpisodeItems = (viewer: Viewer, downloads: readonly DownloadedEpisodeItem[]): CarItem[] =>
  downloads.map(({episodeData, seriesSmallImagePath}) => ({
    ...generateEpisodeItem(viewer, episodeData.episode),
    imageUrl: seriesSmallImagePath,
    isDownload: true,
  }))

/** Updates the entry's text and progress bar with newer progress. */
export const withProgress = (item: CarItem, percentageCompleted: number): CarItem =>
  item.detail ? {...item, ...shapeEpisodeDetailText({...item.detail, percentageCompleted})} : item
