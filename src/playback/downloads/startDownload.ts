import {debug, error, errorText, info, trace, warn} from '#/core/logger/logger'
import {getAsyncStorageItem, writeStoredText} from '#/core/storage/storage'
import {fetchEpisodeForDownload} from '#/data/api/episodes'
import {getMediaUrl, isEpisodeExclusive, MEDIA_TYPE} from '#/data/content/media'
import type {DownloadMetadataRecord, Episode} from '#/data/content/records'
import {contentNotAvailableAlert} from '#/design/alerts'
import {showPlusOnlyToast, showToast} from '#/design/toasts/showToast'
import {runExclusive} from '#/platform/async/runExclusive'
import {serverNow} from '#/platform/clock/clock'
import {files} from '#/platform/files/files'
import {phone} from '#/platform/phone/phone'
import {keepArtwork} from './artwork'
import * as engine from './engine'
import {deleteEpisode} from './fileStore'
import {type DownloadPaths, findPaths} from './paths'

export type DownloadRequest = {
  episodeId: string
  isBrimolaPlus: boolean
  user?: string | null
  /** `seriesSmallImageSize` is in pixels. */
  options: {seriesSmallImageSize: number}
  audioOnlyDownload?: boolean
  /** An address with one of these texts in it is a stream that can be stored; any other has a file beside it. */
  alternativeHlsDownloadDomains?: readonly string[]
  /** Bits per second. */
  preferredDownloadBitrate?: number
  /** Nobody has asked for it, or waits for it. */
  isAutomatic?: boolean
  /** What is on the device does not play: it gives way to the new copy. */
  isReplacement?: boolean
  /** Asked before the engine is: the listener may have thought better of it by then. */
  isStillWanted?: () => boolean
}

/** Tells whether the engine was asked for the media. The artwork is there then, the media comes later. */
export async function downloadEpisode(request: DownloadRequest): Promise<boolean> {
  const {episodeId, isBrimolaPlus, user, isAutomatic, isReplacement, isStillWanted} = request
  const isUnasked = isAutomatic || isReplacement
  const place = findPaths('downloadEpisode', {userId: user, episodeId})
  if (!place) return false
  const episode = await fetchEpisodeForDownload({episodeId})
  if (isStillWanted?.() === false) return false
  if (!episode) {
    if (!isUnasked) contentNotAvailableAlert(() => undefined)
    warn(`downloadEpisode::Content not available-id: ${episodeId} ep: ${episode}`)
    return false
  }
  debug(`downloadEpisode::started on id: ${episodeId}`)
  const media = chooseMedia(episode, request)
  const giveUp = async () => {
    await deleteEpisode({episodeId, userId: user, isUnfinished: true})
    return false
  }
  try {
    if (!media) throw new Error('Missing episodeUrl or episodeSeriesUrl.')
    // The record comes first: media without one would fill the device unseen if the application ended now.
    await keepRecord(place, {episode, downloadTime: serverNow(), isAtmosTrack: false, isPenthera: true, isBrimolaPlus})
    if (isReplacement) await engine.deleteByAssetID(episodeId)
  } catch (failure) {
    debug(`Download Episode Error for ID: ${episodeId}`)
    warn('Download Ep Details: ', {error: errorText(failure)})
    if (!isUnasked) showFailure(episode, isBrimolaPlus)
    return giveUp()
  }
  if (isStillWanted?.() === false) return giveUp()
  void logEngineSettings()
  startEngine(media, request)
  await keepArtwork(episode, request, place)
  return true
}

function showFailure(episode: Episode, isBrimolaPlus: boolean) {
  if (!isBrimolaPlus && isEpisodeExclusive({episode})) showPlusOnlyToast()
  else showToast({type: 'error', text: 'Episode download unsuccessful.', key: `${episode.id}-download-error`})
}

async function logEngineSettings() {
  try {
    info(`Penthera Settings: ${await engine.getPentheraSettings()}`)
  } catch (failure) {
    error('Error logging Penthera settings', {error: errorText(failure)})
  }
}

// ---- Media

type Film = {url: string; isStream: boolean}

/** The film that a download brings along. Where the device keeps no streams, the sound of one has to do. */
export function findFilm(episode: Episode, {isBrimolaPlus, audioOnlyDownload, alternativeHlsDownloadDomains = []}: DownloadRequest): Film | null {
  const film = audioOnlyDownload ? null : getMediaUrl({episode, isBrimolaPlus, mediaType: MEDIA_TYPE.VIDEO})
  if (!film) return null
  const isStream = alternativeHlsDownloadDomains.some(part => film.url.includes(part))
  return isStream && !engine.keepsStreams() ? null : {url: film.url, isStream}
}

type Media = {url: string; film?: Film}

function chooseMedia(episode: Episode, request: DownloadRequest): Media | null {
  const film = findFilm(episode, request)
  return film ? {url: film.url, film} : getMediaUrl({episode, isBrimolaPlus: request.isBrimolaPlus})
}

function startEngine({url, film}: Media, {episodeId, isBrimolaPlus, preferredDownloadBitrate}: DownloadRequest) {
  if (!film) {
    trace(`Penthera audio download with id : ${episodeId}, [isBrimolaPlus: ${isBrimolaPlus}, episodeUrl: ${url}]`)
    engine.download(url, episodeId, isBrimolaPlus)
    return
  }
  const downloadUrl = film.isStream ? url : url.replace('.m3u8', '/capped-1080p.mp4')
  trace(`Penthera video download with id : ${episodeId}, [isBrimolaPlus: ${isBrimolaPlus}, episodeUrl: ${url}, downloadUrl: ${downloadUrl}]`)
  if (film.isStream) engine.downloadHLS(downloadUrl, episodeId, isBrimolaPlus, preferredDownloadBitrate)
  else engine.download(downloadUrl, episodeId, isBrimolaPlus)
}

// ---- What is kept beside it

async function keepRecord({metadataKey, episodePath}: DownloadPaths, record: DownloadMetadataRecord) {
  // Android's store refuses records as long as a show's episode list can make them.
  const series = phone.os === 'android' && record.episode.series ? {...record.episode.series, episodes: null} : record.episode.series
  await runExclusive(metadataKey, async () => {
    await files.mkdir(episodePath)
    // Another listener of the device may have downloaded and heard it too.
    const former = await getAsyncStorageItem<DownloadMetadataRecord>(metadataKey)
    const own = record.episode.listeningHistory?.items ?? []
    const others = former?.episode?.listeningHistory?.items?.filter(({id}) => own.every(entry => entry.id !== id)) ?? []
    const episode = {...record.episode, series, listeningHistory: {...record.episode.listeningHistory, items: [...own, ...others]}}
    await writeStoredText(metadataKey, JSON.stringify({...record, episode}))
  })
}
