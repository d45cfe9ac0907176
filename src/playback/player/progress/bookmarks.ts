import {debug, errorText, trace, warn} from '#/core/logger/logger'
import {MOST_RECENT_HISTORY_KEY} from '#/core/storage/keys'
import {setAsyncStorageItem} from '#/core/storage/storage'
import {isKidsMode} from '#/data/content/appMode'
import {COMPLETE_PERCENTAGE, getHistoryID, type Place, timeOf, withHistory} from '#/data/content/progress'
import type {Episode, PlayerEpisode} from '#/data/content/records'
import {getUserIdSilently, watchSignOut} from '#/data/session/currentUser'
import {addEntryToCuratedMixStorage, removeEntryFromCuratedMixStorage} from '#/data/store/actions/curatedMixStorage'
import {setCompleteEpisode, setEpisodes} from '#/data/store/actions/episodeList'
import type {AppThunk, RootState} from '#/data/store/rootReducer'
import {isDownloaded, isOnline} from '#/data/store/selectors'
import {AUDIOPLAYER_SET_LAST_SAVED_BOOKMARK_TIME} from '#/data/store/slices/audioPlayer'
import {setEpisodeDataForCarplayRefetch} from '#/data/store/slices/carplay'
import {updateEpisodeDownloadData} from '#/data/store/slices/downloads'
import {removeCompletedEpisode} from '#/data/store/slices/episodeList'
import type {PlaylistType} from '#/data/store/slices/playlist'
import {serverDate, steadyNow} from '#/platform/clock/clock'
import {updateEpisodeData} from '#/playback/downloads/fileStore'
import * as adapter from '../adapter'
import {roundProgress} from '../calculations'
import {saveProgress} from './historyQueue'
import {noteLastSave} from './lastSave'
import {chooseBase, getBase, getSaveDate, noteSaved} from './saveRules'

// ---- Saving a percentage

/** The last position saved on this device; the next app start resumes from it. */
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
  currentEpisode: Episode & Pick<PlayerEpisode, 'historyEpisodeId'>
  /** 0 to 100. */
  percentageCompleted: number
  /** When the user reached this percentage; defaults to now. Null counts as older than any date. */
  updatedAt?: string | null
  /** Another device may have a newer position, so this one is not sent yet. */
  isProvisional?: boolean
  /** Where playback continued from, if `isProvisional`. */
  base?: Place | null
  /** Seconds; 0 when unknown. */
  duration?: number | null
  shouldSaveMostRecentHistory?: boolean
  /** The queue that the episode was played from. */
  playlistType?: PlaylistType
  curatedMixId?: string | null
}

/** Saves the percentage to the store, the device and the server, or queues it. Resolves when the request ends; never rejects. */
export const storeBookmark =
  ({
    currentEpisode: episode,
    duration = 0,
    updatedAt = serverDate(),
    isProvisional = false,
    base,
    shouldSaveMostRecentHistory = true,
    playlistType = 'NORMAL',
    curatedMixId = null,
    ...progress
  }: Bookmark): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const {id: episodeID, historyEpisodeId: historyEpisodeID = null} = episode
    const isComplete = progress.percentageCompleted >= COMPLETE_PERCENTAGE
    const percentageCompleted = isComplete && duration ? 100 : progress.percentageCompleted

    dispatch(noteLastSave(episodeID, {percentageCompleted, updatedAt}, isProvisional))
    dispatch(setEpisodes({currentEpisode: episode, percentageCompleted, updatedAt}))
    if (isComplete) dispatch(setCompleteEpisode(episode))
    else if (getState().episodeList.completedEpisodes[episodeID]) dispatch(removeCompletedEpisode(episode))

    // Write everything on the device before sending the request: the user may sign out while it is pending.
    if (shouldSaveMostRecentHistory) {
      const record: MostRecentHistory = {episodeID, historyEpisodeID, percentageCompleted, playlistType, curatedMixId, updatedAt: updatedAt ?? ''}
      void setAsyncStorageItem(MOST_RECENT_HISTORY_KEY, record)
    }
    const mixID = playlistType === 'CURATEDMIX' && percentageCompleted < 100 ? curatedMixId : null
    void dispatch(mixID ? addEntryToCuratedMixStorage({episodeID, curatedMixId: mixID}) : removeEntryFromCuratedMixStorage({episodeID}))
    const entry = {id: getHistoryID(getUserIdSilently(), episodeID), episodeID, percentageCompleted, updatedAt}
    void updateEpisodeData({id: episodeID, updater: record => ({...record, episode: withHistory(record.episode, entry)})})

    // Sent in the background too: the user may continue on another device at any time.
    const sendNow = !isProvisional && isOnline(getState())
    if (!sendNow) debug(`User ${isProvisional ? 'may be ahead elsewhere' : 'offline'} - Saving listening history to async storage ${episodeID}`)
    const seriesID = episode.series?.id ?? episode.seriesID
    // The server may date the base later than this device, but it is not another device's.
    const former = base ? [{percentageCompleted: base.percentageCompleted, sentAt: timeOf(base)}] : undefined
    const hasSignedOut = watchSignOut()
    await saveProgress(episodeID, {percentageCompleted, seriesID, historyEpisodeID, updatedAt, former}, {sendNow})
    if (!hasSignedOut()) dispatch(setEpisodeDataForCarplayRefetch({episodeID, seriesID, percentageCompleted}))
  }

