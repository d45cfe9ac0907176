import {errorText, warn} from '#/core/logger/logger'
import {INSUFFICIENT_STORAGE_MODAL_KEY} from '#/core/names/modalKeys'
import {removeModal} from '#/data/modal/modal'
import {useAppDispatch} from '#/data/store/hooks'
import {DialogModal} from '#/design/DialogModal'
import {links} from '#/platform/links/links'

export function InsufficientStorageModal() {
  const dispatch = useAppDispatch()
  const close = () => dispatch(removeModal(INSUFFICIENT_STORAGE_MODAL_KEY))
  const openStorageSettings = () => {
    links.openStorageSettings().catch(failure => warn('openStorageSettings', {error: errorText(failure)}))
    close()
  }
  return (
    <DialogModal
      header="Insufficient storage"
      body="There is not enough free storage space on your device to download this episode."
      onClose={close}
      buttons={[
        {text: 'Storage settings', onPress: openStorageSettings},
        {text: 'Close', onPress: close},
      ]}
    />
  )
}
