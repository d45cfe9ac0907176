import {error, errorText, trace, warn} from '#/core/logger/logger'
import {LOADING_FLOW_UI_STATE_LOADING, LOADING_FLOW_UI_STATE_READY} from '#/core/names/player'
import {isEpisodeExclusive} from '#/data/content/media'
import type {PlayerEpisode} from '#/data/content/records'
import {onSignOut} from '#/data/session/signOutHooks'
import type {AppThunk} from '#/data/store/rootReducer'
import {isCurrentEpisode, isOffline, isPlus} from '#/data/store/selectors'
import {
  AUDIOPLAYER_SET_CURRENT_EPISODE,
  AUDIOPLAYER_SET_CURRENT_SOURCE_URL,
  AUDIOPLAYER_SET_MARK_AS_DONE,
  keepEpisode,
  setDontShowErrorInTransition,
  setInTransition,
  setIsAtmosTrack,
  setLoadingTrack,
  setMediaTypePlaying,
  setOfflineMode,
  setRestrictedBatteryEpisodeID,
  setRetryOnPlay,
} from '#/data/store/slices/audioPlayer'
import {removeCompletedEpisode} from '#/data/store/slices/episodeList'
import {setPlaylistType} from '#/data/store/slices/playlist'
import {setPlayerVisibility} from '#/navigation/playerVisibility'
import {phone} from '#/platform/phone/phone'
import {timer} from '#/platform/timer/timer'
import {awaitDownloads, TIME_TO_DELAY_TRACK_LOAD_IF_DOWNLOADING} from '#/playback/downloads/commands'
import {isStoredMedia} from '#/playback/downloads/engine'
import {getDownloadedEpisodeById} from '#/playback/downloads/fileStore'
import * as adapter from './adapter'
import {pause, reset, setPentheraDisableAutoAnalytics, stopProgressTimer} from './commands'
import type {LoadedMedia} from './contexts'
import {findEpisode} from './findEpisode'
import * as session from './loadingSession'
import {putPlayerInRecoverableErrorState, setLoadingFlowUIState, showPlaybackErrorAlert} from './playerState'
import {saveBookmark} from './progress/bookmarks'
import {getStartPlace, keepPlaceForReload, prefetchStartPlace} from './progress/place'
import {restorePosition} from './progress/position'
import {playlistProgramInit, takeFromQueue} from './queue'
import {chooseMedia, choosesAtmos, describeTrack, type TrackOptions} from './track'

export type EpisodeToLoad = Pick<TrackOptions, 'audioOnly' | 'keepsVideo'> & {
  /** Used to load the episode when `episode` is missing. */
  episodeID?: string | null
  episode?: PlayerEpisode | null
  autoPlayOnLoad?: boolean
  /** `episode` has just been fetched, including the user's position. */
  isFresh?: boolean
  isFromDownloads?: boolean
  /** False when the next episode in the queue follows automatically. */
  startLoadNewTrack?: boolean
  showError?: boolean
  fromTransition?: boolean
  includeQueryID?: PlayerEpisode['includeQueryID']
  atmosDisabledForSession?: boolean
  /** Resets the user's choice between audio and video. */
  resetScreenMode?: boolean
  ignoreDownloadedEpisodes?: boolean
  /** Reloads the current episode at its current position. */
  keepsPosition?: boolean
  isCuratedMix?: boolean
  curatedMixId?: string | null
}

// ---- From an ID or an episode to playback

/**
 * The only way to change the current episode. Resolves to true once it is loaded and its queue built, false when that failed or a newer load
 * replaced it, and null for an episode without an ID.
 */
export const setCurrentEpisode =
  (options: EpisodeToLoad): AppThunk<Promise<boolean | null>> =>
  async (dispatch, getState) => {
    const {episodeID = null, episode, startLoadNewTrack = true} = options
    const {dontShowErrorInTransition, shouldRetryOnPlay} = getState().audioPlayer
    const isPaused = session.watchPause()
    dispatch(setLoadingFlowUIState(LOADING_FLOW_UI_STATE_LOADING))
    dispatch(updateOfflineMode())

    const id = session.startLoadingSession(episode?.id ?? episodeID)
    trace(`---setCurrentEpisode--- id: ${episode?.id ?? episodeID}`)
    dispatch(session.cancelPlayback())
    if (startLoadNewTrack && dontShowErrorInTransition) dispatch(setDontShowErrorInTransition(false))
    if (shouldRetryOnPlay) dispatch(setRetryOnPlay(false))
    dispatch(session.setLoadingFlow({loading: true, loadingSessionID: id}))
    dispatch(setInTransition({inTransition: false}))
    try {
      return (await dispatch(findAndStoreEpisode(options, id, isPaused))) && (await dispatch(loadStoredEpisode({...options, startLoadNewTrack}, id)))
    } finally {
      dispatch(session.setLoadingFlow({loading: false, loadingSessionID: id}))
    }
  }

