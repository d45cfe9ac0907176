import defaultAvatar from '#/assets/images/default-avatar.png'
import defaultImage from '#/assets/images/default-image.png'
import {IMAGE_ENDPOINT} from '#/core/env'
import {warn} from '#/core/logger/logger'
import {sortByKeyAscending} from './episodeLists'
import type {CinemagraphAsset, DownloadedEpisodeItem, Episode, ImageAsset, Season, Series} from './records'

/** A URL or a bundled image. */
export type ImageSource = {uri: string} | number

/** Pixels, as are all widths here. */
export const IMAGE_STANDARD_SIZES = {SMALL: 400, MEDIUM: 1400, LARGE: 3000} as const

// Each surface can request images in its own width, so that the image service can tell their requests apart.
export const CLOUDINARY_FEATURED_SEASON_IMAGE_WIDTH = 401
export const CLOUDINARY_DOWNLOAD_EPISODE_IMAGE_WIDTH = 402
export const CLOUDINARY_CONTINUE_LISTENING_IMAGE_WIDTH = 403
export const CLOUDINARY_FEATURED_EPISODE_CARD_IMAGE_WIDTH = 404
export const CLOUDINARY_NEW_EPISODE_CARD_IMAGE_WIDTH = 405
export const CLOUDINARY_EPISODE_CARD_IMAGE_WIDTH = 406
export const CLOUDINARY_FEATURED_SERIES_CARD_IMAGE_WIDTH = 407
export const CLOUDINARY_CARPLAY_HELPER_LIST_ITEM_WIDTH = 408
export const CLOUDINARY_CARPLAY_HELPER_TRANSFORM_GENERATE_SERIES_IMAGE_WIDTH = 409
export const CLOUDINARY_CARPLAY_HELPER_GENERATE_ROW_IMAGE_WIDTH = 410
export const CLOUDINARY_CARPLAY_HELPER_FORMAT_ITEM_IMAGE_WIDTH = 411
export const CLOUDINARY_SEASON_FALLBACK_IMAGE_WIDTH = 412
const CLOUDINARY_SERIES_FALLBACK_IMAGE_WIDTH = 413
export const CLOUDINARY_SERIES_CURATED_IMAGE_WIDTH = 414
export const CLOUDINARY_CARPLAY_GET_CAROUSEL_ITEM = 415
export const CLOUDINARY_CARPLAY_CURATED_MIX = 416
export const CLOUDINARY_ANDROIDAUTO_GET_CAROUSEL_ITEM = 417

/** Set from the configuration. Without an account images aren't resized. */
const service = {account: '', hasSpecificWidths: false}
export const configureImageService = (to: Partial<typeof service>) => {
  Object.assign(service, to)
}

type Images = readonly ImageAsset[] | null

type Size = {
  width?: number
  height?: number
  /** The surface's own width, which replaces both if the configuration enables that. */
  cloudinaryWidth?: number
}

// ---- Choosing an image by size

export const getImageWidth = (image?: ImageAsset | null): number => image?.width || 0

const sortImagesByWidth = (images: readonly ImageAsset[]): ImageAsset[] => sortByKeyAscending([...images], getImageWidth)

const findAudioHostImageByWidth = (sortedImages: readonly ImageAsset[], width: number): ImageAsset | undefined =>
  sortedImages.find(image => getImageWidth(image) >= width)

/** The podcast host stores all sizes of an image in one folder, whose name identifies the image. */
export const findAudioHostIdentifier = (url?: string | null): string | null => url?.split('/').at(-2) ?? null

const findSeriesImageByAudioHostID = (images: readonly ImageAsset[], identifier: string | null): ImageAsset | undefined =>
  images.find(({url}) => url && findAudioHostIdentifier(url) === identifier)

/** Returns the URL of the resized image. */
export function getImageCloudinaryTransform({url, width, height, cloudinaryWidth}: Size & {url: string}): string {
  if (!service.account || !width) {
    warn('Cloudinary Transform not performed, invalid id or width')
    return url
  }
  const own = service.hasSpecificWidths && cloudinaryWidth
  return `${IMAGE_ENDPOINT}/${service.account}/image/fetch/w_${own || width},h_${own || height || width}/${url}`
}

/** Returns the URL of the smallest image that is wide enough. If there is none, returns the widest one, resized. */
export function getImageUrlByWidth({
  images,
  width = 900,
  denyList = [],
  bypassCloudinaryTransform = false,
  seriesImages,
  ...size
}: Size & {
  images?: Images
  /** URLs that have failed to load. */
  denyList?: readonly string[]
  bypassCloudinaryTransform?: boolean
  /** The show's images, which may contain the same image in more sizes. */
  seriesImages?: Images
} = {}): string | null {
  const candidates = sortImagesByWidth((images ?? []).filter(({url}) => url && !denyList.includes(url)))
  const wideEnough = findAudioHostImageByWidth(candidates, width)
  if (wideEnough?.url) return wideEnough.url

  const widest = candidates.at(-1)?.url
  if (!widest || bypassCloudinaryTransform) return widest ?? null

  const seriesCandidates = (seriesImages ?? []).filter(({url}) => url)
  if (findSeriesImageByAudioHostID(seriesCandidates, findAudioHostIdentifier(widest))) {
    const seriesImage = findAudioHostImageByWidth(sortImagesByWidth(seriesCandidates), width)
    if (seriesImage?.url) return seriesImage.url
  }
  return getImageCloudinaryTransform({url: widest, width, ...size})
}

