import {ATMOS_WARNING_MODAL_KEY} from '#/core/names/modalKeys'
import {removeModal} from '#/data/modal/modal'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {DialogModal} from '#/design/DialogModal'

/** Shown before the first Dolby Atmos episode that plays over mobile data. */
export function AtmosWarningModal() {
  const dispatch = useAppDispatch()
  const texts = useAppSelector(state => state.config.atmos_warning_modal)
  const close = () => dispatch(removeModal(ATMOS_WARNING_MODAL_KEY))
  return (
    <DialogModal
      header={texts.title_cellular || 'Atmos Warning'}
      body={texts.body_cellular || 'File size warning'}
      onClose={close}
      buttons={[{text: 'close', onPress: close}]}
    />
  )
}
