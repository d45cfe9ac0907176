import {videoFirstDownloadModal} from '#/core/config/texts'
import {FIRST_TIME_DOWNLOAD_MODAL_KEY} from '#/core/names/modalKeys'
import {useAppSelector} from '#/data/store/hooks'
import {VideoSettingsModal} from '#/design/VideoSettingsModal'

/** Offers the setting to download audio only. */
export function FirstTimeVideoDownloadModal({onComplete}: {onComplete?: () => void}) {
  const configured = useAppSelector(state => state.config.video_first_download_modal)
  const texts = {...videoFirstDownloadModal, ...configured}
  return <VideoSettingsModal modalKey={FIRST_TIME_DOWNLOAD_MODAL_KEY} texts={texts} onStay={onComplete} stayTestID="download-video" />
}
