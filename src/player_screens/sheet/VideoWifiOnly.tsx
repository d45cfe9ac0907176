import {videoWifiOnlyModal} from '#/core/config/texts'
import {removeModal} from '#/core/modal/modal'
import {VIDEO_WIFI_ONLY_MODAL_KEY} from '#/core/names/modalKeys'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {DialogModal} from '#/design/DialogModal'
import {SCREEN_SETTINGS} from '#/navigation/screens'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'

/** The listener keeps videos for Wi-Fi: the setting is a press away, and the sound goes on. */
export function VideoWifiOnly() {
  const dispatch = useAppDispatch()
  const navigation = useBrimolaNavigation()
  const configured = useAppSelector(state => state.config.video_wifi_only_modal)
  const {title, body, button_1, button_2} = {...videoWifiOnlyModal, ...configured}
  const close = () => dispatch(removeModal(VIDEO_WIFI_ONLY_MODAL_KEY))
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
        {text: button_2, onPress: close, testID: 'audio-only'},
      ]}
    />
  )
}
