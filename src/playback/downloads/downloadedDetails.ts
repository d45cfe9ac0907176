import {error, errorText, info, trace} from '#/core/logger/logger'
import {enablePenthera, getMimeTypeFromUrl} from '#/data/content/media'
import type {DownloadedEpisodeItem} from '#/data/content/records'
import {phone} from '#/platform/phone/phone'
import {ASSET_TYPE, getAssetProperties, getOfflineHLSURL} from './engine'

type Question = {
  episodeID?: string | null
  downloadedEpisodes?: readonly DownloadedEpisodeItem[]
  /** The listener's tier now, which need not be that of the download. */
  isBrimolaPlus: boolean
  /** Gives a stored stream the address at which the engine serves it. */
  startPlaybackServer?: boolean
}

async function askEngine(episodeID: string, isBrimolaPlus: boolean) {
  try {
    return await getAssetProperties(episodeID, isBrimolaPlus)
  } catch (failure) {
    error('Unable to get asset from Penthera', {error: errorText(failure)})
    return null
  }
}

/** Where the media of a download lies. Without a download there is no `url`; it never fails. */
export async function getDownloadedEpisodeDetails({episodeID, downloadedEpisodes, isBrimolaPlus, startPlaybackServer}: Question) {
  const item = downloadedEpisodes?.find(({episodeData}) => episodeData.episode.id === episodeID)
  const data = item?.episodeData
  let path = isBrimolaPlus ? item?.audioPlusPath : item?.audioPath
  let contentType = ''
  let url: string | undefined
  if (data?.isPenthera && enablePenthera) {
    info(`Downloaded while B+ : ${Boolean(data.isBrimolaPlus)}, Currently B+ : ${isBrimolaPlus}`)
    const asset = await askEngine(data.episode.id, isBrimolaPlus)
    contentType = asset?.contentType ?? ''
    if (asset?.filePath) {
      path = asset.filePath
      trace(`Using Penthera path ${data.episode.id} ${path}`)
    }
    // A stream need not have a path of its own.
    const needsAddress = startPlaybackServer || !path
    if (contentType === ASSET_TYPE.SEGMENTED_ASSET_IDENTIFIER && needsAddress) url = await getOfflineHLSURL(data.episode.id)
  }
  if (!url && path) url = phone.os === 'ios' ? `file:///${path}` : path
  return {url, isAtmosTrack: Boolean(data?.isAtmosTrack), contentType, downloadMime: getMimeTypeFromUrl(url)}
}