/** Stores an episode of which nothing has been played yet, so that the next app start shows it. */
export const storeForNextStart =
  ({id, historyEpisodeId = null}: PlayerEpisode): AppThunk<Promise<void>> =>
  async (_dispatch, getState) => {
    const {audioPlayer, playlist} = getState()
    const {playlistType, curatedMixId} = playlist
    const place = {percentageCompleted: audioPlayer.percentageCompleted, updatedAt: getBase()?.updatedAt ?? ''}
    const record: MostRecentHistory = {episodeID: id, historyEpisodeID: historyEpisodeId, ...place, playlistType, curatedMixId}
    await setAsyncStorageItem(MOST_RECENT_HISTORY_KEY, record)
  }

// ---- Saving the player's current position

type SaveOptions = {
  /** The episode has ended, or the user has marked it as played. */
  isFinished?: boolean
  /** Reads the position from the player, which is more up to date than the store while the app is in the background. */
  usePlayerInProgress?: boolean
  /** Defaults to false in kids mode, so that the parent's own episode is restored at the next start. */
  shouldSaveMostRecentHistory?: boolean
}

function getPercentage({audioPlayer, chromecast, screen}: RootState, {isFinished, usePlayerInProgress}: SaveOptions): number {
  if (isFinished) return 100
  const {percentageCompleted} = audioPlayer
  if (chromecast.connected || !(usePlayerInProgress || screen.appState === 'background')) return percentageCompleted
  try {
    return (adapter.getProgress() / (adapter.getDuration() || Number.NaN)) * 100 || percentageCompleted
  } catch (failure) {
    warn('Error getting TrackPlayer Duration or Position', {error: errorText(failure)})
    return percentageCompleted
  }
}

/** Saves the user's progress in the current episode. A no-op if nothing has been played on this device since the last save. Never rejects. */
export const saveBookmark =
  (options: SaveOptions = {}): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const state = getState()
    const {audioPlayer, playlist} = state
    const {currentEpisode: episode, duration} = audioPlayer
    if (!duration) return trace(`saveBookmark: invalid duration ${duration}`)
    if (options.isFinished) chooseBase(100)
    const date = getSaveDate()
    if (!date) return trace('saveBookmark: nothing new to save')

    const percentageCompleted = roundProgress(getPercentage(state, options))
    if (!episode?.id) return
    noteSaved(percentageCompleted, date)

    if (isDownloaded(state, episode.id)) {
      trace(`Updating Episode Download Data ${episode.id} is ${percentageCompleted}%`)
      dispatch(updateEpisodeDownloadData(episode, {id: getHistoryID(getUserIdSilently(), episode.id), percentageCompleted, updatedAt: date.updatedAt}))
    }

    dispatch({type: AUDIOPLAYER_SET_LAST_SAVED_BOOKMARK_TIME, payload: {lastSavedBookmarkTime: steadyNow()}})
    const {playlistType, curatedMixId} = playlist
    const {shouldSaveMostRecentHistory = !isKidsMode(state.appMode)} = options
    await dispatch(storeBookmark({currentEpisode: episode, percentageCompleted, ...date, duration, shouldSaveMostRecentHistory, playlistType, curatedMixId}))
  }
