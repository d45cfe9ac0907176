import {error, errorText, trace, warn} from '#/core/logger/logger'
import {LOADING_FLOW_UI_STATE_LOADING, LOADING_FLOW_UI_STATE_READY} from '#/core/names/player'
import {isEpisodeExclusive} from '#/data/content/media'
import type {PlayerEpisode} from '#/data/content/records'
import type {AsyncAction} from '#/data/store/rootReducer'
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
  setPlayheadStartPosition,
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
import {pause, setPentheraDisableAutoAnalytics, stopProgressTimer} from './commands'
import type {LoadedMedia} from './contexts'
import {findEpisode} from './findEpisode'
import * as session from './loadingSession'
import {putPlayerInRecoverableErrorState, setLoadingFlowUIState, showPlaybackErrorAlert} from './playerState'
import {saveBookmark} from './progress/bookmarks'
import {takeUp} from './progress/listening'
import {getSettledPlace, keepPlace, settlePlace} from './progress/place'
import {playlistProgramInit, takeFromQueue} from './queue'
import {chooseMedia, choosesAtmos, describeTrack, type TrackOptions} from './track'

export type EpisodeToLoad = {
  /** Loads the episode of this id when no record is given. */
  episodeID?: string | null
  episode?: PlayerEpisode | null
  autoPlayOnLoad?: boolean
  /** The record has just come from the server, the listener's place in it included. */
  isFresh?: boolean
  isFromDownloads?: boolean
  /** False when the queue moves on by itself. */
  startLoadNewTrack?: boolean
  showError?: boolean
  fromTransition?: boolean
  includeQueryID?: PlayerEpisode['includeQueryID']
  atmosDisabledForSession?: boolean
  /** Drops the listener's choice between audio and video. */
  resetScreenMode?: boolean
  audioOnly?: boolean
  ignoreDownloadedEpisodes?: boolean
  /** It is the current episode, loaded again: it goes on to the second where it was. */
  keepsPlace?: boolean
  isCuratedMix?: boolean
  curatedMixId?: string | null
}

// ---- From an id or a record to a playing episode

/**
 * The one way for an episode to become the current one. True once it is loaded and its queue built; false when nothing
 * came of it or a newer load took over; null for a record without an id.
 */
export const setCurrentEpisode =
  (options: EpisodeToLoad): AsyncAction<Promise<boolean | null>> =>
  async dispatch => {
    const {episodeID = null, episode, startLoadNewTrack = true} = options
    const isPaused = session.watchPause()
    dispatch(setLoadingFlowUIState(LOADING_FLOW_UI_STATE_LOADING))
    dispatch(followConnectivity())

    const id = session.beginLoadingSession(episode?.id ?? episodeID)
    trace(`---setCurrentEpisode--- id: ${episode?.id ?? episodeID}`)
    dispatch(session.cancelPlayback())
    if (startLoadNewTrack) dispatch(setDontShowErrorInTransition(false))
    dispatch(setRetryOnPlay(false))
    dispatch(session.setLoadingFlow({loading: true, loadingSessionID: id}))
    dispatch(setInTransition({inTransition: false}))
    try {
      return (await dispatch(findAndStoreEpisode(options, id, isPaused))) && (await dispatch(loadStoredEpisode({...options, startLoadNewTrack}, id)))
    } finally {
      dispatch(session.setLoadingFlow({loading: false, loadingSessionID: id}))
    }
  }

const leaveCurrentEpisode = (): AsyncAction<void> => (dispatch, getState) => {
  const {currentEpisode, markAsDone} = getState().audioPlayer
  // An episode that was skipped as done has been saved as complete already.
  if (markAsDone) dispatch({type: AUDIOPLAYER_SET_MARK_AS_DONE, payload: {markAsDone: false}})
  else if (currentEpisode) {
    void dispatch(saveBookmark({episodeOverride: currentEpisode, playerDuration: adapter.getDuration(), playerPosition: adapter.getProgress()}))
  }
}

const followConnectivity = (): AsyncAction<void> => (dispatch, getState) => {
  const offlineMode = isOffline(getState())
  if (offlineMode === getState().audioPlayer.offlineMode) return
  trace(`setOfflineMode to ${offlineMode}`)
  dispatch(setOfflineMode(offlineMode))
}

const findAndStoreEpisode =
  (options: EpisodeToLoad, id: string, isPaused: () => boolean): AsyncAction<Promise<boolean>> =>
  async (dispatch, getState) => {
    const {episodeID, isFromDownloads = false, isFresh = !options.episode} = options
    const {audioPlayer, downloads} = getState()
    const download = episodeID ? getDownloadedEpisodeById(episodeID, downloads.downloadedEpisodes) : null
    const atHand = download ?? (isCurrentEpisode(getState(), episodeID) ? audioPlayer.currentEpisode : null)
    const episode = options.episode ?? (episodeID ? await findEpisode(episodeID, audioPlayer.offlineMode, atHand) : null)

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
    const keep = options.keepsPlace ? dispatch(keepPlace()) : null
    // From here on nothing of the former episode may sound, be saved or report its duration.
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
    else dispatch(settlePlace(stored, isFresh))
    return true
  }

