import {trace, warn} from '#/core/logger/logger'
import {showNotice} from '#/data/modal/notices'
import type {AsyncAction} from '#/data/store/rootReducer'
import {resetState, setDownloadProgressPercent} from '#/data/store/slices/downloads'
import type {Toast} from '#/design/toasts/contexts'
import {showToast} from '#/design/toasts/showToast'
import {phone} from '#/platform/phone/phone'
import {cancelAllPendingDownloads, getDownloadedEpisodes} from './commands'
import * as engine from './engine'
import {dropPendingReleases, isPendingRelease} from './pendingReleases'

/** What the button shows: it moves in five steps. */
const toShownPercent = (percent = 0): number => Math.ceil(percent / 20) * 20

/** Turns what the engine reports into progress, notices and a fresh list. */
export const handleEngineEvent =
  (event: engine.DownloadEngineEvent): AsyncAction<void> =>
  (dispatch, getState) => {
    const {eventType, assetID = ''} = event
    const isAutomatic = isPendingRelease(getState(), assetID)
    // What has no room takes all that waits with it, and some of that the listener may have asked for.
    const isMissed = () =>
      !isAutomatic ||
      Object.entries(getState().downloads.downloadsInProgress).some(([id, {downloadInProgress}]) => downloadInProgress && !isPendingRelease(getState(), id))
    const toast = (type: Toast['type'], text: string, about: string) => showToast({type, text, key: `${assetID}-${about}`})
    const giveUp = () => {
      // Without room the rest of a batch would fare no better.
      void dispatch(cancelAllPendingDownloads(true))
      dispatch(resetState(assetID))
    }
    const refuseForStorage = () => {
      warn('[Penthera] Not enough free storage space to download episode.')
      if (isMissed()) dispatch(showNotice('insufficientStorage'))
      giveUp()
    }

    switch (eventType) {
      case engine.DOWNLOAD_START:
        trace(`Penthera Download Starting: ${assetID}`)
        dispatch(setDownloadProgressPercent(assetID, 0))
        break
      case engine.DOWNLOAD_FINISH:
        trace(`Penthera Download Finished: ${assetID}`)
        void dispatch(getDownloadedEpisodes())
        dispatch(setDownloadProgressPercent(assetID, 100))
        toast('success', 'Episode successfully downloaded.', 'download')
        dispatch(resetState(assetID))
        dispatch(dropPendingReleases(id => engine.isAssetOf(assetID, id)))
        break
      case engine.DOWNLOAD_PROGRESS_UPDATED:
        if (phone.os === 'android' && !event.isDiskOK) refuseForStorage()
        else dispatch(setDownloadProgressPercent(assetID, toShownPercent(event.percentComplete)))
        break
      case engine.DOWNLOAD_CANCELLED:
        // Only who pressed wants to hear that it is done. A full disk, or a sign-out, cancels too.
        if (getState().downloads.downloadsInProgress[assetID]?.hasCancelledDownload) toast('success', 'Episode download cancelled.', 'cancel-download')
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
          if (isMissed()) toast('error', 'Not enough free system memory to download episode.', 'download-error-memory')
          giveUp()
        } else if (!event.isDiskOK) refuseForStorage()
    }
  }
