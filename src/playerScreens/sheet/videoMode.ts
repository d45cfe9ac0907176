import type {RootState} from '#/data/store/rootReducer'
import {hasVideo, isOffline, isPlus, isVideoHeldBack} from '#/data/store/selectors'
import {isStoredMedia} from '#/playback/downloads/engine'

export const TOGGLE_STATE = {AUDIO: 'audio', VIDEO: 'video'} as const
export type ToggleState = (typeof TOGGLE_STATE)[keyof typeof TOGGLE_STATE]

/** Until a source is chosen it may be a film. */
const isSoundLoaded = ({audioPlayer: {mediaTypePlaying}}: RootState) => mediaTypePlaying === 'audio' || mediaTypePlaying === 'atmos'

/** Whether the player shows the episode's video. It does for whoever may watch, unless they chose the artwork, or watch on a receiver. */
export const shouldDisplayVideo = (state: RootState): boolean =>
  isPlus(state) &&
  hasVideo(state, state.audioPlayer.currentEpisode) &&
  !isSoundLoaded(state) &&
  !state.chromecast.connected &&
  state.audioPlayer.playerScreenSelectedMode !== TOGGLE_STATE.AUDIO

/** What a press on "Video" leads to. */
export function askForVideo(state: RootState): 'nothing' | 'goOnline' | 'wifiOnly' | 'reload' | 'show' {
  if (!isPlus(state)) return 'nothing'
  const isStored = isStoredMedia(state.audioPlayer.currentSourceUrl)
  const needsReload = isSoundLoaded(state)
  if (needsReload && isOffline(state)) return 'goOnline'
  if (isVideoHeldBack(state) && (needsReload || !isStored)) return 'wifiOnly'
  return needsReload ? 'reload' : 'show'
}
