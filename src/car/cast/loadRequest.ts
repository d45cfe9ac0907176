import {decode} from '#/core/text'
import {getImageCloudinaryTransform, IMAGE_STANDARD_SIZES} from '#/data/content/artwork'
import {getMediaUrl, SERIES_ORDER_SERIALIZED} from '#/data/content/media'
import type {Episode, ImageAsset} from '#/data/content/records'
import type {RootState} from '#/data/store/rootReducer'
import {isPlus} from '#/data/store/selectors'
import type {PoolSession} from '#/platform/userPool/contract'

type Start = {
  autoplay: boolean
  /** Seconds. */
  startTime: number
}

/** The receiver signs its own requests. None of this may be logged or kept. */
type Listener = {session: PoolSession | null; userId: string | null}

/** What a receiver's screen can show without scaling. */
const WIDEST = IMAGE_STANDARD_SIZES.MEDIUM

function describeImage({url, width, height}: ImageAsset) {
  if (width && width <= WIDEST) return {url, width, height}
  const side = IMAGE_STANDARD_SIZES.LARGE
  return {url: url && getImageCloudinaryTransform({url, width: side, height: side}), width: side, height: side}
}

function findArtwork({images, season, series}: Episode): ImageAsset | undefined {
  const owner = [images, season?.images, series?.images].find(candidates => candidates?.length)
  return owner?.[0]
}

/**
 * The whole of what a receiver is told about the current episode, read from one moment of the store: a later one may belong to the next
 * episode. Nothing when the episode has no stream that a receiver can play.
 */
export function describeLoad(state: RootState, {autoplay, startTime}: Start) {
  const {audioPlayer, customer} = state
  const {currentEpisode: episode, duration, speed} = audioPlayer
  const stream = episode && getMediaUrl({episode, isBrimolaPlus: isPlus(state)})
  if (!stream) return null
  const {season, series} = episode
  const artwork = findArtwork(episode)
  const mediaInfo = {
    contentId: episode.id,
    contentUrl: stream.url,
    contentType: `audio/${stream.contentType}`,
    metadata: {
      images: artwork && [describeImage(artwork)],
      title: decode(episode.title),
      subtitle: '', // episodes have none here, and a receiver's screen wants one
      broadcastDate: episode.releaseDate ? `${episode.releaseDate.slice(0, -5)}Z` : undefined,
    },
    streamDuration: duration,
    streamType: 'buffered',
    customData: {
      id: episode.id,
      authorize: false,
      seriesId: episode.seriesID,
      seasonId: episode.seasonID,
      audioType: 'stereo',
      spatialAudio: false,
      seasonTitle: decode(season?.title),
      episode: episode.episodeNumber,
      season: season?.seasonNumber,
      seriesTitle: decode(series?.title),
      genres: (series?.genres?.items ?? []).flatMap(({genre}) => (genre ? [genre.name] : [])),
      seriesOrderSerialized: series?.order === SERIES_ORDER_SERIALIZED,
    },
  }
  const customerId = customer.customer.id
  return ({session, userId}: Listener) => {
    const tokens = [{integrationKey: 'brimola', access: session?.accessToken.jwtToken, refresh: session?.refreshToken.token}]
    return {mediaInfo, customData: {authSession: {tokens, userId, customerId}}, autoplay, startTime, playbackRate: speed}
  }
}
