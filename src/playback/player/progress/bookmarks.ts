import {EVENTS} from '#/core/analytics/events'
import {debug, errorText, trace, warn} from '#/core/logger/logger'
import {SLEEP_TIMER_OFF, TRACK_PLAYER_UI_STATE_PAUSED} from '#/core/names/player'
import {MOST_RECENT_HISTORY_KEY} from '#/core/storage/keys'
import {setAsyncStorageItem} from '#/core/storage/storage'
import {COMPLETE_PERCENTAGE} from '#/data/content/progress'
import type {DownloadMetadataRecord, Episode, PlayerEpisode} from '#/data/content/records'
import {whenListenerLeaves} from '#/data/session/leaving'
import {addEntryToCuratedMixStorage, removeEntryFromCuratedMixStorage} from '#/data/store/actions/curatedMixStorage'
import {setCompleteEpisode, setEpisodes} from '#/data/store/actions/episodeList'
import type {AppDispatch, AsyncAction, RootState} from '#/data/store/rootReducer'
import {AUDIOPLAYER_SET_LAST_SAVED_BOOKMARK_TIME, AUDIOPLAYER_START_PROGRESS_TIMER} from '#/data/store/slices/audioPlayer'
import {setEpisodeDataForCarplayRefetch} from '#/data/store/slices/carplay'
import {updateEpisodeDownloadData} from '#/data/store/slices/downloads'
import {removeCompletedEpisode} from '#/data/store/slices/episodeList'
import type {CuratedMixStorage} from '#/data/store/slices/listeningHistory'
import type {PlaylistType} from '#/data/store/slices/playlist'
import {timer} from '#/platform/timer/timer'
import {getDownloadedEpisodeById, updateEpisodeData} from '#/playback/downloads/fileStore'
import * as adapter from '../adapter'
import {hasSleepTimerExpired, roundProgress} from '../calculations'
import {pause, reset, stopProgressTimer} from '../commands'
import {trackAnalytics} from '../playerAnalytics'
import {setSleepTimer} from '../playerState'
import {saveProgress} from './historyQueue'

// ---- Storing one figure

/** The last save on this device, from which the next start goes on. */
export type MostRecentHistory = {
  episodeID: string
  historyEpisodeID: string | null
  percentageCompleted: number
  playlistType?: PlaylistType
  curatedMixId?: string | null
  /** ISO 8601. */
  updatedAt: string
}

type Bookmark = {
  /** Seconds; 0 when unknown. */
  duration: number
  episodeID: string
  historyEpisodeID?: string | null
  /** 0 to 100. */
  percentageCompleted: number
  seriesID?: string | null
  isForegrounded: boolean
  currentEpisode?: Episode | null
  dispatch: AppDispatch
  shouldSaveMostRecentHistory?: boolean
  isConnectedAndInternetReachable: boolean | null
  isForcedOffline?: boolean
  playlistType?: PlaylistType
  curatedMixId?: string | null
  curatedMixStorage?: CuratedMixStorage
}

/** Notes a figure wherever the application keeps one, and sends it or has it wait. Completes once a request has ended, and never rejects. */
export async function storeBookmark(bookmark: Bookmark): Promise<void> {
  const {duration, episodeID, seriesID, historyEpisodeID = null, currentEpisode, dispatch, isConnectedAndInternetReachable, isForegrounded} = bookmark
  const {shouldSaveMostRecentHistory = true, isForcedOffline = false, playlistType = 'NORMAL', curatedMixId = null, curatedMixStorage = {}} = bookmark
  const isComplete = bookmark.percentageCompleted >= COMPLETE_PERCENTAGE
  const percentageCompleted = isComplete && duration ? 100 : bookmark.percentageCompleted

  if (currentEpisode) {
    dispatch(setEpisodes({currentEpisode, percentageCompleted}))
    if (isComplete) dispatch(setCompleteEpisode(currentEpisode))
    else dispatch(removeCompletedEpisode(currentEpisode))
  }

  // Everything on the device comes before the request: by its end the listener may have signed out.
  if (shouldSaveMostRecentHistory) {
    const record: MostRecentHistory = {
      episodeID,
      historyEpisodeID,
      percentageCompleted,
      playlistType,
      curatedMixId,
      updatedAt: new Date().toISOString(),
    }
    void setAsyncStorageItem(MOST_RECENT_HISTORY_KEY, record)
  }
  if (percentageCompleted === 100 || playlistType !== 'CURATEDMIX' || !curatedMixId) dispatch(removeEntryFromCuratedMixStorage({episodeID}))
  else if (curatedMixStorage[episodeID]?.id !== curatedMixId) dispatch(addEntryToCuratedMixStorage({episodeID, curatedMixId}))
  void updateEpisodeData({id: episodeID, updater: record => withProgress(record, percentageCompleted)})

  const sendNow = Boolean(isConnectedAndInternetReachable) && isForegrounded && !isForcedOffline
  if (!sendNow) debug(`User ${isConnectedAndInternetReachable ? 'backgrounded' : 'offline'} - Saving listening history to async storage ${episodeID}`)
  return saveProgress(episodeID, {percentageCompleted, seriesID, historyEpisodeID}, {sendNow})
}

