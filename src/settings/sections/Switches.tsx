/*
 * Lists the playback and download switches and decides which of them a user gets to see.
 * Entitlement, device support and the video flag control visibility, while reading, writing and
 * tracking the values is left to the toggle rows. Two of the switches have an info button that
 * dispatches a modal.
 */
import {showAtmosInfo} from '#/catalogue/AtmosInfo'
import {deviceInfo} from '#/core/deviceInfo'
import {AUDIO_ONLY_DOWNLOAD_INFO_MODAL_KEY} from '#/core/names/modalKeys'
import {setModal} from '#/data/modal/modal'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {isVideoEnabled} from '#/data/store/selectors'
import {useIsEntitled} from '#/data/store/useIsEntitled'
import {AudioOnlyDownloadInfo} from '../AudioOnlyDownloadInfo'
import {SettingsToggle} from '../rows/SettingsToggle'
import {Section} from './Section'

// Settings with `shouldNetworkUpdate={false}` are per device; the server syncs the others.

const useHasVideo = () => {
  // Both hooks must run on every render. The selector has its own line and useIsEntitled stands
  // left of &&, so neither is skipped; with the operands swapped, a disabled flag would skip the
  // hook call and break React's rule on hook order.
  const isEnabled = useAppSelector(isVideoEnabled)
  return useIsEntitled() && isEnabled
}

/**
 * Continuous Play is shown to everyone and is the one switch in this section that syncs with the
 * server. Atmos needs both an entitled user and a compatible device. The video switch needs
 * entitlement and the video flag.
 */
export function PlaybackSwitches() {
  const dispatch = useAppDispatch()
  const isEntitled = useIsEntitled()
  const hasVideo = useHasVideo()
  return (
    <Section heading="Playback">
      <SettingsToggle label="Continuous Play" settingsKey="playbackContinuous" analyticsKey="continuous_play" testID="settings-continuous-play" />
      {isEntitled && deviceInfo.isAtmosCompatible && (
        <SettingsToggle
          label="Play in Dolby Atmos"
          settingsKey="isAtmosEnabled"
          shouldNetworkUpdate={false}
          infoButtonOnPress={() => dispatch(showAtmosInfo())}
          testID="settings-atmos-play"
        />
      )}
      {hasVideo && (
        <SettingsToggle label="Stream Video on WiFi Only" settingsKey="videoWifiOnly" shouldNetworkUpdate={false} testID="settings-video-wifi-only" />
      )}
    </Section>
  )
}

/**
 * Everything here is stored per device. Only the audio switch depends on video; the other three
 * are shown to everyone. The WiFi switch stays visible but is disabled by its own row while
 * automatic downloads of new episodes are off.
 */
export function DownloadSwitches() {
  const dispatch = useAppDispatch()
  const hasVideo = useHasVideo()
  return (
    <Section heading="Downloads" testID="toggle-container">
      {hasVideo && (
        <SettingsToggle
          label="Download Audio Only"
          subText="Download audio only for episodes with video"
          settingsKey="audioOnlyDownload"
          shouldNetworkUpdate={false}
          infoButtonOnPress={() => dispatch(setModal(AUDIO_ONLY_DOWNLOAD_INFO_MODAL_KEY, {renderChild: () => <AudioOnlyDownloadInfo />}))}
          testID="settings-download-audio-only"
        />
      )}
      <SettingsToggle
        label="Auto-Download New Episodes"
        settingsKey="downloadsNewEpisodes"
        shouldNetworkUpdate={false}
        analyticsKey="auto_download_new_episodes"
        testID="settings-auto-download-new-episodes"
      />
      <SettingsToggle
        label="Auto-Download on WiFi Only"
        settingsKey="downloadsAllowWiFiOnly"
        shouldNetworkUpdate={false}
        analyticsKey="auto_download_wifi_only"
        testID="settings-auto-download-on-wifi"
      />
      <SettingsToggle
        label="Auto-Delete Played Episodes"
        settingsKey="downloadsDeletePlayedEpisodes"
        shouldNetworkUpdate={false}
        analyticsKey="auto_delete_played_episodes"
        testID="settings-auto-delete-played-episodes"
      />
    </Section>
  )
}