/** The episode is not for this listener. Whatever played goes on. */
const refuse = (): AsyncAction<Promise<false>> => async (dispatch, getState) => {
  const {currentEpisode, waitingForMetadata} = getState().audioPlayer
  if (!currentEpisode || waitingForMetadata) return dispatch(giveUp())
  dispatch(keepEpisode())
  return false
}

/** Nothing was found to load. The former episode can still be played; without one an empty player has no button to leave it. */
const giveUp = (): AsyncAction<Promise<false>> => async (dispatch, getState) => {
  if (getState().audioPlayer.currentEpisode) {
    await dispatch(pause()).catch(failure => trace(`setCurrentEpisode -> pause: ${errorText(failure)}`))
    dispatch(putPlayerInRecoverableErrorState())
  } else dispatch(setPlayerVisibility(false))
  return false
}

const loadStoredEpisode =
  (options: EpisodeToLoad, id: string): AsyncAction<Promise<boolean | null>> =>
  async (dispatch, getState) => {
    const {audioOnly, isFromDownloads, includeQueryID, isCuratedMix = false, curatedMixId = null} = options
    const {currentEpisode: episode} = getState().audioPlayer
    if (options.startLoadNewTrack) await dispatch(playlistProgramInit())
    else if (episode) dispatch(takeFromQueue(episode.id))
    if (!episode?.id) {
      trace(`Returning because: id: ${episode?.id}`)
      return null
    }
    // Whoever loads the episode again, even before its queue is built, looks here for its mix.
    if (isCuratedMix) dispatch(setPlaylistType({playlistType: 'CURATEDMIX', curatedMixId}))
    await dispatch(awaitDownloads())
    const downloadedEpisodes = options.ignoreDownloadedEpisodes ? [] : getState().downloads.downloadedEpisodes
    try {
      await dispatch(loadEpisode({episode, downloadedEpisodes, audioOnly, loadingSessionID: id}))
    } catch (failure) {
      if (!session.isNewestLoadingSession(id)) return false
      warn('AudioPlayer setEpisodeToPlayer', {error: errorText(failure)})
      dispatch(showPlaybackErrorAlert())
      return false
    }
    const seriesID = episode.series?.id ?? episode.seriesID
    await dispatch(playlistProgramInit({currentEpisode: episode, seriesID, isFromDownloads, loadingSessionID: id, includeQueryID, isCuratedMix, curatedMixId}))
    if (!session.isNewestLoadingSession(id)) {
      trace(`@@@Discarding playlist: ${id}`)
      return false
    }
    return true
  }

// ---- The track

/** Hands the episode to the player. Rejects when there is nothing to play; a load that is no longer the newest just ends. */
export const loadEpisode =
  ({loadingSessionID, ...options}: TrackOptions & {loadingSessionID: string}): AsyncAction =>
  async (dispatch, getState) => {
    const {id} = options.episode
    const isStale = () => !session.isNewestLoadingSession(loadingSessionID)
    const isAtmosTrack = await choosesAtmos(getState(), options.episode)
    if (isStale()) return
    trace(`setIsAtmosTrack: ${isAtmosTrack}`)
    dispatch(setIsAtmosTrack({isAtmosTrack}))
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
    const handOver = () => {
      // It starts once the listener's place is known: until then it would play the beginning.
      if (!isStale()) adapter.load({track, autoPlayOnLoad: false})
    }
    // A running download takes the bandwidth that the first seconds of a stream need.
    const makesWay = getState().downloads.shouldPauseDownloadsBeforeLoadingTrack && !isStoredMedia(media.url)
    if (makesWay) void timer.wait(TIME_TO_DELAY_TRACK_LOAD_IF_DOWNLOADING).then(handOver)
    else handOver()
  }

/** The player knows the track's duration: takes the episode up where the listener left it, and lets the current device play. */
export const onLoad =
  (loadMedia?: (media: LoadedMedia) => void): AsyncAction =>
  async (dispatch, getState) => {
    const {currentEpisode, fromTransition, duration} = getState().audioPlayer
    if (!currentEpisode) return
    const hasBeenReplaced = () => getState().audioPlayer.currentEpisode !== currentEpisode
    const label = currentEpisode.id || 'Missing ID!'
    trace(`onLoad id: ${label}`)
    trace(`onLoad - duration: ${duration}`)

    const settled = await getSettledPlace(currentEpisode)
    if (hasBeenReplaced()) return
    const startTime = await dispatch(takeUp(settled))
    if (hasBeenReplaced()) return
    dispatch(setPlayheadStartPosition(startTime))
    dispatch(removeCompletedEpisode(currentEpisode))
    dispatch(setLoadingTrack({loading: false}))
    // The next play of this episode explains a restricted battery, if there is one.
    if (phone.os === 'android' && !fromTransition && !settled.isKept) dispatch(setRestrictedBatteryEpisodeID({restrictedBatteryWarningEpisodeID: label}))
    // The listener may have pressed play, or connected a receiver, since the load began.
    const {autoPlayOnLoad} = getState().audioPlayer
    trace(`onLoad - autoPlayOnLoad: ${autoPlayOnLoad}`)
    dispatch(setLoadingFlowUIState(LOADING_FLOW_UI_STATE_READY))
    loadMedia?.({fromAutoplay: true, autoplay: autoPlayOnLoad, startTime})
    trace(`Finished onLoad actions for episode: ${label}`)
  }
