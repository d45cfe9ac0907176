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
import {downloadArtwork} from './artwork'
import * as engine from './engine'
import {deleteEpisode} from './fileStore'
import {type DownloadPaths, findPaths, getLoggedPath} from './paths'

export type DownloadRequest = {
  episodeId: string
  isBrimolaPlus: boolean
  user?: string | null
  /** `seriesSmallImageSize` in pixels. */
  options: {seriesSmallImageSize: number}
  audioOnlyDownload?: boolean
  /** URLs that contain one of these strings are streams that can be stored; all others have an MP4 file next to them. */
  alternativeHlsDownloadDomains?: readonly string[]
  /** In bits per second. */
  preferredDownloadBitrate?: number
  /** Started by the app, not by the user: failures are not shown. */
  isAutomatic?: boolean
  /** Deletes the existing copy, which cannot be played, before downloading. */
  isReplacement?: boolean
  /** Checked after each `await`, since the user may have cancelled. */
  isStillWanted?: () => boolean
}

/** Resolves to true if the download was handed to the engine. The artwork is stored by then, the media follows. */
export async function downloadEpisode(request: DownloadRequest): Promise<boolean> {
  const {episodeId, isBrimolaPlus, user, isAutomatic, isReplacement, isStillWanted} = request
  const isSilent = isAutomatic || isReplacement
  const folder = findPaths('downloadEpisode', {userId: user, episodeId})
  if (!folder) return false
  const episode = await fetchEpisodeForDownload({episodeId})
  if (isStillWanted?.() === false) return false
  if (!episode) {
    if (!isSilent) contentNotAvailableAlert(() => undefined)
    warn(`downloadEpisode::Content not available-id: ${episodeId} ep: ${episode}`)
    return false
  }
  debug(`downloadEpisode::started on id: ${episodeId}`)
  const media = chooseMedia(episode, request)
  const cleanUp = async () => {
    await deleteEpisode({episodeId, userId: user, isUnfinished: true})
    return false
  }
  try {
    if (!media) throw new Error('Missing episodeUrl or episodeSeriesUrl.')
    // The record is written first: if the app closed now, media without a record would use space and never be found.
    await writeRecord(folder, {episode, downloadTime: serverNow(), isAtmosTrack: false, isPenthera: true, isBrimolaPlus})
    if (isReplacement) await engine.deleteByAssetID(episodeId)
  } catch (failure) {
    debug(`Download Episode Error for ID: ${episodeId}`)
    warn('Download Ep Details: ', {error: errorText(failure)})
    if (!isSilent) showFailure(episode, isBrimolaPlus)
    return cleanUp()
  }
  if (isStillWanted?.() === false) return cleanUp()
  void logEngineSettings()
  startEngine(media, request)
  await downloadArtwork(episode, request, folder)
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

type Video = {url: string; isStream: boolean}

/** Returns the video to download. Null, for audio only, where the device cannot store streams. */
export function findVideo(episode: Episode, {isBrimolaPlus, audioOnlyDownload, alternativeHlsDownloadDomains = []}: DownloadRequest): Video | null {
  const video = audioOnlyDownload ? null : getMediaUrl({episode, isBrimolaPlus, mediaType: MEDIA_TYPE.VIDEO})
  if (!video) return null
  const isStream = alternativeHlsDownloadDomains.some(part => video.url.includes(part))
  return isStream && !engine.keepsStreams() ? null : {url: video.url, isStream}
}

type Media = {url: string; video?: Video}

function chooseMedia(episode: Episode, request: DownloadRequest): Media | null {
  const video = findVideo(episode, request)
  return video ? {url: video.url, video} : getMediaUrl({episode, isBrimolaPlus: request.isBrimolaPlus})
}

function startEngine({url, video}: Media, {episodeId, isBrimolaPlus, preferredDownloadBitrate, isAutomatic}: DownloadRequest) {
  if (!video) {
    trace(`Penthera audio download with id : ${episodeId}, [isBrimolaPlus: ${isBrimolaPlus}, episodeUrl: ${url}]`)
    engine.download(url, episodeId, isBrimolaPlus, isAutomatic)
    return
  }
  const downloadUrl = video.isStream ? url : url.replace('.m3u8', '/capped-1080p.mp4')
  trace(`Penthera video download with id : ${episodeId}, [isBrimolaPlus: ${isBrimolaPlus}, episodeUrl: ${url}, downloadUrl: ${downloadUrl}]`)
  if (video.isStream) engine.downloadHLS(downloadUrl, episodeId, isBrimolaPlus, preferredDownloadBitrate)
  else engine.download(downloadUrl, episodeId, isBrimolaPlus, isAutomatic)
}

// ---- The metadata record

async function writeRecord({metadataKey, episodePath}: DownloadPaths, record: DownloadMetadataRecord) {
  // The list of a show's episodes would exceed Android's size limit for a stored value.
  const series = phone.os === 'android' && record.episode.series ? {...record.episode.series, episodes: null} : record.episode.series
  await runExclusive(metadataKey, async () => {
    await files.mkdir(episodePath).catch(failure => {
      warn('Mkdir Error: ', {error: errorText(failure)})
      warn(`Error creating directory: ${getLoggedPath(episodePath)}`)
      throw failure
    })
    // Keeps the history of other users on this device who have downloaded the episode too.
    const existing = await getAsyncStorageItem<DownloadMetadataRecord>(metadataKey)
    const own = record.episode.listeningHistory?.items ?? []
    const others = existing?.episode?.listeningHistory?.items?.filter(({id}) => own.every(entry => entry.id !== id)) ?? []
    const episode = {...record.episode, series, listeningHistory: {...record.episode.listeningHistory, items: [...own, ...others]}}
    await writeStoredText(metadataKey, JSON.stringify({...record, episode}))
  })
}
