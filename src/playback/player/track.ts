import {htmlToText} from '#/core/text'
import {getURI} from '#/core/values'
import {getEpisodeImage, IMAGE_STANDARD_SIZES} from '#/data/content/artwork'
import {generateAndroidSubtitle, getEpisodeMetadata, getReleaseDate} from '#/data/content/displayTexts'
import {
  episodeHasAtmosTrack,
  getHasSeasons,
  getMediaTypeFromMimeType,
  getMediaUrl,
  MEDIA_TYPE,
  type MediaType,
  SERIES_ORDER_SERIALIZED,
} from '#/data/content/media'
import type {DownloadedEpisodeItem, Episode} from '#/data/content/records'
import type {RootState} from '#/data/store/rootReducer'
import {hasVideo, isOnline, isPlus, streamsVideo} from '#/data/store/selectors'
import {phone} from '#/platform/phone/phone'
import type {TrackRequest} from '#/platform/player/contract'
import {getDownloadedEpisodeDetails} from '#/playback/downloads/downloadedDetails'
import {handleMediaUrl} from './calculations'
import {generateRequestHeader} from './mediaHeaders'
import {getWantedAudioType} from './queue'

// Chooses what the player loads for an episode, a stream or a download, and the metadata for the lock screen.

/** Only iOS plays Dolby Atmos, if the user has enabled it and the device supports it. */
async function getIsAtmosTrack(state: RootState, episode: Episode): Promise<boolean> {
  const {audioPlayer, downloads, settings} = state
  if (phone.os !== 'ios' || !settings.settings.isAtmosEnabled || !audioPlayer.spatialAudioEnabled) return false
  const isBrimolaPlus = isPlus(state)
  if (episodeHasAtmosTrack({episode, isBrimolaPlus})) return true
  const stored = await getDownloadedEpisodeDetails({episodeID: episode.id, downloadedEpisodes: downloads.downloadedEpisodes, isBrimolaPlus})
  return stored.isAtmosTrack
}

export async function choosesAtmos(state: RootState, episode: Episode): Promise<boolean> {
  const playsVideo = hasVideo(state, episode) && isPlus(state)
  return !state.audioPlayer.atmosDisabledForSession && !playsVideo && getIsAtmosTrack(state, episode)
}

export type TrackOptions = {
  episode: Episode
  /** Pass an empty array to ignore downloads. */
  downloadedEpisodes: readonly DownloadedEpisodeItem[]
  audioOnly?: boolean
  /** A video stream is playing, and must not become audio because only that is downloaded. */
  keepsVideo?: boolean
}

function getWantedMediaType(state: RootState, {episode, audioOnly}: TrackOptions): MediaType {
  return !audioOnly && streamsVideo(state, episode) ? MEDIA_TYPE.VIDEO : getWantedAudioType(state)
}

type ChosenMedia = {url: string; mime: string; mediaType: MediaType; isAtmosStream: boolean}

/** Null when nothing can be played with the user's tier and network. */
export async function chooseMedia(state: RootState, options: TrackOptions): Promise<ChosenMedia | null> {
  const {episode, downloadedEpisodes} = options
  const {atmosDisabledForSession, spatialAudioEnabled} = state.audioPlayer
  const isBrimolaPlus = isPlus(state)
  const mediaType = getWantedMediaType(state, options)
  const stream = getMediaUrl({episode, isBrimolaPlus, mediaType})
  const stored = await getDownloadedEpisodeDetails({episodeID: episode.id, downloadedEpisodes, isBrimolaPlus, startPlaybackServer: true})
  const storedType = getMediaTypeFromMimeType(stored.downloadMime)
  const ignoresDownload = options.keepsVideo && mediaType === MEDIA_TYPE.VIDEO && storedType === MEDIA_TYPE.AUDIO && isOnline(state)
  const url = handleMediaUrl({
    downloadedEpisodePath: ignoresDownload ? null : stored.url,
    networkUrl: stream?.url,
    hasAtmosTrack: !atmosDisabledForSession && spatialAudioEnabled && episodeHasAtmosTrack({episode, isBrimolaPlus}),
    isConnected: isOnline(state),
  })
  if (!url) return null
  const isStored = url === stored.url
  return {
    url,
    mime: (isStored ? stored.downloadMime : stream?.mime) ?? '',
    mediaType: isStored ? storedType : mediaType,
    isAtmosStream: Boolean(stream?.isAtmosTrack),
  }
}

export async function describeTrack(state: RootState, {url, mime, isAtmosStream}: ChosenMedia, options: TrackOptions): Promise<TrackRequest> {
  const {episode, downloadedEpisodes} = options
  const {series, season} = episode
  const isBrimolaPlus = isPlus(state)
  const isSerialized = series?.order === SERIES_ORDER_SERIALIZED
  const seriesTitle = htmlToText(series?.title ?? '')
  const image = getEpisodeImage({
    episode,
    images: episode.images,
    width: IMAGE_STANDARD_SIZES.MEDIUM,
    height: IMAGE_STANDARD_SIZES.MEDIUM,
    // The lock screen of iOS only shows images of the web.
    downloadedEpisodes: phone.os === 'ios' && isOnline(state) ? [] : downloadedEpisodes,
    seriesImages: series?.images,
  })
  const androidSubtitle = () =>
    generateAndroidSubtitle({
      seriesTitle,
      isSerialized,
      hasSeasons: getHasSeasons(series),
      episodeNumber: episode.episodeNumber,
      seasonNumber: season?.seasonNumber,
      releaseDate: getReleaseDate(episode, isBrimolaPlus),
      episodeType: episode.episodeType,
    })
  const shortLabels = isSerialized && Boolean(season?.seasonNumber)
  return {
    id: episode.id,
    url,
    title: htmlToText(episode.title ?? ''),
    subtitle: phone.os === 'ios' ? seriesTitle : androidSubtitle(),
    image: getURI(image),
    mime,
    metadataString: getEpisodeMetadata({episode, isPlusUser: isBrimolaPlus, isSerialized, shortLabels, bulletSeparator: true}) ?? '',
    headers: await generateRequestHeader({
      isBrimolaPlus,
      userAgent: state.customer.userAgent?.userAgent ?? '',
      isAtmosTrack: isAtmosStream,
      adOptOut: Boolean(state.settings.settings.adOptOut),
      isIos: phone.os === 'ios',
    }),
  }
}
