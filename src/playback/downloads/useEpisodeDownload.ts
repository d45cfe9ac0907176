import {useRef} from 'react'
import {trace} from '#/core/logger/logger'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {isDownloaded} from '#/data/store/selectors'
import {cancelDownload, setDownloadInProgress} from '#/data/store/slices/downloads'
import {useIsEntitled} from '#/data/store/useIsEntitled'
import {timer} from '#/platform/timer/timer'
import {downloadEpisode} from './commands'
import * as engine from './engine'
import {dropPendingReleases} from './pendingReleases'

/** For so long a cancelled download runs on, in milliseconds: pressing again takes the cancel back. */
const CANCEL_GRACE = 500

export function useEpisodeDownload(episodeId: string) {
  const dispatch = useAppDispatch()
  const isBrimolaPlus = useIsEntitled()
  const assetId = engine.getFullAssetID(episodeId, isBrimolaPlus)
  const progress = useAppSelector(state => state.downloads.downloadsInProgress[assetId])
  const isOnDevice = useAppSelector(state => isDownloaded(state, episodeId))
  const pendingCancel = useRef<number>(undefined)

  /** From the first press on the download is the listener's, also one that the application had begun by itself. */
  const takeOver = () => dispatch(dropPendingReleases(id => id === episodeId))

  const start = () => {
    takeOver()
    void dispatch(downloadEpisode({episodeId, isBrimolaPlus}))
    dispatch(setDownloadInProgress(assetId, true))
  }

  const cancel = () => {
    takeOver()
    trace(`Cancelling Penthera Download ${episodeId}`)
    pendingCancel.current = timer.setTimeout(() => {
      pendingCancel.current = undefined
      engine.cancelDownload(episodeId, isBrimolaPlus)
    }, CANCEL_GRACE)
    dispatch(cancelDownload(assetId))
  }

  /** Tells whether there was a cancel to take back. */
  const takeBackCancel = (): boolean => {
    if (pendingCancel.current === undefined) return false
    timer.clearTimeout(pendingCancel.current)
    pendingCancel.current = undefined
    // A download that had not reached the engine has been given up already.
    if (!progress?.hasCancelledDownload) return false
    dispatch(setDownloadInProgress(assetId, true))
    return true
  }

  return {
    isDownloaded: isOnDevice,
    isInProgress: Boolean(progress?.downloadInProgress && !progress.hasCancelledDownload),
    percent: progress?.downloadProgressPercent ?? 0,
    start,
    cancel,
    takeBackCancel,
  }
}
