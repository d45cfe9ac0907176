import {trace, warn} from '#/core/logger/logger'
import {decode} from '#/core/text'
import {getImageCloudinaryTransform, IMAGE_STANDARD_SIZES} from '#/data/content/artwork'
import {getMediaUrl, SERIES_ORDER_SERIALIZED} from '#/data/content/media'
import type {Episode, ImageAsset} from '#/data/content/records'
import type {RootState} from '#/data/store/rootReducer'
import {isPlus} from '#/data/store/selectors'
import type {PoolSession} from '#/platform/userPool/contract'

type Start = {
  autoplay: boolean
  /** In seconds. */
  startTime: number
}

/** The receiver authenticates with these tokens. Never log or store them. Other phones see only the mark. */
type Credentials = {session: PoolSession | null; userId: string | null; mark: string}

/** The widest image that the receiver does not need to scale. */
const MAX_IMAGE_WIDTH = IMAGE_STANDARD_SIZES.MEDIUM

function describeImage({url, width, height}: ImageAsset) {
  if (width && width <= MAX_IMAGE_WIDTH) return {url, width, height}
  const side = IMAGE_STANDARD_SIZES.LARGE
  return {url: url && getImageCloudinaryTransform({url, width: side, height: side}), width: side, height: side}
}

function findArtwork({images, season, series}: Episode): ImageAsset | undefined {
  for (const [source, candidates] of Object.entries({Episode: images, Season: season?.images, Series: series?.images})) {
    if (!candidates?.[0]) continue
    trace(`[Chromecast] - Using ${source} Image`)
    return candidates[0]
  }
  warn('[Chromecast] - No Image for metadata')
}

/**
 * Describes the current episode for the receiver. Everything is read from one state, since a later one may already belong to the next episode.
 * Null when there is no stream that the receiver can play.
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
      subtitle: '', // required by the receiver, although episodes have none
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
  return ({session, userId, mark}: Credentials) => {
    const tokens = [{integrationKey: 'brimola', access: session?.accessToken.jwtToken, refresh: session?.refreshToken.token}]
    const marked = {...mediaInfo, customData: {...mediaInfo.customData, mark}}
    return {mediaInfo: marked, customData: {authSession: {tokens, userId, customerId}}, autoplay, startTime, playbackRate: speed}
  }
}
