import {toBase64} from '#/core/base64'
import {hostedPicture, type listeningStatsShare, type newListeningStatsShare} from '#/core/config/links'
import {decode} from '#/core/text'
import {getImageUrlByWidth, IMAGE_STANDARD_SIZES} from '#/data/content/artwork'
import type {ImageAsset, Series} from '#/data/content/records'
import {DEFAULT_GENRE_NAME, type EndOfYearStats, formatTotal, type YearInReviewStats} from './yearInReview'

// The image service composes a share sticker from its URL: one path segment for each layer, filled with the user's stats.

const DEFAULT_IMAGE_URL = hostedPicture('Social%20Images/Brimola%20Default%20Image.png')

/** Encodes a text for a layer. Percent signs, commas and slashes are encoded twice, as they would end the text or its segment. */
export const urlEncodeText = (text: string): string => encodeURIComponent(text).replaceAll('%25', '%2525').replaceAll('%2C', '%252C').replaceAll('%2F', '%252F')

export const urlEncodeTotalNumber = (total?: number | string | null): string => urlEncodeText(formatTotal(Number.parseInt(String(total), 10)))

/** Encodes a URL for a layer, as URL-safe Base64: a "/" would end the segment. */
const encodeUrl = (address: string) => toBase64(new TextEncoder().encode(address)).replaceAll('+', '-').replaceAll('/', '_')

/** The artwork's original URL, which the image service fetches itself. */
export const stickerArtwork = (images?: readonly ImageAsset[] | null): string | null =>
  getImageUrlByWidth({images, width: IMAGE_STANDARD_SIZES.SMALL, bypassCloudinaryTransform: true})

export const base64EncodeSeriesImage = (series?: Partial<Series> | null): string => encodeUrl(stickerArtwork(series?.images) ?? DEFAULT_IMAGE_URL)

// A function as replacement, so that "$" in the value has no special meaning.
const fill = (template: string | undefined, value: string): string => (template ?? '').replace('{value}', () => value)

type Templates<Share> = {[Name in keyof Share]?: string}

type OlderSticker = Templates<typeof listeningStatsShare> & {listeningStats: EndOfYearStats}

/** Templates missing in the configuration leave an empty segment. */
export function generateCloudinaryApiUrl({listeningStats, ...share}: OlderSticker): string {
  const {firstShow, mostListenedToShow, totalMinutesListened, totalEpisodesCompleted} = listeningStats
  const title = (series?: Partial<Series> | null) => urlEncodeText(decode(series?.title || 'N/A'))
  return [
    share.baseUrl,
    fill(share.mostListenedToShowImage, base64EncodeSeriesImage(mostListenedToShow)),
    share.mostListenedToShowTitle,
    fill(share.mostListenedToShowValue, title(mostListenedToShow)),
    share.totalMinutesListenedTitle,
    fill(share.totalMinutesListenedValue, urlEncodeTotalNumber(totalMinutesListened)),
    share.totalEpisodesCompletedTitle,
    fill(share.totalEpisodesCompletedValue, urlEncodeTotalNumber(totalEpisodesCompleted)),
    share.firstShowTitle,
    share.firstShowImage ? fill(share.firstShowImage, base64EncodeSeriesImage(firstShow)) : fill(share.firstShowValue, title(firstShow)),
    share.imageUrl,
  ].join('/')
}

type Artwork = string | null

type NewerSticker = Templates<typeof newListeningStatsShare> & {
  listeningStats: YearInReviewStats
  showOneImageUrl?: Artwork
  showTwoImageUrl?: Artwork
  showThreeImageUrl?: Artwork
  fallbackImageUrl?: string
}

export function newGenerateCloudinaryApiUrl({listeningStats, fallbackImageUrl, ...share}: NewerSticker): string {
  const artwork = (address?: Artwork) => encodeUrl(address || fallbackImageUrl || DEFAULT_IMAGE_URL)
  return [
    share.baseUrl,
    fill(share.totalEpisodesCompletedValue, urlEncodeTotalNumber(listeningStats.totalEpisodesCompleted)),
    fill(share.totalMinutesListenedValue, urlEncodeTotalNumber(listeningStats.totalMinutesListened)),
    fill(share.favoriteGenreValue, urlEncodeText((listeningStats.mostListenedGenre ?? DEFAULT_GENRE_NAME).toUpperCase())),
    fill(share.showTwoImage, artwork(share.showTwoImageUrl)),
    fill(share.showThreeImage, artwork(share.showThreeImageUrl)),
    fill(share.showOneImage, artwork(share.showOneImageUrl)), // must come last: it covers the other two
    share.showNumberLabelBoxOne,
    share.showNumberLabelOne,
    share.showNumberLabelBoxTwo,
    share.showNumberLabelTwo,
    share.showNumberLabelBoxThree,
    share.showNumberLabelThree,
    share.imageUrl,
  ].join('/')
}
