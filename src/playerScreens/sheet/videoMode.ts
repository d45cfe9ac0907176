import type {RootState} from '#/data/store/rootReducer'
import {hasVideo, isOffline, isPlus, isVideoHeldBack} from '#/data/store/selectors'
import {isStoredMedia} from '#/playback/downloads/engine'

export const TOGGLE_STATE = {AUDIO: 'audio', VIDEO: 'video'} as const
export type ToggleState = (typeof TOGGLE_STATE)[keyof typeof TOGGLE_STATE]

/** False until a source is loaded, as it may be a video. */
const isAudioLoaded = ({audioPlayer: {mediaTypePlaying}}: RootState) => mediaTypePlaying === 'audio' || mediaTypePlaying === 'atmos'

/** Whether the player shows the video: for plus users by default, unless they chose audio or are casting. */
export const shouldDisplayVideo = (state: RootState): boolean =>
  isPlus(state) &&
  hasVideo(state, state.audioPlayer.currentEpisode) &&
  !isAudioLoaded(state) &&
  !state.chromecast.connected &&
  state.audioPlayer.playerScreenSelectedMode !== TOGGLE_STATE.AUDIO

/** What a press on "Video" does. */
export function getVideoAction(state: RootState): 'nothing' | 'goOnline' | 'wifiOnly' | 'reload' | 'show' {
  if (!isPlus(state)) return 'nothing'
  const isStored = isStoredMedia(state.audioPlayer.currentSourceUrl)
  const needsReload = isAudioLoaded(state)
  if (needsReload && isOffline(state)) return 'goOnline'
  if (isVideoHeldBack(state) && (needsReload || !isStored)) return 'wifiOnly'
  return needsReload ? 'reload' : 'show'
}
