import {deleteAccount} from '#/core/config/texts'
import {DELETE_MODAL_KEY} from '#/core/names/modalKeys'
import {removeModal} from '#/data/modal/modal'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {DialogModal} from '#/design/DialogModal'

/** Confirms on the welcome screen that the account will be deleted. */
export function AccountDeletionModal() {
  const dispatch = useAppDispatch()
  const header = useAppSelector(state => state.config.delete_account.submitted_modal_title) ?? "We're sorry to see you go"
  const body = useAppSelector(state => state.config.delete_account.submitted_modal_body) ?? deleteAccount.submitted_modal_body
  const close = () => dispatch(removeModal(DELETE_MODAL_KEY))
  return <DialogModal header={header} body={body} onClose={close} buttons={[{text: 'Close', onPress: close}]} />
}
