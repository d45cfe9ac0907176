import {error, trace} from '#/core/logger/logger'
import {LOADING_FLOW_UI_STATE_LOADING, SLEEP_TIMER_EPISODE_END, SLEEP_TIMER_OFF} from '#/core/names/player'
import {isKidsMode, suitsMode} from '#/data/content/appMode'
import {isEpisodeExclusive} from '#/data/content/media'
import type {PlayerEpisode} from '#/data/content/records'
import type {AppThunk} from '#/data/store/rootReducer'
import {isCurrentEpisode, isOffline, isPlayerScreen, isPlus} from '#/data/store/selectors'
import {setInTransition, setPercentageCompleted, setTrackEnded} from '#/data/store/slices/audioPlayer'
import {closePlayerSheets, setPlayerVisibility} from '#/navigation/playerVisibility'
import {deleteEpisode} from '#/playback/downloads/commands'
import {reset, stopProgressTimer} from './commands'
import {setCurrentEpisode} from './loading'
import {watchLoadingSessions} from './loadingSession'
import {setLoadingFlowUIState, setSleepTimer} from './playerState'
import {saveBookmark, storeForNextStart} from './progress/bookmarks'
import {updatePosition} from './progress/position'
import {getOfflinePlaylistEpisodes} from './queue'

type EndOfTrack = {
  downloadsDeletePlayedEpisodes?: boolean | null
  /** False when the user skipped the rest of the episode. */
  isFinished?: boolean
}

/** Turns off a sleep timer that is set to the end of the episode. Returns true if there was one. */
const endSleepTimerWithEpisode = (): AppThunk<boolean> => (dispatch, getState) => {
  const endsNow = getState().audioPlayer.sleepTimerValue === SLEEP_TIMER_EPISODE_END
  if (endsNow) dispatch(setSleepTimer(SLEEP_TIMER_OFF))
  return endsNow
}

const closePlayer = (): AppThunk<Promise<void>> => async dispatch => {
  dispatch(setInTransition({inTransition: false}))
  const resetting = dispatch(reset())
  dispatch(setPlayerVisibility(false))
  await resetting
}

/** The oldest download of the same show that is newer than the episode. */
const findNextDownload =
  (ended: PlayerEpisode): AppThunk<PlayerEpisode | undefined> =>
  (_dispatch, getState) => {
    const {appMode, downloads} = getState()
    const others = downloads.downloadedEpisodes.filter(
      ({episodeData: {episode}, isSoftDelete}) => episode.id !== ended.id && !isSoftDelete && suitsMode(appMode, episode.series),
    )
    const date = ended.releaseDatePlus || ended.releaseDate || ended.publishDatePlus || ended.publishDate || ''
    return getOfflinePlaylistEpisodes(others, ended.series?.id || ended.seriesID || '', date, 1)[0]
  }

/** Skips what has been deleted from the device, needs a subscription that has ended, or is not for kids mode, if that changed since the queue was built. */
const findNextInQueue = (): AppThunk<PlayerEpisode | undefined> => (_dispatch, getState) => {
  const {appMode, downloads, playlist} = getState()
  const queue = playlist.playlistEpisodes.filter(({series}) => suitsMode(appMode, series))
  if (playlist.playlistType !== 'DOWNLOADS') return queue.find(episode => isPlus(getState()) || !isEpisodeExclusive({episode}))
  const downloadedIDs = new Set(downloads.downloadedEpisodes.flatMap(({episodeData, isSoftDelete}) => (isSoftDelete ? [] : episodeData.episode.id)))
  return queue.find(({id}) => downloadedIDs.has(id))
}

