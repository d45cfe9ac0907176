import {videoGoOnlineModal} from '#/core/config/texts'
import {VIDEO_GO_ONLINE} from '#/core/names/modalKeys'
import {removeModal} from '#/data/modal/modal'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {DialogModal} from '#/design/DialogModal'

/** Shown when the user asks for video offline, but only the audio is downloaded. */
export function VideoGoOnline() {
  const dispatch = useAppDispatch()
  const configured = useAppSelector(state => state.config.video_go_online_modal)
  const {title, body, button_1} = {...videoGoOnlineModal, ...configured}
  const close = () => dispatch(removeModal(VIDEO_GO_ONLINE))
  return <DialogModal header={title} body={body} onClose={close} buttons={[{text: button_1, onPress: close}]} />
}
