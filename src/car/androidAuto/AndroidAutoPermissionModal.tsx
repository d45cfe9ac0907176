import {StyleSheet} from 'react-native'
import {androidAuto as builtIn} from '#/core/config/texts'
import {ANDROID_AUTO_MODAL} from '#/core/names/modalKeys'
import {openUrl} from '#/core/openUrl'
import {removeModal} from '#/data/modal/modal'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {DialogModal} from '#/design/DialogModal'
import {colors} from '#/design/tokens/colors'
import {AndroidAutoModule} from '#/platform/androidAuto/androidAuto'
import {writeAAModalDisplayStatus} from './permission'

export function AndroidAutoPermissionModal() {
  const dispatch = useAppDispatch()
  const texts = useAppSelector(state => state.config.android_auto)
  const textOf = (key: keyof typeof builtIn) => texts[key] || builtIn[key]
  const remindLater = () => dispatch(removeModal(ANDROID_AUTO_MODAL))
  const dontAskAgain = () => {
    void writeAAModalDisplayStatus({value: false})
    remindLater()
  }
  const openSettings = () => {
    AndroidAutoModule.askDrawOverAppsPermission()
    dontAskAgain()
  }
  return (
    <DialogModal
      header={textOf('modal_title')}
      body={textOf('modal_body')}
      useHtml
      closeOnBackgroundClick={false}
      onClose={dontAskAgain}
      buttons={[
        {text: textOf('modal_settings'), onPress: openSettings},
        {text: textOf('modal_remind'), onPress: remindLater, style: styles.outlined},
        {text: textOf('modal_learn_more'), onPress: () => openUrl(textOf('modal_link')), style: styles.plain},
      ]}
    />
  )
}

const styles = StyleSheet.create({
  outlined: {backgroundColor: colors.ModalBackground, borderWidth: 1, borderColor: colors.ModalDarkText, marginBottom: 12},
  plain: {backgroundColor: colors.ModalBackground},
})
