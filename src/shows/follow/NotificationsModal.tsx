import {error, errorText} from '#/core/logger/logger'
import {NOTIFICATION_MODAL_KEY} from '#/core/names/modalKeys'
import {removeModal} from '#/data/modal/modal'
import {useAppDispatch} from '#/data/store/hooks'
import {DialogModal} from '#/design/DialogModal'
import {links} from '#/platform/links/links'

/** Shown when the user follows a show while notifications are disabled for the app. */
export function NotificationsModal() {
  const dispatch = useAppDispatch()
  const close = () => dispatch(removeModal(NOTIFICATION_MODAL_KEY))
  const openAppSettings = () => {
    close()
    links.openAppSettings().catch(failure => error('openAppSettings', {error: errorText(failure)}))
  }
  return (
    <DialogModal
      header="Want Reminders For New Episodes?"
      body="If so, you'll want to turn on Notifications for the Brimola app in your device settings."
      onClose={close}
      buttons={[
        {text: 'Yes', onPress: openAppSettings},
        {text: 'No Thanks', onPress: close},
      ]}
    />
  )
}
