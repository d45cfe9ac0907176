import {videoWifiOnlyModal} from '#/core/config/texts'
import {VIDEO_WIFI_ONLY_MODAL_KEY} from '#/core/names/modalKeys'
import {useAppSelector} from '#/data/store/hooks'
import {VideoSettingsModal} from '#/design/VideoSettingsModal'

/** Shown when the setting "Stream Video on WiFi Only" blocks a video. Links to the setting; the audio keeps playing. */
export function VideoWifiOnly() {
  const configured = useAppSelector(state => state.config.video_wifi_only_modal)
  return <VideoSettingsModal modalKey={VIDEO_WIFI_ONLY_MODAL_KEY} texts={{...videoWifiOnlyModal, ...configured}} stayTestID="audio-only" />
}