const leaveCurrentEpisode = (): AppThunk => (dispatch, getState) => {
  const {currentEpisode, markAsDone} = getState().audioPlayer
  // Skipping as done has already saved the episode as complete.
  if (markAsDone) dispatch({type: AUDIOPLAYER_SET_MARK_AS_DONE, payload: {markAsDone: false}})
  else if (currentEpisode) void dispatch(saveBookmark({usePlayerInProgress: true}))
}

const updateOfflineMode = (): AppThunk => (dispatch, getState) => {
  const offlineMode = isOffline(getState())
  if (offlineMode === getState().audioPlayer.offlineMode) return
  trace(`setOfflineMode to ${offlineMode}`)
  dispatch(setOfflineMode(offlineMode))
}

const findAndStoreEpisode =
  (options: EpisodeToLoad, id: string, isPaused: () => boolean): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const {episodeID, isFromDownloads = false, isFresh = !options.episode} = options
    const {audioPlayer, downloads} = getState()
    const download = episodeID ? getDownloadedEpisodeById(episodeID, downloads.downloadedEpisodes) : null
    const localCopy = download ?? (isCurrentEpisode(getState(), episodeID) ? audioPlayer.currentEpisode : null)
    const episode = options.episode ?? (episodeID ? await findEpisode(episodeID, audioPlayer.offlineMode, localCopy) : null)

    if (!session.isNewestLoadingSession(id)) {
      trace(`###Discarding Track: ${id}`)
      return false
    }
    if (!episode) {
      warn('SetCurrentEpisode unable to find episode')
      return dispatch(giveUp())
    }
    if (!isPlus(getState()) && isEpisodeExclusive({episode}) && !isFromDownloads) {
      warn('SetCurrentEpisode called with a premium episode for an unentitled user', {episodeID: episode.id})
      return dispatch(refuse())
    }
    const seriesSmallImage = download?.seriesSmallImage ?? episode.seriesSmallImage
    const stored: PlayerEpisode = {...episode, seriesSmallImage, includeQueryID: options.includeQueryID}
    const keep = options.keepsPosition ? dispatch(keepPlaceForReload()) : null
    // From here on the previous episode must not be heard, save its progress or report its duration.
    dispatch(leaveCurrentEpisode())
    dispatch(stopProgressTimer())
    adapter.reset().catch(failure => warn(`setCurrentEpisode -> reset: ${errorText(failure)}`))
    const {showError = true, fromTransition, atmosDisabledForSession, resetScreenMode} = options
    const autoPlayOnLoad = options.autoPlayOnLoad && !isPaused()
    dispatch({
      type: AUDIOPLAYER_SET_CURRENT_EPISODE,
      payload: {episode: stored, autoPlayOnLoad, showError, fromTransition, isFromDownloads, atmosDisabledForSession, resetScreenMode, isReload: Boolean(keep)},
    })
    if (keep) keep(stored)
    else dispatch(prefetchStartPlace(stored, isFresh))
    trace('###Track Loading Complete')
    return true
  }

/** The user may not play this episode. The previous one keeps playing. */
const refuse = (): AppThunk<Promise<false>> => async (dispatch, getState) => {
  const {currentEpisode, waitingForMetadata} = getState().audioPlayer
  if (!currentEpisode || waitingForMetadata) return dispatch(giveUp())
  dispatch(keepEpisode())
  return false
}

/** There is nothing to load. The previous episode stays playable; without one the player closes, since an empty player has no close button. */
const giveUp = (): AppThunk<Promise<false>> => async (dispatch, getState) => {
  if (getState().audioPlayer.currentEpisode) {
    await dispatch(pause()).catch(failure => trace(`setCurrentEpisode -> pause: ${errorText(failure)}`))
    dispatch(putPlayerInRecoverableErrorState())
  } else dispatch(setPlayerVisibility(false))
  return false
}

const loadStoredEpisode =
  (options: EpisodeToLoad, id: string): AppThunk<Promise<boolean | null>> =>
  async (dispatch, getState) => {
    const {audioOnly, keepsVideo, isFromDownloads, includeQueryID, isCuratedMix = false, curatedMixId = null} = options
    const {currentEpisode: episode} = getState().audioPlayer
    if (options.startLoadNewTrack) await dispatch(playlistProgramInit())
    else if (episode) dispatch(takeFromQueue(episode.id))
    if (!episode?.id) {
      trace(`Returning because: id: ${episode?.id}`)
      adapter.clearSource()
      return null
    }
    // A reload reads the mix from here, possibly before the queue is built.
    if (isCuratedMix) dispatch(setPlaylistType({playlistType: 'CURATEDMIX', curatedMixId}))
    await dispatch(awaitDownloads())
    const downloadedEpisodes = options.ignoreDownloadedEpisodes ? [] : getState().downloads.downloadedEpisodes
    try {
      await dispatch(loadEpisode({episode, downloadedEpisodes, audioOnly, keepsVideo, loadingSessionID: id}))
    } catch (failure) {
      if (!session.isNewestLoadingSession(id)) return false
      warn('AudioPlayer setEpisodeToPlayer', {error: errorText(failure)})
      adapter.clearSource()
      dispatch(showPlaybackErrorAlert())
      return false
    }
    const seriesID = episode.series?.id ?? episode.seriesID
    await dispatch(playlistProgramInit({currentEpisode: episode, seriesID, isFromDownloads, loadingSessionID: id, includeQueryID, isCuratedMix, curatedMixId}))
    if (!session.isNewestLoadingSession(id)) {
      trace(`@@@Discarding playlist: ${id}`)
      return false
    }
    trace('@@@Playlist Loading Complete')
    return true
  }

