import {toBase64} from '#/core/base64'
import {hostedPicture, type listeningStatsShare, type newListeningStatsShare} from '#/core/config/links'
import {decode} from '#/core/text'
import {getImageUrlByWidth, IMAGE_STANDARD_SIZES} from '#/data/content/artwork'
import type {ImageAsset, Series} from '#/data/content/records'
import {DEFAULT_GENRE_NAME, type EndOfYearStats, formatTotal, type YearInReviewStats} from './yearInReview'

// A share sticker is a picture that the image service composes. Its address has a segment for each layer, and the listener's figures stand in them.

const DEFAULT_IMAGE_URL = hostedPicture('Social%20Images/Brimola%20Default%20Image.png')

/** A text as it stands in a layer: what would end the text or its segment is escaped once more. */
export const urlEncodeText = (text: string): string => encodeURIComponent(text).replaceAll('%25', '%2525').replaceAll('%2C', '%252C').replaceAll('%2F', '%252F')

export const urlEncodeTotalNumber = (total?: number | string | null): string => urlEncodeText(formatTotal(Number.parseInt(String(total), 10)))

/** An address as it stands in a layer. The plain alphabet's "/" would end the segment. */
const encodeAddress = (address: string) => toBase64(new TextEncoder().encode(address)).replaceAll('+', '-').replaceAll('/', '_')

/** The artwork's own address: the image service fetches it itself. */
export const stickerArtwork = (images?: readonly ImageAsset[] | null): string | null =>
  getImageUrlByWidth({images, width: IMAGE_STANDARD_SIZES.SMALL, bypassCloudinaryTransform: true})

export const base64EncodeSeriesImage = (series?: Partial<Series> | null): string => encodeAddress(stickerArtwork(series?.images) ?? DEFAULT_IMAGE_URL)

// The value goes in unchanged, also where it holds a "$".
const fill = (template: string | undefined, value: string): string => (template ?? '').replace('{value}', () => value)

type Templates<Share> = {[Name in keyof Share]?: string}

type OlderSticker = Templates<typeof listeningStatsShare> & {listeningStats: EndOfYearStats}

/** Templates that the configuration lacks leave an empty segment. */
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
  const artwork = (address?: Artwork) => encodeAddress(address || fallbackImageUrl || DEFAULT_IMAGE_URL)
  return [
    share.baseUrl,
    fill(share.totalEpisodesCompletedValue, urlEncodeTotalNumber(listeningStats.totalEpisodesCompleted)),
    fill(share.totalMinutesListenedValue, urlEncodeTotalNumber(listeningStats.totalMinutesListened)),
    fill(share.favoriteGenreValue, urlEncodeText((listeningStats.mostListenedGenre ?? DEFAULT_GENRE_NAME).toUpperCase())),
    fill(share.showTwoImage, artwork(share.showTwoImageUrl)),
    fill(share.showThreeImage, artwork(share.showThreeImageUrl)),
    fill(share.showOneImage, artwork(share.showOneImageUrl)), // over the other two
    share.showNumberLabelBoxOne,
    share.showNumberLabelOne,
    share.showNumberLabelBoxTwo,
    share.showNumberLabelTwo,
    share.showNumberLabelBoxThree,
    share.showNumberLabelThree,
    share.imageUrl,
  ].join('/')
}
