import {trace, warn} from '#/core/logger/logger'
import {TRACK_PLAYER_UI_STATE_BUFFERING} from '#/core/names/player'
import {episodeHasAtmosTrack} from '#/data/content/media'
import {showNotice} from '#/data/modal/notices'
import type {AppThunk, RootState} from '#/data/store/rootReducer'
import {isDownloaded, isOffline, isOnline, isPaused, isPhonePlaying, isPlus, isVideoHeldBack, isVideoInView, streamsVideo} from '#/data/store/selectors'
import {replaceDownload} from '#/playback/downloads/commands'
import {isStoredMedia} from '#/playback/downloads/engine'
import {type EpisodeToLoad, setCurrentEpisode} from './loading'
import {saveBookmark} from './progress/bookmarks'
import {getOrigin} from './queue'

// Reloads the current episode to play another version of it.

type Reload = Pick<EpisodeToLoad, 'atmosDisabledForSession' | 'audioOnly' | 'ignoreDownloadedEpisodes' | 'resetScreenMode'> & {
  /** By default it plays if it was playing. */
  autoPlayOnLoad?: boolean
  /** Also fetches the episode again. */
  isFetchedAgain?: boolean
}

/** True if the user is playing the episode or has pressed play while it loads. */
function shouldBePlaying(state: RootState): boolean {
  const {autoPlayOnLoad, playheadStartPosition} = state.audioPlayer
  if (playheadStartPosition == null) return autoPlayOnLoad
  return state.chromecast.connected ? !isPaused(state) : isPhonePlaying(state)
}

const isStreamingVideo = ({audioPlayer: {currentSourceUrl, mediaTypePlaying}}: RootState) => mediaTypePlaying === 'video' && !isStoredMedia(currentSourceUrl)

/** Reloads the current episode at the same position, and keeps its queue. */
export const reloadEpisode =
  ({isFetchedAgain = false, ...options}: Reload = {}): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const state = getState()
    const {currentEpisode} = state.audioPlayer
    if (!currentEpisode) return
    const {id: episodeID, includeQueryID} = currentEpisode
    const record = isFetchedAgain ? {episodeID} : {episode: currentEpisode}
    const playback = {autoPlayOnLoad: shouldBePlaying(state), keepsPosition: true, keepsVideo: isStreamingVideo(state)}
    await dispatch(setCurrentEpisode({...playback, ...options, ...record, ...dispatch(getOrigin()), includeQueryID}))
  }

/** Switches between audio and video if the other one should be playing. */
export const resetEpisode =
  ({ignoreDownloadedEpisodes = false}: {ignoreDownloadedEpisodes?: boolean} = {}): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const {currentEpisode: episode, mediaTypePlaying} = getState().audioPlayer
    if (!episode) return
    const wantsVideo = streamsVideo(getState(), episode)
    if (mediaTypePlaying === 'audio' && !wantsVideo) return trace('Media type playing is already Audio, skipping reset')
    if (mediaTypePlaying === 'video' && wantsVideo) return trace('Media type playing is already Video, skipping reset')
    trace(`Resetting the current media with shouldUseVideo set to ${wantsVideo} `)
    void dispatch(reloadEpisode({resetScreenMode: isVideoHeldBack(getState()) || wantsVideo, audioOnly: !wantsVideo, ignoreDownloadedEpisodes}))
  }

/** True when the stream is out of buffer while offline, but the episode has been downloaded since it was loaded. */
export function canPlayOnFromDevice(state: RootState): boolean {
  const {currentEpisode, currentSourceUrl, trackPlayerUIState} = state.audioPlayer
  const isOutOfBuffer = trackPlayerUIState === TRACK_PLAYER_UI_STATE_BUFFERING && isOffline(state) && !state.chromecast.connected
  return isOutOfBuffer && !isStoredMedia(currentSourceUrl) && isDownloaded(state, currentEpisode?.id)
}

/** Fallback for a download that cannot be played. Returns false when the current media is no download, or while offline. */
export const playStreamInstead =
  ({wasPlaying}: {wasPlaying: boolean}): AppThunk<boolean> =>
  (dispatch, getState) => {
    const state = getState()
    if (!isStoredMedia(state.audioPlayer.currentSourceUrl) || !isOnline(state)) return false
    warn('The stored copy cannot be played', {episodeID: state.audioPlayer.currentEpisode?.id})
    void dispatch(replaceDownload({episodeId: state.audioPlayer.currentEpisode?.id ?? ''}))
    // The failure has already paused the player.
    void dispatch(reloadEpisode({autoPlayOnLoad: shouldBePlaying(state) || wasPlaying, ignoreDownloadedEpisodes: true}))
    return true
  }

/** True when video is streaming over mobile data although the user allows it on Wi-Fi only. */
export function isVideoWithoutWifi(state: RootState): boolean {
  return isStreamingVideo(state) && isOnline(state) && isVideoHeldBack(state) && !state.chromecast.connected
}

/** Switches to audio. A user who was watching is asked whether to use mobile data. */
export const onWifiLost = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  if (isVideoInView(getState())) dispatch(showNotice('videoWifiOnly'))
  await dispatch(resetEpisode())
}

/** The user has just subscribed: the episode may now be available as video. */
export const onSubscribeToBrimola = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  trace('onSubscribeToBrimola')
  if (!getState().audioPlayer.currentEpisode) return
  await dispatch(saveBookmark())
  trace('onSubscribeToBrimola -> setCurrentEpisode')
  await dispatch(resetEpisode())
}

/** Dolby Atmos has become available or unavailable. Pauses unless `playsOn`, since the user may have taken off their headphones. */
export const onToggleAtmos =
  ({playsOn = false} = {}): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const {audioPlayer, settings} = getState()
    const {currentEpisode: episode, spatialAudioEnabled} = audioPlayer
    const {isAtmosEnabled} = settings.settings
    trace(`[SpatialAudio] onToggleAtmos spatialAudioEnabled: ${spatialAudioEnabled}, isAtmosEnabled: ${isAtmosEnabled}, ${episode?.id}`)
    if (!episode?.id || !episodeHasAtmosTrack({episode, isBrimolaPlus: isPlus(getState())})) return
    trace('[SpatialAudio] onToggleAtmos - current episode has an atmos version')
    await dispatch(reloadEpisode(playsOn ? {} : {autoPlayOnLoad: false}))
  }
