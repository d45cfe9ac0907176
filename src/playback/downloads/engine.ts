import type {EngineEvent} from '#/platform/downloadEngine/contract'
import {downloadEngine} from '#/platform/downloadEngine/downloadEngine'

// Wraps the download engine, which stores media by asset ID, for callers that use episode IDs.

export const DOWNLOAD_START = 'downloadEngineDidStartDownloadingAsset'
export const DOWNLOAD_FINISH = 'downloadEngineDidFinishDownloadingAsset'
export const DOWNLOAD_PROGRESS_UPDATED = 'downloadEngineProgressUpdatedForAsset'
export const DOWNLOAD_ERROR = 'downloadEngineDidEncounterErrorForAsset'
export const DOWNLOAD_CANCELLED = 'downloadAssetCancelled'
export const ENGINE_STATUS_CHANGE = 'downloadEngineStatusChange'
export const OTHER = 'other'

export const ENGINE_STATUS = {UNKNOWN: -1, DOWNLOADING: 0, IDLE: 1, DISABLED: 2, BLOCKED: 3, ERRORS: 4, AUTHENTICATION_FAILURE: 5} as const

/** A single file, a segmented stream, or an unplayable asset. */
export const ASSET_TYPE = {
  IDENTIFIER: 'IDENTIFIER',
  FILE_IDENTIFIER: 'FILE_IDENTIFIER',
  SEGMENTED_ASSET_IDENTIFIER: 'SEGMENTED_ASSET_IDENTIFIER',
  UNKNOWN: 'UNKNOWN',
} as const

/** Checks the URL that the player was given: a file, or a stream from the engine's local server. */
export const isStoredMedia = (url: string | null): boolean =>
  url !== null && (url.startsWith('/') || url.startsWith('file://') || url.startsWith(downloadEngine.playbackServer))

export const keepsStreams = (): boolean => downloadEngine.keepsStreams

/** Functions without an episode ID are passed through. */
export const {
  listAssets,
  deleteAllDownloads,
  cancelAllPendingDownloads,
  updateUserNickname,
  updateExternalDeviceID,
  getBackplaneDeviceID,
  getPentheraSettings,
  setAdConsent,
  disableAutoAnalytics,
  onResume,
  onPause,
} = downloadEngine

// ---- Assets of an episode

/** The free and the plus version of an episode are separate assets. */
export function getFullAssetID(episodeId: string, isBrimolaPlus = false, isAtmos = false): string {
  if (isAtmos) return `${episodeId}-atmos`
  return isBrimolaPlus ? `${episodeId}-plus` : episodeId
}

export const getEpisodeId = (assetId: string): string => assetId.replace(/-(?:plus|atmos)$/, '')

/** True for an asset of the episode in either tier. */
export const isAssetOf = (assetId: string, episodeId: string): boolean => assetId === episodeId || assetId === getFullAssetID(episodeId, true)

const describe = (assetId: string) => `Description ${assetId}`

export function download(url: string, episodeId: string, isBrimolaPlus = false, isAutomatic = false) {
  const assetId = getFullAssetID(episodeId, isBrimolaPlus)
  downloadEngine.download(url, assetId, describe(assetId), isAutomatic)
}

/** `bitrate` is the maximum for the chosen rendition, in bits per second. */
export function downloadHLS(url: string, episodeId: string, isBrimolaPlus = false, bitrate = 3_000_000) {
  const assetId = getFullAssetID(episodeId, isBrimolaPlus)
  downloadEngine.downloadHLS(url, assetId, describe(assetId), bitrate)
}

/** Falls back to the copy of the other tier, in case the user's tier has changed. */
export const getAssetProperties = async (episodeId: string, isBrimolaPlus = false) =>
  (await downloadEngine.getAssetProperties(getFullAssetID(episodeId, isBrimolaPlus))) ??
  (await downloadEngine.getAssetProperties(getFullAssetID(episodeId, !isBrimolaPlus)))