// ---- The track

/** Loads the episode into the player. Rejects when there is nothing to play; does nothing once a newer load has started. */
const loadEpisode =
  ({loadingSessionID, ...options}: TrackOptions & {loadingSessionID: string}): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const {id} = options.episode
    const isStale = () => !session.isNewestLoadingSession(loadingSessionID)
    const isAtmosTrack = await choosesAtmos(getState(), options.episode)
    if (isStale()) return
    trace(`setIsAtmosTrack: ${isAtmosTrack}`)
    if (isAtmosTrack !== getState().audioPlayer.isAtmosTrack) dispatch(setIsAtmosTrack({isAtmosTrack}))
    dispatch(setPentheraDisableAutoAnalytics(true))

    const media = await chooseMedia(getState(), options)
    if (isStale()) return
    if (!media) {
      const message = `No media or mediaPlus value for episode id: ${id}`
      error(message)
      throw new Error(message)
    }
    dispatch({type: AUDIOPLAYER_SET_CURRENT_SOURCE_URL, payload: {currentSourceUrl: media.url}})
    dispatch(setMediaTypePlaying({mediaTypePlaying: media.mediaType}))
    trace(`Start loading episode: ${id}`)

    const track = await adapter.createTrack(await describeTrack(getState(), media, options))
    if (isStale()) return
    trace(`Adding track to player: id: ${track.id} url: ${track.url}, ${track.sources[0]?.type}`)
    // `onLoad` starts playback once the user's position is known.
    const loadTrack = () => {
      if (!isStale()) adapter.load({track, autoPlayOnLoad: getState().audioPlayer.autoPlayOnLoad})
    }
    // Active downloads pause first: they would take the bandwidth that the stream needs to start.
    const waitsForDownloads = getState().downloads.shouldPauseDownloadsBeforeLoadingTrack && !isStoredMedia(media.url)
    if (waitsForDownloads) void timer.wait(TIME_TO_DELAY_TRACK_LOAD_IF_DOWNLOADING).then(loadTrack)
    else loadTrack()
  }

/** Called when the track's duration is known: seeks to where the user left off, then starts playback on the current device. */
export const onLoad =
  (loadMedia: (media: LoadedMedia) => void): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const {currentEpisode, fromTransition, duration} = getState().audioPlayer
    if (!currentEpisode) return
    const isStale = () => getState().audioPlayer.currentEpisode !== currentEpisode
    const label = currentEpisode.id || 'Missing ID!'
    trace(`onLoad id: ${label}`)
    trace(`onLoad - duration: ${duration}`)

    const settled = await getStartPlace(currentEpisode)
    if (isStale()) return
    const startTime = await dispatch(restorePosition(settled))
    if (isStale()) return
    if (getState().episodeList.completedEpisodes[currentEpisode.id]) dispatch(removeCompletedEpisode(currentEpisode))
    dispatch(setLoadingTrack({loading: false}))
    // The next play of this episode may warn about restricted battery usage.
    if (phone.os === 'android' && !fromTransition && !settled.isReload) dispatch(setRestrictedBatteryEpisodeID({restrictedBatteryWarningEpisodeID: label}))
    // Read again: the user may have pressed play or connected a receiver since loading started.
    const {autoPlayOnLoad} = getState().audioPlayer
    trace(`onLoad - autoPlayOnLoad: ${autoPlayOnLoad}`)
    dispatch(setLoadingFlowUIState(LOADING_FLOW_UI_STATE_READY))
    if (!autoPlayOnLoad || getState().chromecast.connected) await adapter.pause()
    loadMedia({fromAutoplay: true, autoplay: autoPlayOnLoad, startTime})
    trace(`Finished onLoad actions for episode: ${label}`)
  }

onSignOut({
  name: 'player',
  // The server keeps the position for this user, so nothing is stored on the device.
  save: dispatch => dispatch(saveBookmark({shouldSaveMostRecentHistory: false})),
  end: dispatch => dispatch(reset()),
  // Again, since the user may have opened another episode during the sign-out.
  forget: dispatch => dispatch(reset()),
})
