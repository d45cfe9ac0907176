import {removeModal} from '#/data/modal/modal'
import {SCREEN_SETTINGS} from '#/data/screens'
import {useAppDispatch} from '#/data/store/hooks'
import {DialogModal} from '#/design/DialogModal'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'

type Props = {
  modalKey: string
  texts: {title: string; body: string; button_1: string; button_2: string}
  /** Called by the second button. Defaults to closing the dialog. */
  onStay?: () => void
  stayTestID: string
}

/** Suggests changing a video setting. The first button opens the settings screen. */
export function VideoSettingsModal({modalKey, texts: {title, body, button_1, button_2}, onStay, stayTestID}: Props) {
  const dispatch = useAppDispatch()
  const navigation = useBrimolaNavigation()
  const close = () => dispatch(removeModal(modalKey))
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
        {text: button_2, onPress: onStay ?? close, testID: stayTestID},
      ]}
    />
  )
}
