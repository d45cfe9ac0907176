import {trace, warn} from '#/core/logger/logger'
import {TRACK_PLAYER_UI_STATE_BUFFERING} from '#/core/names/player'
import {episodeHasAtmosTrack} from '#/data/content/media'
import {showNotice} from '#/data/modal/notices'
import type {AsyncAction, RootState} from '#/data/store/rootReducer'
import {isDownloaded, isOffline, isOnline, isPaused, isPhonePlaying, isPlus, isVideoHeldBack, isVideoInView, streamsVideo} from '#/data/store/selectors'
import {replaceDownload} from '#/playback/downloads/commands'
import {isStoredMedia} from '#/playback/downloads/engine'
import {type EpisodeToLoad, setCurrentEpisode} from './loading'
import {saveBookmark} from './progress/bookmarks'
import {hasJustSounded} from './progress/position'
import {getOrigin} from './queue'

// The current episode once more, because something else of it should play.

type Reload = Pick<EpisodeToLoad, 'atmosDisabledForSession' | 'audioOnly' | 'ignoreDownloadedEpisodes' | 'resetScreenMode'> & {
  /** By default it plays on if it played. */
  autoPlayOnLoad?: boolean
  /** Its record, too, may be out of date. */
  isFetchedAgain?: boolean
}

/** The user is listening, or has pressed play a moment ago. */
function isWantedToPlay(state: RootState): boolean {
  const {autoPlayOnLoad, playheadStartPosition} = state.audioPlayer
  if (playheadStartPosition == null) return autoPlayOnLoad
  return state.chromecast.connected ? !isPaused(state) : isPhonePlaying(state)
}

/** Loads the current episode again. It goes on to the second where it was, and what follows it stays the same. */
export const reloadEpisode =
  ({isFetchedAgain = false, ...how}: Reload = {}): AsyncAction =>
  async (dispatch, getState) => {
    const {currentEpisode} = getState().audioPlayer
    if (!currentEpisode) return
    const {id: episodeID, includeQueryID} = currentEpisode
    const record = isFetchedAgain ? {episodeID} : {episode: currentEpisode}
    await dispatch(
      setCurrentEpisode({autoPlayOnLoad: isWantedToPlay(getState()), ...how, ...record, ...dispatch(getOrigin()), includeQueryID, keepsPlace: true}),
    )
  }

/** Changes between audio and video when the other one should play. */
export const resetEpisode =
  ({ignoreDownloadedEpisodes = false}: {ignoreDownloadedEpisodes?: boolean} = {}): AsyncAction =>
  async (dispatch, getState) => {
    const {currentEpisode: episode, mediaTypePlaying} = getState().audioPlayer
    if (!episode) return
    const wantsVideo = streamsVideo(getState(), episode)
    if (mediaTypePlaying === 'audio' && !wantsVideo) return trace('Media type playing is already Audio, skipping reset')
    if (mediaTypePlaying === 'video' && wantsVideo) return trace('Media type playing is already Video, skipping reset')
    trace(`Resetting the current media with shouldUseVideo set to ${wantsVideo} `)
    void dispatch(reloadEpisode({resetScreenMode: isVideoHeldBack(getState()) || wantsVideo, audioOnly: !wantsVideo, ignoreDownloadedEpisodes}))
  }

/** The network has gone and the stream has run dry, but the episode has been kept on the device since it was loaded. */
export function canPlayOnFromDevice(state: RootState): boolean {
  const {currentEpisode, currentSourceUrl, trackPlayerUIState} = state.audioPlayer
  const isDry = trackPlayerUIState === TRACK_PLAYER_UI_STATE_BUFFERING && isOffline(state) && !state.chromecast.connected
  return isDry && !isStoredMedia(currentSourceUrl) && isDownloaded(state, currentEpisode?.id)
}

/** A stored copy that cannot be played gives way to the stream. Returns false when there is none. */
export const playStreamInstead = (): AsyncAction<boolean> => (dispatch, getState) => {
  const state = getState()
  if (!isStoredMedia(state.audioPlayer.currentSourceUrl) || !isOnline(state)) return false
  warn('The stored copy cannot be played', {episodeID: state.audioPlayer.currentEpisode?.id})
  void dispatch(replaceDownload({episodeId: state.audioPlayer.currentEpisode?.id ?? ''}))
  // The failure has paused the player already.
  void dispatch(reloadEpisode({autoPlayOnLoad: isWantedToPlay(state) || hasJustSounded(), ignoreDownloadedEpisodes: true}))
  return true
}

/** A film streams, and the Wi-Fi that the user keeps films for is gone. */
export function isFilmStranded(state: RootState): boolean {
  const {currentSourceUrl, mediaTypePlaying} = state.audioPlayer
  return mediaTypePlaying === 'video' && !isStoredMedia(currentSourceUrl) && isOnline(state) && isVideoHeldBack(state) && !state.chromecast.connected
}

/** The sound goes on. Who was watching is asked whether to use mobile data. */
export const leaveWifi = (): AsyncAction => async (dispatch, getState) => {
  if (isVideoInView(getState())) dispatch(showNotice('videoWifiOnly'))
  await dispatch(resetEpisode())
}

/** The listener has just become a plus listener: the episode may have a picture now. */
export const onSubscribeToBrimola = (): AsyncAction => async (dispatch, getState) => {
  trace('onSubscribeToBrimola')
  if (!getState().audioPlayer.currentEpisode) return
  await dispatch(saveBookmark())
  trace('onSubscribeToBrimola -> setCurrentEpisode')
  await dispatch(resetEpisode())
}

/** Dolby Atmos has become possible, or impossible. The sound stops unless `playsOn`: the listener may have taken their headphones off. */
export const onToggleAtmos =
  ({playsOn = false} = {}): AsyncAction =>
  async (dispatch, getState) => {
    const {audioPlayer, settings} = getState()
    const {currentEpisode: episode, spatialAudioEnabled} = audioPlayer
    const {isAtmosEnabled} = settings.settings
    trace(`[SpatialAudio] onToggleAtmos spatialAudioEnabled: ${spatialAudioEnabled}, isAtmosEnabled: ${isAtmosEnabled}, ${episode?.id}`)
    if (!episode?.id || !episodeHasAtmosTrack({episode, isBrimolaPlus: isPlus(getState())})) return
    trace('[SpatialAudio] onToggleAtmos - current episode has an atmos version')
    await dispatch(reloadEpisode(playsOn ? {} : {autoPlayOnLoad: false}))
  }