/** Plays the first episode in the queue. */
export const onTransition =
  ({
    downloadsDeletePlayedEpisodes = false,
    playbackContinuous,
    downloadedEpisodesOnlyInPlaylist = false,
    isFinished = true,
    isPaused,
  }: EndOfTrack & {playbackContinuous: boolean; downloadedEpisodesOnlyInPlaylist?: boolean; isPaused: () => boolean}): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    trace(':::onTransition:::')
    // An episode that the user opens during an `await` takes precedence over the queue.
    const hasNewLoadStarted = watchLoadingSessions()
    dispatch(setLoadingFlowUIState(LOADING_FLOW_UI_STATE_LOADING))
    dispatch(stopProgressTimer())

    const {audioPlayer, playlist} = getState()
    const {currentEpisode: ended, atmosDisabledForSession, markAsDone} = audioPlayer
    if (!ended) return
    if (markAsDone) {
      dispatch(setPercentageCompleted({percentageCompleted: 100}))
      void dispatch(saveBookmark({isFinished: true}))
    } else if (isFinished) {
      // Like a choice of the user, the end of an episode replaces any position of another device.
      dispatch(updatePosition({currentTime: audioPlayer.position, by: 'choice'}))
    }
    if (downloadsDeletePlayedEpisodes && isFinished) await dispatch(deleteEpisode({episodeId: ended.id}))
    if (hasNewLoadStarted()) return
    const endsSleepTimer = dispatch(endSleepTimerWithEpisode())

    const hasGoneOffline = isOffline(getState()) && !audioPlayer.offlineMode
    if (hasGoneOffline) trace(':::onTransition - User has gone offline, need to regenerate playlist')
    const next = hasGoneOffline ? dispatch(findNextDownload(ended)) : dispatch(findNextInQueue())
    if (!next) {
      if (hasGoneOffline) trace('No downloaded episodes found to regenerate playlist')
      else error(':::onTransition - no new Episode')
      if (isFinished && !markAsDone) void dispatch(saveBookmark({isFinished: true}))
      return dispatch(closePlayer())
    }
    if (hasGoneOffline) trace(`Regenerating offline playlist based on downloaded episode ${next.id}`)
    trace(`:::onTransition - setCurrentEpisode ${next.id}`)
    if (endsSleepTimer && playbackContinuous) trace('Sleep Timer set to Episode End, not autoplaying next episode')
    if (!playbackContinuous) dispatch(setPlayerVisibility(false))
    const isCuratedMix = playlist.playlistType === 'CURATEDMIX'
    await dispatch(
      setCurrentEpisode({
        episode: next,
        startLoadNewTrack: hasGoneOffline,
        autoPlayOnLoad: playbackContinuous && !endsSleepTimer && !isPaused(),
        showError: true,
        fromTransition: true,
        isFromDownloads: downloadedEpisodesOnlyInPlaylist || hasGoneOffline,
        includeQueryID: ended.includeQueryID,
        atmosDisabledForSession,
        isCuratedMix,
        curatedMixId: isCuratedMix ? playlist.curatedMixId : null,
      }),
    )
    // The app may be closed before its first save. The ended episode is finished, and would leave the next start without any.
    if (isCurrentEpisode(getState(), next.id) && !isKidsMode(getState().appMode)) void dispatch(storeForNextStart(next))
    dispatch(setTrackEnded(true))
  }

/** The queue is empty: saves the progress and closes the player. */
export const onEnd =
  ({downloadsDeletePlayedEpisodes = false, isFinished = true}: EndOfTrack = {}): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    trace(':::onEnd:::')
    dispatch(stopProgressTimer())
    dispatch(setTrackEnded(true))
    const hasNewLoadStarted = watchLoadingSessions()
    const {audioPlayer} = getState()
    void dispatch(saveBookmark({isFinished}))
    if (downloadsDeletePlayedEpisodes && isFinished && audioPlayer.currentEpisode) {
      await dispatch(deleteEpisode({episodeId: audioPlayer.currentEpisode.id}))
      if (hasNewLoadStarted()) return
    }
    dispatch(endSleepTimerWithEpisode())
    dispatch(closePlayerSheets())
    if (isPlayerScreen(getState())) dispatch(setPlayerVisibility(false))
    await dispatch(reset())
  }