/** The record of a download, with its first listening-history entry at the figure. */
function withProgress(record: DownloadMetadataRecord, percentageCompleted: number): DownloadMetadataRecord {
  const {listeningHistory} = record.episode
  const [latest, ...older] = listeningHistory?.items ?? []
  return {...record, episode: {...record.episode, listeningHistory: {...listeningHistory, items: [{...latest, percentageCompleted}, ...older]}}}
}

// ---- Saving where the player stands

type SaveOptions = {
  percentageOverride?: number | null
  /** Asks the player, which knows more than the store while the application is in the background. */
  usePlayerInProgress?: boolean
  shouldSaveMostRecentHistory?: boolean
  /** The episode to save, when it is no longer the one that plays; with the player's figures of that moment, in seconds. */
  episodeOverride?: PlayerEpisode | null
  playerDuration?: number | null
  playerPosition?: number | null
}

const percentageOf = (position?: number | null, duration?: number | null) => ((position ?? 0) / (duration || Number.NaN)) * 100 || 0

/** The first source that knows a figure above 0. */
function chooseProgress({audioPlayer, chromecast}: RootState, options: SaveOptions): number {
  const {percentageOverride, usePlayerInProgress, episodeOverride, playerDuration, playerPosition} = options
  if (percentageOverride) return percentageOverride
  if (chromecast.connected) return audioPlayer.percentageCompleted
  if (audioPlayer.appState !== 'background' && !usePlayerInProgress) {
    return (episodeOverride && percentageOf(playerPosition, playerDuration)) || audioPlayer.percentageCompleted
  }
  try {
    const heard = percentageOf(playerPosition || adapter.getProgress(), playerDuration || adapter.getDuration())
    return heard || audioPlayer.percentageCompleted
  } catch (failure) {
    warn('Error getting TrackPlayer Duration or Position', {error: errorText(failure)})
    return audioPlayer.percentageCompleted
  }
}

