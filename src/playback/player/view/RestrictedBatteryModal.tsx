import {RESTRICTED_BATTERY_MODAL_KEY} from '#/core/names/modalKeys'
import {removeModal} from '#/data/modal/modal'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {DialogModal} from '#/design/DialogModal'

const TITLE = 'Tip: Playback with Restricted Battery.'
const BODY =
  "When the Brimola app's battery usage is set to restricted, playback will pause after some time to conserve battery. If you would like to listen uninterrupted, in your device's battery settings set the Brimola app's battery usage to Optimized or Unrestricted."

/** Explains that Android will stop playback in the background. */
export function RestrictedBatteryModal() {
  const dispatch = useAppDispatch()
  const texts = useAppSelector(state => state.config.restricted_battery_modal)
  const close = () => dispatch(removeModal(RESTRICTED_BATTERY_MODAL_KEY))
  return <DialogModal header={texts.title ?? TITLE} body={texts.body ?? BODY} onClose={close} buttons={[{text: 'close', onPress: close}]} />
}
