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

/** Milliseconds between the press on cancel and the cancellation, during which another press undoes it. */
const CANCEL_GRACE = 500

export function useEpisodeDownload(episodeId: string) {
  const dispatch = useAppDispatch()
  const isBrimolaPlus = useIsEntitled()
  const assetId = engine.getFullAssetID(episodeId, isBrimolaPlus)
  const progress = useAppSelector(state => state.downloads.downloadsInProgress[assetId])
  const isOnDevice = useAppSelector(state => isDownloaded(state, episodeId))
  const pendingCancel = useRef<number>(undefined)

  /** A press by the user turns an automatic download into their own. */
  const markAsUsersOwn = () => dispatch(dropPendingReleases(id => id === episodeId))

  const start = () => {
    markAsUsersOwn()
    void dispatch(downloadEpisode({episodeId, isBrimolaPlus}))
    dispatch(setDownloadInProgress(assetId, true))
  }

  const cancel = () => {
    markAsUsersOwn()
    trace(`Cancelling Penthera Download ${episodeId}`)
    pendingCancel.current = timer.setTimeout(() => {
      pendingCancel.current = undefined
      engine.cancelDownload(episodeId, isBrimolaPlus)
    }, CANCEL_GRACE)
    dispatch(cancelDownload(assetId))
  }

  /** Returns true if there was a pending cancellation. */
  const undoCancel = (): boolean => {
    if (pendingCancel.current === undefined) return false
    timer.clearTimeout(pendingCancel.current)
    pendingCancel.current = undefined
    // A download that had not reached the engine yet is already cancelled.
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
    undoCancel,
  }
}