const sourceOf = (url: string | null | undefined, fallback: ImageSource = defaultImage): ImageSource => (url ? {uri: url} : fallback)

// ---- Artwork of episodes, seasons, shows and people

/** The path of the image that was stored with the episode's download. */
export function getDownloadedEpisodePath({
  episodeID,
  downloadedEpisodes,
  useSmallThumbnail = false,
}: {
  episodeID?: string | null
  downloadedEpisodes?: readonly DownloadedEpisodeItem[] | null
  useSmallThumbnail?: boolean
}): string | undefined {
  const item = downloadedEpisodes?.find(({episodeData}) => episodeData.episode.id === episodeID)
  return useSmallThumbnail ? item?.seriesSmallImagePath : item?.seriesImagePath
}

export function getSeriesImage({
  series,
  ...choice
}: Size & {series?: Partial<Series> | null; denyList?: readonly string[]; bypassCloudinaryTransform?: boolean}): ImageSource {
  return sourceOf(getImageUrlByWidth({images: series?.images, ...choice}))
}

export function getSeasonImage({season, series, ...size}: Size & {season?: Partial<Season> | null; series?: Partial<Series> | null}): ImageSource {
  return sourceOf(getImageUrlByWidth({images: season?.images, ...size}) ?? getImageUrlByWidth({images: series?.images, ...size}))
}

/** The image that was stored with a download, the episode's own image, or its show's. */
export function getEpisodeImage({
  episode,
  images,
  customDefaultImage,
  downloadedEpisodes,
  useSmallThumbnail,
  seriesImages,
  ...choice
}: Size & {
  episode?: Partial<Episode> | null
  images?: Images
  customDefaultImage?: ImageSource
  denyList?: readonly string[]
  downloadedEpisodes?: readonly DownloadedEpisodeItem[] | null
  useSmallThumbnail?: boolean
  seriesImages?: Images
}): ImageSource {
  const storedPath = episode?.id && getDownloadedEpisodePath({episodeID: episode.id, downloadedEpisodes, useSmallThumbnail})
  if (storedPath) return {uri: `file://${storedPath}`}
  // Null: the episode has no images. Undefined: they were not requested.
  if (episode && images !== undefined && !images?.length) {
    return getSeriesImage({...choice, series: episode.series, cloudinaryWidth: CLOUDINARY_SERIES_FALLBACK_IMAGE_WIDTH})
  }
  return sourceOf(getImageUrlByWidth({images, seriesImages, ...choice}), customDefaultImage)
}

/** Returns a cinemagraph (a looping video) if there is one. */
export function getEpisodeImageOrCinemagraph({
  episode,
  downloadedEpisodes,
  episodeID,
}: {
  episode?: Partial<Episode> | null
  downloadedEpisodes?: readonly DownloadedEpisodeItem[] | null
  episodeID?: string | null
} = {}): ImageSource {
  const storedPath = episodeID && getDownloadedEpisodePath({episodeID, downloadedEpisodes})
  if (storedPath) return {uri: `file://${storedPath}`}

  const owners: ({cinemagraphs?: readonly CinemagraphAsset[] | null; images?: Images} | null | undefined)[] = [episode, episode?.season, episode?.series]
  for (const owner of owners) {
    const url = owner?.cinemagraphs?.[0]?.url
    if (url) return {uri: url}
  }
  for (const owner of owners) {
    const url = getImageUrlByWidth({images: owner?.images, width: IMAGE_STANDARD_SIZES.MEDIUM})
    if (url) return {uri: url}
  }
  return defaultImage
}

export const getAvatarImage = (images?: Images): ImageSource => sourceOf(images?.[0]?.url, defaultAvatar)

/** Whether `getEpisodeImageOrCinemagraph` has returned a cinemagraph. */
export const isVideoUrl = (source?: ImageSource | string | null): boolean =>
  typeof source === 'object' && source !== null && source.uri.split('.').at(-1) === 'mp4'

// ---- Trailers

type WithSeries = {series?: Partial<Series> | null} | null

export function getTrailerVideoFromSeries(series?: Partial<Series> | null): {uri: string} | null {
  const url = series?.videoTrailers?.[0]?.url
  return url ? {uri: url} : null
}
export const getTrailerVideo = (item?: WithSeries) => getTrailerVideoFromSeries(item?.series)

export const getTrailerFilenameFromSeries = (series?: Partial<Series> | null): string | undefined => getTrailerVideoFromSeries(series)?.uri.split('/').at(-1)
export const getTrailerFilename = (item?: WithSeries) => getTrailerFilenameFromSeries(item?.series)
