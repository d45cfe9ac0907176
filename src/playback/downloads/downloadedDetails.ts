import {error, errorText, info, trace} from '#/core/logger/logger'
import {enablePenthera, getMimeTypeFromUrl} from '#/data/content/media'
import type {DownloadedEpisodeItem} from '#/data/content/records'
import {phone} from '#/platform/phone/phone'
import {ASSET_TYPE, getAssetProperties, getOfflineHLSURL} from './engine'

type Options = {
  episodeID?: string | null
  downloadedEpisodes?: readonly DownloadedEpisodeItem[]
  /** The user's current tier, which may differ from that of the download. */
  isBrimolaPlus: boolean
  /** Returns a stored stream's URL on the engine's local playback server. */
  startPlaybackServer?: boolean
}

async function getAsset(episodeID: string, isBrimolaPlus: boolean) {
  try {
    return await getAssetProperties(episodeID, isBrimolaPlus)
  } catch (failure) {
    error('Unable to get asset from Penthera', {error: errorText(failure)})
    return null
  }
}

/** Returns the location of a download's media. Without a download `url` is undefined. Never rejects. */
export async function getDownloadedEpisodeDetails({episodeID, downloadedEpisodes, isBrimolaPlus, startPlaybackServer}: Options) {
  const item = downloadedEpisodes?.find(({episodeData}) => episodeData.episode.id === episodeID)
  const data = item?.episodeData
  let path = isBrimolaPlus ? item?.audioPlusPath : item?.audioPath
  let contentType = ''
  let url: string | undefined
  if (data?.isPenthera && enablePenthera) {
    info(`Downloaded while B+ : ${Boolean(data.isBrimolaPlus)}, Currently B+ : ${isBrimolaPlus}`)
    const asset = await getAsset(data.episode.id, isBrimolaPlus)
    contentType = asset?.contentType ?? ''
    if (asset?.filePath) {
      path = asset.filePath
      trace(`Using Penthera path ${data.episode.id} ${path}`)
    }
    // A stored stream may have no path of its own.
    const needsServer = startPlaybackServer || !path
    if (contentType === ASSET_TYPE.SEGMENTED_ASSET_IDENTIFIER && needsServer) url = await getOfflineHLSURL(data.episode.id)
  }
  if (!url && path) url = phone.os === 'ios' ? `file:///${path}` : path
  return {url, isAtmosTrack: Boolean(data?.isAtmosTrack), contentType, downloadMime: getMimeTypeFromUrl(url)}
}