/** Only users with the plus tier can download streams. */
export const getOfflineHLSURL = (episodeId: string) => downloadEngine.getOfflineHLSURL(getFullAssetID(episodeId, true))

export async function isAssetDownloadingOrPending(episodeId: string, isBrimolaPlus: boolean): Promise<boolean> {
  const status = await downloadEngine.getAssetStatus(getFullAssetID(episodeId, isBrimolaPlus)).catch(() => 0)
  return status !== 0 && status !== -1
}

/** Checks both tiers. */
export const isEpisodePending = async (episodeId: string): Promise<boolean> =>
  (await isAssetDownloadingOrPending(episodeId, false)) || (await isAssetDownloadingOrPending(episodeId, true))

/** Deletes all assets of the episode. */
export async function deleteByAssetID(episodeId: string): Promise<void> {
  const assetIds = [getFullAssetID(episodeId), getFullAssetID(episodeId, false, true), getFullAssetID(episodeId, true)]
  await Promise.all(assetIds.map(assetId => downloadEngine.deleteDownload(assetId)))
}

export const cancelDownload = (episodeId: string, isBrimolaPlus = false) => downloadEngine.cancelDownload(getFullAssetID(episodeId, isBrimolaPlus))

export const setDownloadRateLimits = (maxHttpConn = 1, taskRefillSize = 3, taskRefillLimit = 1) =>
  downloadEngine.setDownloadRateLimits(maxHttpConn, taskRefillSize, taskRefillLimit)

// ---- Events

export type DownloadEngineEvent = EngineEvent & {eventType: string}
type Callback = (event: DownloadEngineEvent) => void

// Callbacks receive these as `OTHER`.
const OTHER_EVENTS = ['downloadEngineProgressUpdatedProcessingForAsset', 'downloadEngineDidEncounterWarningForAsset']
const EVENTS = [
  ...[DOWNLOAD_START, DOWNLOAD_FINISH, DOWNLOAD_PROGRESS_UPDATED, DOWNLOAD_ERROR, DOWNLOAD_CANCELLED, ENGINE_STATUS_CHANGE],
  'downloadEngineDeletedAssetId',
  ...OTHER_EVENTS,
]

const subscribers = new Map<string, Callback>()
let isSubscribed = false

/** A no-op if the ID is already subscribed. */
export function subscribeToAllDownloadEvents({id, callback}: {id: string; callback: Callback}) {
  if (!subscribers.has(id)) subscribers.set(id, callback)
  if (isSubscribed) return
  isSubscribed = true
  for (const name of EVENTS) {
    const eventType = OTHER_EVENTS.includes(name) ? OTHER : name
    downloadEngine.on(name, event => {
      for (const callback of [...subscribers.values()]) callback({...event, eventType})
    })
  }
}
export const unsubscribeFromAllDownloadEvents = (id: string) => void subscribers.delete(id)

/** `assetID` is the episode's ID. An asset can have two subscribers, one of them with `overflow`. */
type AssetOptions = {assetID: string; isBrimolaPlus?: boolean; isAtmos?: boolean; overflow?: boolean}

const keyOf = ({assetID, isBrimolaPlus, isAtmos, overflow = false}: AssetOptions) => `${getFullAssetID(assetID, isBrimolaPlus, isAtmos)} ${overflow}`

export function subscribeToAssetDownloadEvents({callback, ...asset}: AssetOptions & {callback: Callback}) {
  const assetId = getFullAssetID(asset.assetID, asset.isBrimolaPlus, asset.isAtmos)
  subscribeToAllDownloadEvents({
    id: keyOf(asset),
    // The engine's status affects all assets, even if the event names one.
    callback: event => event.assetID === assetId && event.eventType !== ENGINE_STATUS_CHANGE && callback(event),
  })
}
export const unsubscribeFromAssetDownloadEvents = (asset: AssetOptions) => unsubscribeFromAllDownloadEvents(keyOf(asset))
