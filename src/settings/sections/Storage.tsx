/*
 * Shows the space taken by caches and by downloads, each with an action that frees it. The cache
 * size and its clearing come from a shared hook, while the downloads size is worked out here from
 * the store and the temporary files on disk. Both actions go through an alert before anything is
 * deleted.
 */
import {useEffect, useState} from 'react'
import {errorText, warn} from '#/core/logger/logger'
import {formatFileSize} from '#/data/content/displayTexts'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {deleteDownloadsAlert} from '#/design/alerts'
import {ClearCacheIcon} from '#/design/icons/app/ClearCacheIcon'
import {DeleteDownloadsIcon} from '#/design/icons/app/DeleteDownloadsIcon'
import {ifStillMounted} from '#/platform/async/staleResponses'
import {deleteAllDownloads} from '#/playback/downloads/commands'
import {getPentheraTempFilesSize} from '#/playback/downloads/fileStore'
import {SettingsAction} from '../rows/SettingsAction'
import {useCacheSize} from '../rows/useCacheSize'
import {trackTextLink} from '../textLinks'
import {Section} from './Section'

/** In bytes, with the temporary files of aborted downloads. */
function useDownloadsSize(): number {
  // The effect below depends on this list, so the size is computed again when the store holds a
  // new one, for example after a deletion.
  const downloadedEpisodes = useAppSelector(state => state.downloads.downloadedEpisodes)
  const [size, setSize] = useState(0)
  useEffect(() => {
    // Episodes without download info or a size count as 0: sizes 300, missing and 200 give 500,
    // and 50 of leftovers make 550.
    const media = downloadedEpisodes.reduce((sum, {downloadInfo}) => sum + (downloadInfo?.size ?? 0), 0)
    // The returned value is the cleanup of the effect, so a late answer for an old list or an
    // unmounted component doesn't set the size. On failure the last size stays, which is 0 at
    // first.
    return ifStillMounted(
      getPentheraTempFilesSize(),
      leftovers => setSize(media + leftovers),
      failure => warn('useDownloadsSize', {error: errorText(failure)}),
    )
  }, [downloadedEpisodes])
  return size
}

/** How much storage the app uses, with buttons to free it. */
export function Storage() {
  const dispatch = useAppDispatch()
  const {cacheSizeBytes, clearCacheWithConfirmation} = useCacheSize()
  const downloadsSize = useDownloadsSize()

  // Tracks the press first; the deletion is dispatched from the alert callback.
  const deleteDownloads = () => {
    trackTextLink('Delete All Downloads')
    deleteDownloadsAlert(() => void dispatch(deleteAllDownloads()))
  }
  return (
    <Section heading="Storage">
      <SettingsAction
        label="Clear Cache"
        dataLabel={formatFileSize(cacheSizeBytes)}
        accessibilityLabel={`Clear Cache (${formatFileSize(cacheSizeBytes, true)})`}
        icon={ClearCacheIcon}
        onPress={clearCacheWithConfirmation}
        dataLabelTestID="cache-text"
        iconTestID="clear-cache-button"
      />
      <SettingsAction
        label="Delete All Downloads"
        dataLabel={formatFileSize(downloadsSize)}
        accessibilityLabel={`Delete All Downloads (${formatFileSize(downloadsSize, true)})`}
        icon={DeleteDownloadsIcon}
        onPress={deleteDownloads}
        dataLabelTestID="downloads-text"
        iconTestID="delete-downloads-button"
      />
    </Section>
  )
}
