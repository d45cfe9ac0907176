import type {Off} from '../contract'

export type EngineEvent = {
  assetID?: string
  percentComplete?: number // 0 to 100
  isDiskOK?: boolean
  isMemoryOK?: boolean
  DownloadEngineStatus?: number
}

export type DownloadEngine = {
  playbackServer: string // URL prefix of stored streams
  keepsStreams: boolean // whether it can store streams; otherwise `downloadHLS` fails
  startEngine(publicKey: string, privateKey: string, backplaneUrl: string): Promise<void>
  startup(publicKey: string, privateKey: string): void
  download(url: string, assetId: string, description: string, isAutomatic?: boolean): void
  downloadHLS(url: string, assetId: string, description: string, bitrate: number): void
  getAssetProperties(assetId: string): Promise<{filePath?: string; contentType: string; size: number} | null>
  getAssetStatus(assetId: string): Promise<number> // 0 or -1: neither running nor queued
  getOfflineHLSURL(assetId: string): Promise<string>
  listAssets(): Promise<Record<string, {filePath?: string; contentType: string}>>
  deleteDownload(assetId: string): Promise<void>
  deleteAllDownloads(): Promise<void>
  cancelDownload(assetId: string): void
  cancelAllPendingDownloads(): Promise<void>
  onPause(): void
  onResume(): void
  setDownloadRateLimits(maxHttpConn: number, taskRefillSize: number, taskRefillLimit: number): Promise<void>
  disableAutoAnalytics(off: boolean): Promise<void>
  setAdConsent(consent: boolean): Promise<void>
  getPentheraSettings(): Promise<string>
  updateUserNickname(text: string): Promise<void>
  updateExternalDeviceID(text: string): Promise<void>
  getBackplaneDeviceID(): Promise<string>
  on(event: string, cb: (event: EngineEvent) => void): Off
}

/** What the engine needs from the platform besides `files`. */
export type Storage = {
  keepsStreams: boolean
  room(): {isDiskOK: boolean; isMemoryOK: boolean}
  writeText(path: string, text: string): Promise<void>
  withLock(id: string, task: () => Promise<void>): Promise<void> // a mutex across the tabs of one browser
  show(assets: string): void // shown in the devices panel
  onFail(cb: () => void): void // called when the devices panel makes the running download fail
}
