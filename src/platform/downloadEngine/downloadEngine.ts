import {PLAYBACK_PORT} from '../files/contract'
import {phone} from '../phone/phone'
import {services} from '../services'
import {type Asset, fileOf, playlistOf, readAsset, readAssets, removeLeftovers} from './assets'
import type {DownloadEngine} from './contract'
import {emit, on} from './events'
import {cancel, cancelAll, discard, enqueue, failRunning, isPending, restore, setConnections, setLeaving, setPaused} from './queue'
import {storage} from './storage'

const WAITING_OR_RUNNING = 1

const describe = (asset: Asset) =>
  asset.bitrate === null ? {filePath: fileOf(asset), contentType: 'FILE_IDENTIFIER'} : {contentType: 'SEGMENTED_ASSET_IDENTIFIER'}

async function remove(id: string) {
  cancel(id)
  if (!(await readAsset(id))?.isComplete) return
  await discard(id)
  emit('downloadEngineDeletedAssetId', {assetID: id})
}

let restored: Promise<unknown> | undefined

export const downloadEngine: DownloadEngine = {
  get playbackServer() {
    return `http://${phone.os === 'ios' ? 'localhost' : '127.0.0.1'}:${PLAYBACK_PORT}`
  },
  keepsStreams: storage.keepsStreams,
  async startEngine() {
    if (restored) return
    storage.onFail(failRunning)
    phone.onAppState(state => setLeaving(state !== 'active'))
    const restoring = restore()
    restored = restoring.catch(() => undefined) // the caller handles the rejection
    await restoring
  },
  startup: () => undefined, // `startEngine` has already started it
  download: (url, id, _description, isAutomatic) => void enqueue({id, url, bitrate: null, isAutomatic}),
  downloadHLS(url, id, _description, bitrate) {
    if (storage.keepsStreams) void enqueue({id, url, bitrate})
    else emit('downloadEngineDidEncounterErrorForAsset', {assetID: id})
  },
  async getAssetProperties(id) {
    const asset = await readAsset(id)
    return asset?.isComplete ? {...describe(asset), size: asset.size} : null
  },
  getAssetStatus: async id => (isPending(id) ? WAITING_OR_RUNNING : 0),
  getOfflineHLSURL: async id => downloadEngine.playbackServer + playlistOf(id),
  async listAssets() {
    const complete = (await readAssets()).filter(({isComplete}) => isComplete)
    return Object.fromEntries(complete.map(asset => [asset.id, describe(asset)]))
  },
  deleteDownload: remove,
  async deleteAllDownloads() {
    cancelAll()
    await Promise.all((await readAssets()).map(({id}) => remove(id)))
    await removeLeftovers()
  },
  cancelDownload: cancel,
  async cancelAllPendingDownloads() {
    await restored // otherwise the downloads of the last run would not be cancelled
    cancelAll()
  },
  onPause: () => setPaused(true),
  onResume: () => setPaused(false),
  setDownloadRateLimits: async maxHttpConn => setConnections(maxHttpConn),
  disableAutoAnalytics: async () => undefined,
  setAdConsent: async () => undefined,
  getPentheraSettings: async () => JSON.stringify({playbackServer: downloadEngine.playbackServer}),
  updateUserNickname: async () => undefined,
  updateExternalDeviceID: async () => undefined,
  getBackplaneDeviceID: () => services.device(),
  on,
}
