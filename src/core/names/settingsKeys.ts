// Fields of the listener's settings record that the switches of the settings screen read and write.
export const SCREEN_SETTINGS_KEYS = {
  PLAYBACK_CONTINUOUS: 'playbackContinuous',
  IS_ATMOS_ENABLED: 'isAtmosEnabled',
  DOWNLOADS_NEW_EPISODES: 'downloadsNewEpisodes',
  DOWNLOADS_ALLOW_WIFI_ONLY: 'downloadsAllowWiFiOnly',
  DOWNLOADS_DELETE_PLAYED_EPISODES: 'downloadsDeletePlayedEpisodes',
  VIDEO_ENABLED: 'isVideoEnabled',
  VIDEO_WIFI_ONLY: 'videoWifiOnly',
  AUDIO_ONLY_DOWNLOAD: 'audioOnlyDownload',
} as const