/** Saves how far the current episode has been heard. Never rejects. */
export const saveBookmark =
  (options: SaveOptions = {}): AsyncAction =>
  async (dispatch, getState) => {
    const state = getState()
    const {audioPlayer, downloads, netInfo, playlist, listeningHistory} = state
    const {duration} = audioPlayer
    if (!duration && !options.playerDuration) return trace(`saveBookmark: invalid duration ${duration}`)
    // Until the saved position is restored, the player stands at the start of the episode, or still in the former one.
    const isRestored = audioPlayer.playheadStartPosition != null
    if (!isRestored && !options.percentageOverride) return trace('saveBookmark: the episode has not been taken up yet')

    const episode = options.episodeOverride ?? audioPlayer.currentEpisode
    const percentageCompleted = roundProgress(chooseProgress(state, options))
    if (!episode?.id) return

    if (getDownloadedEpisodeById(episode.id, downloads.downloadedEpisodes)) {
      trace(`Updating Episode Download Data ${episode.id} is ${percentageCompleted}%`)
      dispatch(updateEpisodeDownloadData(episode, percentageCompleted))
    }
    if (percentageCompleted <= 0) return

    dispatch({type: AUDIOPLAYER_SET_LAST_SAVED_BOOKMARK_TIME, payload: {lastSavedBookmarkTime: Date.now()}})
    if (!audioPlayer.paused) dispatch(trackAnalytics(EVENTS.PLAYER_PLAYING))
    const seriesID = episode.series?.id ?? episode.seriesID
    await storeBookmark({
      duration,
      episodeID: episode.id,
      historyEpisodeID: episode.historyEpisodeId,
      seriesID,
      percentageCompleted,
      currentEpisode: episode,
      isForegrounded: audioPlayer.appState !== 'background',
      shouldSaveMostRecentHistory: options.shouldSaveMostRecentHistory,
      dispatch,
      isConnectedAndInternetReachable: netInfo.isConnectedAndInternetReachable,
      isForcedOffline: netInfo.isForcedOffline,
      playlistType: playlist.playlistType,
      curatedMixId: playlist.curatedMixId,
      curatedMixStorage: listeningHistory.curatedMixStorage,
    })
    dispatch(setEpisodeDataForCarplayRefetch({episodeID: episode.id, seriesID, percentageCompleted}))
  }

// ---- While the player plays

const TICK_MS = 1000

type Tick = {currentEpisode?: PlayerEpisode | null; saveProgressInterval: number}

/** Once a second: the sleep timer, and a save when the last one is older than the interval. */
const tick =
  ({episodeHasChanged, saveProgressInterval}: {episodeHasChanged: boolean; saveProgressInterval: number}): AsyncAction =>
  async (dispatch, getState) => {
    if (hasSleepTimerExpired(getState().audioPlayer.sleepTimerExpiration)) {
      debug('Sleep timer expired')
      await dispatch(pause()).catch(failure => warn(`startProgressTimer -> pause: ${errorText(failure)}`))
      dispatch(setSleepTimer(SLEEP_TIMER_OFF))
    }
    if (episodeHasChanged) {
      trace('Stopping BackgroundTimer')
      timer.stopService()
    }
    const {lastSavedBookmarkTime, shouldRetryOnPlay, trackPlayerUIState} = getState().audioPlayer
    if (shouldRetryOnPlay && trackPlayerUIState === TRACK_PLAYER_UI_STATE_PAUSED) {
      // The stream broke off, which comes without a pause.
      void dispatch(saveBookmark())
      dispatch(stopProgressTimer())
    } else if (Date.now() - (lastSavedBookmarkTime ?? 0) > saveProgressInterval) void dispatch(saveBookmark({usePlayerInProgress: true}))
  }

export const startProgressTimer =
  ({currentEpisode, saveProgressInterval}: Tick): AsyncAction<void> =>
  (dispatch, getState) => {
    const {audioPlayer, chromecast} = getState()
    if (audioPlayer.progressTimer !== null || chromecast.connected || !audioPlayer.currentEpisode?.id) return
    const episodeHasChanged = audioPlayer.currentEpisode.id !== currentEpisode?.id
    const runTick = () => void dispatch(tick({episodeHasChanged, saveProgressInterval}))
    runTick()
    trace(`Starting new progress timer, id: ${timer.idCounter}`)
    const progressTimer = timer.setInterval(runTick, TICK_MS)
    dispatch({type: AUDIOPLAYER_SET_LAST_SAVED_BOOKMARK_TIME, payload: {lastSavedBookmarkTime: Date.now()}})
    dispatch({type: AUDIOPLAYER_START_PROGRESS_TIMER, payload: {progressTimer}})
  }

// ---- When the listener leaves

const saveWhatPlays = (): AsyncAction => async (dispatch, getState) => {
  // The place is kept for its listener only, so the device gets no trace of it.
  if (!getState().audioPlayer.paused) await dispatch(saveBookmark({shouldSaveMostRecentHistory: false}))
}

whenListenerLeaves({name: 'player', save: dispatch => dispatch(saveWhatPlays()), end: dispatch => Promise.all([dispatch(reset()), adapter.clearSource()])})
