import {logAndSetSessionProperty, OFFLINE_MODAL_SESSION_PROPERTIES, trace, warn} from '#/core/logger/logger'
import {EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {queryEpisode} from '#/data/api/episodes'
import {withFallback} from '#/data/api/failures'
import {isEpisodeExclusive} from '#/data/content/media'
import type {PlayerEpisode} from '#/data/content/records'
import {showNotice} from '#/data/modal/notices'
import {deleteSearchHistoryById} from '#/data/search/searchHistory'
import type {AppThunk} from '#/data/store/rootReducer'
import {isCurrentEpisode, isDownloaded, isLocked, isOffline, isOnline, isPaused, isPhonePlaying, isPlus} from '#/data/store/selectors'
import {contentNotAvailableAlert} from '#/design/alerts'
import {showPlusOnlyToast} from '#/design/toasts/showToast'
import {setPlayerVisibility} from '#/navigation/playerVisibility'
import {phone} from '#/platform/phone/phone'
import {timer} from '#/platform/timer/timer'
import {awaitDownloads, deleteEpisode, pauseEngine, resumeEngine} from '#/playback/downloads/commands'
import {getDownloadedEpisodeById} from '#/playback/downloads/fileStore'
import {preventAutoplay} from './commands'
import {type EpisodeToLoad, setCurrentEpisode} from './loading'
import {endOpenings, startOpening, watchPause} from './loadingSession'
import {media} from './media'

// Opens episodes, with or without showing the player.

/** Where the episode was opened from, which decides what plays after it. */
type Origin = Pick<EpisodeToLoad, 'includeQueryID' | 'isCuratedMix' | 'curatedMixId' | 'isFromDownloads'>

/** Whether to show the full-screen player. */
type View = {raisesPlayer: boolean}

// ---- Called from anywhere

/** Plays an episode on the phone or the connected receiver without leaving the current screen. Tells the user when it cannot be played. */
export const playEpisode = (opening: Origin & {episodeID: string}): AppThunk<Promise<void>> => openEpisodeId({...opening, raisesPlayer: false})

/** Plays an episode and shows the player. */
export const navigateToPlayerWithEpisodeId = (opening: Origin & {episodeID: string}): AppThunk<Promise<void>> => openEpisodeId({...opening, raisesPlayer: true})

const openEpisodeId =
  ({episodeID, raisesPlayer, ...origin}: Origin & View & {episodeID: string}): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const isLatestPress = startOpening()
    const isPaused = watchPause()
    if (isCurrentEpisode(getState(), episodeID)) return dispatch(resumeCurrent({raisesPlayer}))
    await dispatch(awaitDownloads())
    // Right after the start it is not known yet whether there is a network.
    const canFetch = !isOffline(getState())
    const download = getDownloadedEpisodeById(episodeID, getState().downloads.downloadedEpisodes)
    // `null`: the episode no longer exists. `undefined`: the request failed.
    const fetched = canFetch && !download ? await withFallback('fetchEpisode', undefined, () => queryEpisode({episodeID})) : undefined
    if (!isLatestPress()) return
    const episode = download ?? fetched
    if (episode) {
      void dispatch(open({...origin, raisesPlayer, episode, isFresh: !download, autoPlayOnLoad: !isPaused()}))
      return
    }
    warn('AudioPlayerActions navigateToPlayerWithEpisodeId unable to retrieve episode')
    if (isOnline(getState())) {
      contentNotAvailableAlert(() => {
        if (fetched === undefined) return
        void dispatch(deleteSearchHistoryById(episodeID))
        void dispatch(deleteEpisode({episodeId: episodeID}))
      })
      return
    }
    dispatch(explainOffline(openEpisodeId({episodeID, raisesPlayer, ...origin})))
  }

const explainOffline =
  (retry: AppThunk<Promise<void>>): AppThunk =>
  dispatch => {
    dispatch(showNotice('offline', {retryAction: () => void dispatch(retry)}))
    logAndSetSessionProperty(OFFLINE_MODAL_SESSION_PROPERTIES.DISPLAYED, {screen: 'player'})
    trackEvent(EVENTS.MODAL_OFFLINE_DISPLAYED, {screen: 'player'})
  }

/** Same as above, for callers that already have the episode. */
export const navigateToPlayerWithEpisode =
  (opening: Origin & {episode: PlayerEpisode}): AppThunk<Promise<void>> =>
  async dispatch => {
    startOpening()
    await dispatch(open({...opening, raisesPlayer: true}))
  }

/** Opens an episode from the downloads list without waiting for the server: the position from other devices is fetched while the file loads. */
export const navigateToPlayerWithDownloadedEpisode = ({episode}: {episode: PlayerEpisode}) => navigateToPlayerWithEpisode({episode, isFromDownloads: true})

/** For an episode that is already in the player. */
const resumeCurrent =
  ({raisesPlayer}: View): AppThunk<Promise<void>> =>
  async dispatch => {
    if (raisesPlayer) dispatch(setPlayerVisibility(true))
    await dispatch(media()).play()
  }

/** Downloads resume after this time even if the episode fails, or is paused before it starts. */
const MAX_DOWNLOAD_PAUSE_MS = 30_000

/** On iOS downloads pause so that the episode starts faster; they resume once it plays. */
const pauseDownloads = (): AppThunk => (dispatch, getState) => {
  if (phone.os !== 'ios' || !getState().downloads.shouldPauseDownloadsBeforeLoadingTrack) return
  dispatch(pauseEngine())
  timer.setTimeout(() => dispatch(resumeEngine()), MAX_DOWNLOAD_PAUSE_MS)
}

const open =
  ({
    episode,
    raisesPlayer,
    ...opening
  }: Origin & View & Pick<EpisodeToLoad, 'isFresh' | 'autoPlayOnLoad'> & {episode: PlayerEpisode}): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (isCurrentEpisode(getState(), episode.id)) return dispatch(resumeCurrent({raisesPlayer}))
    if (isLocked(getState(), episode)) {
      showPlusOnlyToast()
      return
    }
    if (getState().netInfo.isOffline && !isDownloaded(getState(), episode.id)) {
      dispatch(explainOffline(open({episode, raisesPlayer, ...opening})))
      return
    }
    trace('navigateToPlayerWithEpisode setCurrentEpisode')
    dispatch(pauseDownloads())
    if (raisesPlayer) dispatch(setPlayerVisibility(true))
    // Without the plus tier, a plus episode can only be a download, and only downloads may follow it.
    const isFromDownloads = opening.isFromDownloads || (!isPlus(getState()) && isEpisodeExclusive({episode}))
    await dispatch(setCurrentEpisode({autoPlayOnLoad: true, ...opening, isFromDownloads, episode, resetScreenMode: true}))
  }

/** Call before playing a trailer or video: pauses playback, and keeps a loading episode from autoplaying. */
export const pauseForVideo = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  endOpenings()
  const state = getState()
  if (isPaused(state) && !isPhonePlaying(state)) dispatch(preventAutoplay())
  else await dispatch(media()).pause()
}
