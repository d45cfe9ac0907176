import {videoFirstDownloadModal} from '#/core/config/texts'
import {removeModal} from '#/core/modal/modal'
import {FIRST_TIME_DOWNLOAD_MODAL_KEY} from '#/core/names/modalKeys'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {DialogModal} from '#/design/DialogModal'
import {SCREEN_SETTINGS} from '#/navigation/screens'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'

/** Offers the setting that leaves videos out of downloads. */
export function FirstTimeVideoDownloadModal({onComplete}: {onComplete?: () => void}) {
  const dispatch = useAppDispatch()
  const navigation = useBrimolaNavigation()
  const configured = useAppSelector(state => state.config.video_first_download_modal)
  const {title, body, button_1, button_2} = {...videoFirstDownloadModal, ...configured}
  const close = () => dispatch(removeModal(FIRST_TIME_DOWNLOAD_MODAL_KEY))
  const goToSettings = () => {
    navigation.navigate(SCREEN_SETTINGS)
    close()
  }
  return (
    <DialogModal
      header={title}
      body={body}
      useHtml
      testIdSuffix="video"
      onClose={close}
      buttons={[
        {text: button_1, onPress: goToSettings, testID: 'go-to-settings'},
        {text: button_2, onPress: onComplete, testID: 'download-video'},
      ]}
    />
  )
}
