import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {DELETE_ACCOUNT_MODAL_KEY} from '#/core/names/modalKeys'
import {removeModal, setModal} from '#/data/modal/modal'
import {SCREEN_SETTINGS_DELETE_ACCOUNT} from '#/data/screens'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {useInert} from '#/design/accessibility/useInert'
import {AccessibilityRole, ImportantForAccessibility, importance} from '#/design/accessibility/vocabulary'
import {ButtonFilled} from '#/design/ButtonFilled'
import {DialogModal} from '#/design/DialogModal'
import {useDisabledBackButton} from '#/design/form/useDisabledBackButton'
import {Text} from '#/design/Text'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {useCurrentScreen} from '#/navigation/useCurrentScreen'
import {deleteAccount} from './accountDeletion'
import {Divider} from './rows/Divider'
import {SettingsPage} from './SettingsPage'

/** Requests the deletion of the account after a confirmation. */
export function DeleteAccountScreen() {
  const dispatch = useAppDispatch()
  const {goBack} = useBrimolaNavigation()
  const texts = useAppSelector(state => state.config.delete_account)
  const [isBusy, setIsBusy] = useState(false)
  const isDialogOpen = useAppSelector(state => DELETE_ACCOUNT_MODAL_KEY in state.modal.modals)
  const inertRef = useInert(isDialogOpen)
  useCurrentScreen(SCREEN_SETTINGS_DELETE_ACCOUNT)
  useDisabledBackButton(isBusy)

  const show = (renderChild: () => React.JSX.Element) => dispatch(setModal(DELETE_ACCOUNT_MODAL_KEY, {renderChild}))
  const reset = () => {
    dispatch(removeModal(DELETE_ACCOUNT_MODAL_KEY))
    setIsBusy(false)
  }
  const notify = (header?: string, body?: string) =>
    show(() => <DialogModal header={header} body={body} onClose={reset} buttons={[{text: 'Close', onPress: reset, testID: 'error-modal-close'}]} />)

  const confirm = async () => {
    reset()
    setIsBusy(true)
    const outcome = await dispatch(deleteAccount())
    if (outcome === 'signedOut') return
    reset()
    if (outcome === 'refused') notify(texts.error_modal_title, texts.error_modal_body)
    else notify(texts.submitted_modal_title, texts.submitted_modal_body)
  }
  const askToConfirm = () =>
    show(() => (
      <DialogModal
        header={texts.confirm_modal_title}
        body={texts.confirm_modal_body}
        onClose={reset}
        testIdSuffix="delete"
        buttons={[
          {text: 'Delete My Account', onPress: () => void confirm(), testID: 'delete-modal-confirm'},
          {text: 'Cancel', onPress: reset, testID: 'delete-modal-cancel'},
        ]}
      />
    ))

  return (
    <View ref={inertRef} style={styles.fill} {...importance(isDialogOpen ? ImportantForAccessibility.NO_HIDE_DESCENDANTS : ImportantForAccessibility.AUTO)}>
      <SettingsPage back={goBack} backLabel="Back button" isBusy={isBusy}>
        <Text textStyle="heading28" accessibilityRole={AccessibilityRole.HEADER} accessibilityLabel="Delete Account">
          Delete Account
        </Text>
        <Divider />
        <Text textStyle="body16">{texts.body_top}</Text>
        <Text textStyle="body16" style={styles.second}>
          {texts.body_bottom}
        </Text>
        <Divider />
        <ButtonFilled title="Delete My Account" onPress={askToConfirm} accessible accessibilityLabel="Delete My Account" />
      </SettingsPage>
    </View>
  )
}

const styles = StyleSheet.create({
  fill: {flex: 1},
  second: {marginTop: 16},
})
