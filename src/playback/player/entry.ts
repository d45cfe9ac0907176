import {logAndSetSessionProperty, OFFLINE_MODAL_SESSION_PROPERTIES, trace, warn} from '#/core/logger/logger'
import {EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {queryEpisode} from '#/data/api/episodes'
import {withFallback} from '#/data/api/failures'
import {isEpisodeExclusive} from '#/data/content/media'
import type {PlayerEpisode} from '#/data/content/records'
import {showNotice} from '#/data/modal/notices'
import {deleteSearchHistoryById} from '#/data/search/searchHistory'
import type {AsyncAction} from '#/data/store/rootReducer'
import {hasNetwork, isCurrentEpisode, isDownloaded, isLocked, isOnline, isPaused, isPhonePlaying, isPlus} from '#/data/store/selectors'
import {contentNotAvailableAlert} from '#/design/alerts'
import {showPlusOnlyToast} from '#/design/toasts/showToast'
import {setPlayerVisibility} from '#/navigation/playerVisibility'
import {phone} from '#/platform/phone/phone'
import {timer} from '#/platform/timer/timer'
import {awaitDownloads, deleteEpisode, pauseEngine, resumeEngine} from '#/playback/downloads/commands'
import {getDownloadedEpisodeById} from '#/playback/downloads/fileStore'
import {holdBack} from './commands'
import {type EpisodeToLoad, setCurrentEpisode} from './loading'
import {beginOpening, endOpenings, watchPause} from './loadingSession'
import {media} from './media'

// How an episode is opened, with or without the player on the screen.

/** Where an episode comes from, which decides what plays after it. */
type Origin = Pick<EpisodeToLoad, 'includeQueryID' | 'isCuratedMix' | 'curatedMixId' | 'isFromDownloads'>

/** Whether the player rises over the screen. */
type View = {raisesPlayer: boolean}

// ---- From any place

/** Plays an episode, on the phone or a connected receiver, and leaves the screen as it is. Explains why when that is not possible. */
export const playEpisode = (opening: Origin & {episodeID: string}): AsyncAction => openEpisodeId({...opening, raisesPlayer: false})

/** Plays an episode and raises the player. */
export const navigateToPlayerWithEpisodeId = (opening: Origin & {episodeID: string}): AsyncAction => openEpisodeId({...opening, raisesPlayer: true})

const openEpisodeId =
  ({episodeID, raisesPlayer, ...origin}: Origin & View & {episodeID: string}): AsyncAction =>
  async (dispatch, getState) => {
    const isWanted = beginOpening()
    const isPaused = watchPause()
    if (isCurrentEpisode(getState(), episodeID)) return dispatch(playOn({raisesPlayer}))
    await dispatch(awaitDownloads())
    const canFetch = isOnline(getState())
    const download = getDownloadedEpisodeById(episodeID, getState().downloads.downloadedEpisodes)
    // Null is an episode that is gone; after a failure it may be there all the same.
    const fetched = canFetch && !download ? await withFallback('fetchEpisode', undefined, () => queryEpisode({episodeID})) : undefined
    if (!isWanted()) return
    const episode = download ?? fetched
    if (episode) {
      void dispatch(open({...origin, raisesPlayer, episode, isFresh: !download, autoPlayOnLoad: !isPaused()}))
      return
    }
    warn('AudioPlayerActions navigateToPlayerWithEpisodeId unable to retrieve episode')
    if (canFetch) {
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
  (retry: AsyncAction): AsyncAction<void> =>
  dispatch => {
    dispatch(showNotice('offline', {retryAction: () => void dispatch(retry)}))
    logAndSetSessionProperty(OFFLINE_MODAL_SESSION_PROPERTIES.DISPLAYED, {screen: 'player'})
    trackEvent(EVENTS.MODAL_OFFLINE_DISPLAYED, {screen: 'player'})
  }

/** The same with a record in hand. */
export const navigateToPlayerWithEpisode =
  (opening: Origin & {episode: PlayerEpisode}): AsyncAction =>
  async dispatch => {
    beginOpening()
    await dispatch(open({...opening, raisesPlayer: true}))
  }

/** Opens an episode of the downloads list. It waits for no server: where the listener was on another device is asked while the file loads. */
export const navigateToPlayerWithDownloadedEpisode = ({episode}: {episode: PlayerEpisode}) => navigateToPlayerWithEpisode({episode, isFromDownloads: true})

/** The episode is in the player already. */
const playOn =
  ({raisesPlayer}: View): AsyncAction =>
  async dispatch => {
    if (raisesPlayer) dispatch(setPlayerVisibility(true))
    await dispatch(media()).play()
  }

/** An episode that fails, or is paused before it has begun, holds up no downloads for longer. */
const LONGEST_HOLD_MS = 30_000

/** iOS leaves the network to the episode's first seconds: once it plays, downloads go on. */
const holdDownloads = (): AsyncAction<void> => (dispatch, getState) => {
  if (phone.os !== 'ios' || !getState().downloads.shouldPauseDownloadsBeforeLoadingTrack) return
  dispatch(pauseEngine())
  timer.setTimeout(() => dispatch(resumeEngine()), LONGEST_HOLD_MS)
}

const open =
  ({episode, raisesPlayer, ...opening}: Origin & View & Pick<EpisodeToLoad, 'isFresh' | 'autoPlayOnLoad'> & {episode: PlayerEpisode}): AsyncAction =>
  async (dispatch, getState) => {
    if (isCurrentEpisode(getState(), episode.id)) return dispatch(playOn({raisesPlayer}))
    if (isLocked(getState(), episode)) {
      showPlusOnlyToast()
      return
    }
    if (!hasNetwork(getState()) && !isDownloaded(getState(), episode.id)) {
      dispatch(explainOffline(open({episode, raisesPlayer, ...opening})))
      return
    }
    trace('navigateToPlayerWithEpisode setCurrentEpisode')
    dispatch(holdDownloads())
    if (raisesPlayer) dispatch(setPlayerVisibility(true))
    // Of what is for the plus tier a listener without it has the downloads, and nothing but downloads follows one.
    const isFromDownloads = opening.isFromDownloads || (!isPlus(getState()) && isEpisodeExclusive({episode}))
    await dispatch(setCurrentEpisode({autoPlayOnLoad: true, ...opening, isFromDownloads, episode, resetScreenMode: true}))
  }

/** For a trailer or a film that the user asks for: what plays pauses, and what is on its way into the player stays silent. */
export const makeWayForFilm = (): AsyncAction => async (dispatch, getState) => {
  endOpenings()
  const state = getState()
  if (isPaused(state) && !isPhonePlaying(state)) dispatch(holdBack())
  else await dispatch(media()).pause()
}
