import {trace, warn} from '#/core/logger/logger'
import {showNotice} from '#/data/modal/notices'
import type {AppThunk} from '#/data/store/rootReducer'
import {resetState, setDownloadProgressPercent} from '#/data/store/slices/downloads'
import type {Toast} from '#/design/toasts/contexts'
import {showToast} from '#/design/toasts/showToast'
import {phone} from '#/platform/phone/phone'
import {cancelAllPendingDownloads, getDownloadedEpisodes} from './commands'
import * as engine from './engine'
import {deleteEpisode} from './fileStore'
import {dropPendingReleases, isPendingRelease} from './pendingReleases'

/** The button shows progress in steps of 20 %. */
const roundPercent = (percent = 0): number => Math.ceil(percent / 20) * 20

/** Maps events of the engine to progress, messages and an updated list. */
export const handleEngineEvent =
  (event: engine.DownloadEngineEvent): AppThunk =>
  (dispatch, getState) => {
    const {eventType, assetID = ''} = event
    const isAutomatic = isPendingRelease(getState(), assetID)
    // A full disk also cancels all other pending downloads, some of which the user may have started.
    const affectsUser = () =>
      !isAutomatic ||
      Object.entries(getState().downloads.downloadsInProgress).some(([id, {downloadInProgress}]) => downloadInProgress && !isPendingRelease(getState(), id))
    const toast = (type: Toast['type'], text: string, about: string) => showToast({type, text, key: `${assetID}-${about}`})
    const isCancelled = getState().downloads.downloadsInProgress[assetID]?.hasCancelledDownload
    const updateList = async () => {
      // The engine is told to cancel half a second after the press, and may have finished by then.
      if (isCancelled) await deleteEpisode({episodeId: engine.getEpisodeId(assetID)})
      await dispatch(getDownloadedEpisodes())
    }
    const giveUp = () => {
      // The rest of the batch would fail too.
      void dispatch(cancelAllPendingDownloads(true))
      dispatch(resetState(assetID))
    }
    const refuseForStorage = () => {
      warn('[Penthera] Not enough free storage space to download episode.')
      if (affectsUser()) dispatch(showNotice('insufficientStorage'))
      giveUp()
    }

    switch (eventType) {
      case engine.DOWNLOAD_START:
        trace(`Penthera Download Starting: ${assetID}`)
        dispatch(setDownloadProgressPercent(assetID, 0))
        break
      case engine.DOWNLOAD_FINISH:
        trace(`Penthera Download Finished: ${assetID}`)
        void updateList()
        dispatch(setDownloadProgressPercent(assetID, 100))
        if (isCancelled) toast('success', 'Episode download cancelled.', 'cancel-download')
        else toast('success', 'Episode successfully downloaded.', 'download')
        dispatch(resetState(assetID))
        dispatch(dropPendingReleases(id => engine.isAssetOf(assetID, id)))
        break
      case engine.DOWNLOAD_PROGRESS_UPDATED:
        if (phone.os === 'android' && !event.isDiskOK) refuseForStorage()
        else dispatch(setDownloadProgressPercent(assetID, roundPercent(event.percentComplete)))
        break
      case engine.DOWNLOAD_CANCELLED:
        // Only confirm a cancellation by the user: a full disk and signing out also send this event.
        if (isCancelled) toast('success', 'Episode download cancelled.', 'cancel-download')
        dispatch(resetState(assetID))
        break
      case engine.DOWNLOAD_ERROR:
        warn('Penthera Download Error', event)
        dispatch(resetState(assetID))
        if (!isAutomatic) toast('error', 'Episode download unsuccessful.', 'download-error')
        break
      case engine.ENGINE_STATUS_CHANGE:
        if (event.DownloadEngineStatus !== engine.ENGINE_STATUS.BLOCKED) break
        if (!event.isMemoryOK) {
          warn('[Penthera] Not enough free system memory to download episode.')
          if (affectsUser()) toast('error', 'Not enough free system memory to download episode.', 'download-error-memory')
          giveUp()
        } else if (!event.isDiskOK) refuseForStorage()
    }
  }
