import {withHistory} from '#/data/content/progress'
import type {DownloadedEpisodeItem, Episode, ListeningHistory} from '#/data/content/records'
import type {ActionsOf} from './ActionsOf'

export const DOWNLOADS_SET_DOWNLOADED_EPISODES = 'DOWNLOADS_SET_DOWNLOADED_EPISODES'
export const DOWNLOADS_STOP = 'DOWNLOADS_STOP'
export const DOWNLOADS_SET_DOWNLOAD = 'DOWNLOADS_SET_DOWNLOAD'
export const DOWNLOADS_SET_ENGINE_PAUSED = 'DOWNLOADS_SET_ENGINE_PAUSED'

export type DownloadProgressRecord = {
  downloadInProgress?: boolean
  /** 0 to 100. */
  downloadProgressPercent?: number
  /** The user has cancelled the download, so its progress events are ignored. */
  hasCancelledDownload?: boolean
  downloadId?: string | number | null
}

export type DownloadsState = {
  /** The downloads on the device, as last read from the storage. */
  downloadedEpisodes: DownloadedEpisodeItem[]
  /** By asset id. A record is reset, never removed. */
  downloadsInProgress: Readonly<Record<string, DownloadProgressRecord>>
  /** Whether the download of the last progress event is still running. */
  shouldPauseDownloadsBeforeLoadingTrack: boolean
  enginePaused: boolean
  /** Undefined until downloads are stopped or allowed for the first time. Queued downloads only start while it is false. */
  stopAllDownloads?: boolean
}
export const initialState: DownloadsState = {
  downloadedEpisodes: [],
  downloadsInProgress: {},
  shouldPauseDownloadsBeforeLoadingTrack: false,
  enginePaused: false,
}

/** False until the downloads have been read from the storage. Until then the list is empty, even if there are downloads. */
export const areDownloadsRead = ({downloads}: {downloads: DownloadsState}): boolean => downloads.downloadedEpisodes !== initialState.downloadedEpisodes

export type DownloadsAction = ActionsOf<{
  [DOWNLOADS_SET_DOWNLOADED_EPISODES]: {downloadedEpisodes: DownloadedEpisodeItem[]}
  [DOWNLOADS_STOP]: {stopAllDownloads: boolean}
  [DOWNLOADS_SET_DOWNLOAD]: {download: DownloadProgressRecord; assetId: string}
  [DOWNLOADS_SET_ENGINE_PAUSED]: {enginePaused: boolean}
}>

/** A thunk that only changes this slice. Downloads are started, stopped and deleted in `src/playback/downloads/`. */
type SliceChange = (dispatch: (action: DownloadsAction) => unknown, getState: () => {downloads: DownloadsState}) => void

const setEpisodeDownload =
  (assetId: string, changes: (current: DownloadProgressRecord) => DownloadProgressRecord | null): SliceChange =>
  (dispatch, getState) => {
    const current = getState().downloads.downloadsInProgress[assetId] ?? {}
    const changed = changes(current)
    if (changed) dispatch({type: DOWNLOADS_SET_DOWNLOAD, payload: {assetId, download: {...current, ...changed}}})
  }

export const setDownloadInProgress = (assetId: string, downloadInProgress: boolean) =>
  setEpisodeDownload(assetId, current => (current.downloadInProgress === downloadInProgress ? null : {downloadInProgress, hasCancelledDownload: false}))
export const setDownloadProgressPercent = (assetId: string, percent: number) =>
  setEpisodeDownload(assetId, current =>
    current.downloadProgressPercent === percent || current.hasCancelledDownload ? null : {downloadProgressPercent: percent, downloadInProgress: true},
  )
export const cancelDownload = (assetId: string) =>
  setEpisodeDownload(assetId, () => ({downloadId: null, downloadInProgress: false, downloadProgressPercent: 0, hasCancelledDownload: true}))
export const resetState = (assetId: string) =>
  setEpisodeDownload(assetId, () => ({downloadId: null, downloadInProgress: false, downloadProgressPercent: 0, hasCancelledDownload: false}))

const changeItem =
  (episodeId: string, changed: (item: DownloadedEpisodeItem) => DownloadedEpisodeItem): SliceChange =>
  (dispatch, getState) => {
    const {downloadedEpisodes} = getState().downloads
    const item = downloadedEpisodes.find(({episodeData}) => episodeData.episode.id === episodeId)
    if (!item) return
    const changedItem = changed(item)
    dispatch({type: DOWNLOADS_SET_DOWNLOADED_EPISODES, payload: {downloadedEpisodes: downloadedEpisodes.map(other => (other === item ? changedItem : other))}})
  }

/** Hides a download while its deletion can still be undone. */
export const softDeleteEpisode = (episodeId: string) => changeItem(episodeId, item => ({...item, isSoftDelete: true}))
export const restoreSoftDelete = (episodeId: string) => changeItem(episodeId, item => ({...item, isSoftDelete: false}))

/** Updates the user's progress in the list's copy of a downloaded episode. */
export const updateEpisodeDownloadData = (episode: Episode, progress: ListeningHistory): SliceChange =>
  changeItem(episode.id, item => ({...item, episodeData: {...item.episodeData, episode: withHistory(item.episodeData.episode, progress)}}))

export function downloadsReducer(state: DownloadsState = initialState, action: DownloadsAction): DownloadsState {
  switch (action.type) {
    case DOWNLOADS_SET_DOWNLOADED_EPISODES:
    case DOWNLOADS_STOP:
    case DOWNLOADS_SET_ENGINE_PAUSED:
      return {...state, ...action.payload}
    case DOWNLOADS_SET_DOWNLOAD: {
      const {assetId, download} = action.payload
      return {
        ...state,
        downloadsInProgress: {...state.downloadsInProgress, [assetId]: download},
        shouldPauseDownloadsBeforeLoadingTrack: Boolean(download.downloadInProgress),
      }
    }
    default:
      return state
  }
}
