import {EVENTS} from '#/core/analytics/events'
import {trackEvent} from '#/core/analytics/track'
import {logAndSetSessionProperty, OFFLINE_MODAL_SESSION_PROPERTIES, trace, warn} from '#/core/logger/logger'
import {showNotice} from '#/core/modal/notices'
import {newestOnly} from '#/core/order/lateAnswers'
import {fetchEpisode} from '#/data/api/episodes'
import {episodeHasAtmosTrack, episodeHasVideo} from '#/data/content/media'
import type {DownloadedEpisodeItem, ListeningHistory, PlayerEpisode} from '#/data/content/records'
import type {AsyncAction} from '#/data/store/rootReducer'
import {isCurrentEpisode, isOnline, isPlus} from '#/data/store/selectors'
import {contentNotAvailableAlert} from '#/design/alerts'
import {setPlayerVisibility} from '#/navigation/playerVisibility'
import {phone} from '#/platform/phone/phone'
import {deleteEpisode, pauseEngine} from '#/playback/downloads/commands'
import {getDownloadedEpisodeById} from '#/playback/downloads/fileStore'
import {deleteSearchHistoryById} from '#/search/history/searchHistory'
import {reset, setPentheraDisableAutoAnalytics, stopProgressTimer} from './commands'
import {fetchEpisodeInTime} from './findEpisode'
import {type EpisodeToLoad, setCurrentEpisode} from './loading'
import {media} from './media'
import {saveBookmark} from './progress/bookmarks'

// How screens open the player on an episode, and how the current one is loaded again when something else should play.

/** Only what the listener pressed last is opened. */
const entries = newestOnly()

/** Where an episode comes from, which decides what plays after it. */
type Origin = Pick<EpisodeToLoad, 'includeQueryID' | 'isCuratedMix' | 'curatedMixId' | 'isFromDownloads'>

// ---- From any place

export async function getDownloadedEpisodeIfAvailableOtherwiseFetchEpisode({
  episodeID,
  downloadedEpisodes,
  bookmarkFallback,
  isOnline: canFetch,
}: {
  episodeID: string
  downloadedEpisodes: readonly DownloadedEpisodeItem[]
  bookmarkFallback?: ListeningHistory | null
  isOnline: boolean
}): Promise<PlayerEpisode | null> {
  const download = getDownloadedEpisodeById(episodeID, downloadedEpisodes)
  if (!download) return canFetch ? fetchEpisode({episodeID}) : null
  if (!canFetch || bookmarkFallback) return download
  // The server may know of progress on another device.
  const history = (await fetchEpisodeInTime(episodeID))?.listeningHistory
  return history?.items?.length ? {...download, listeningHistory: history} : download
}

/** Raises the player on an episode and plays it, on the phone or a connected receiver. Says why when that cannot be. */
export const navigateToPlayerWithEpisodeId =
  ({episodeID, bookmarkFallback, ...origin}: Origin & {episodeID: string; bookmarkFallback?: ListeningHistory | null}): AsyncAction =>
  async (dispatch, getState) => {
    const isLatestEntry = entries.begin()
    const {downloadedEpisodes, shouldPauseDownloadsBeforeLoadingTrack} = getState().downloads
    const canFetch = isOnline(getState())
    if (phone.os === 'ios') {
      if (shouldPauseDownloadsBeforeLoadingTrack) void dispatch(pauseEngine())
      dispatch(setPentheraDisableAutoAnalytics(true))
    }
    const episode = await getDownloadedEpisodeIfAvailableOtherwiseFetchEpisode({episodeID, downloadedEpisodes, bookmarkFallback, isOnline: canFetch})
    if (!isLatestEntry()) return
    if (episode) {
      void dispatch(navigateToPlayerWithEpisode({episode, ...origin}))
      return
    }
    warn('AudioPlayerActions navigateToPlayerWithEpisodeId unable to retrieve episode')
    if (canFetch) {
      contentNotAvailableAlert(() => {
        void dispatch(deleteSearchHistoryById(episodeID))
        void dispatch(deleteEpisode({episodeId: episodeID}))
      })
      return
    }
    dispatch(showNotice('offline', {retryAction: () => void dispatch(navigateToPlayerWithEpisodeId({episodeID, bookmarkFallback, ...origin}))}))
    logAndSetSessionProperty(OFFLINE_MODAL_SESSION_PROPERTIES.DISPLAYED, {screen: 'player'})
    trackEvent(EVENTS.MODAL_OFFLINE_DISPLAYED, {screen: 'player'})
  }

/** The same with a record in hand. */
export const navigateToPlayerWithEpisode =
  ({episode, ...origin}: Origin & {episode: PlayerEpisode}): AsyncAction =>
  async (dispatch, getState) => {
    entries.begin()
    if (isCurrentEpisode(getState(), episode.id)) {
      dispatch(setPlayerVisibility(true))
      await dispatch(media()).play()
      return
    }
    trace('navigateToPlayerWithEpisode setCurrentEpisode')
    dispatch(stopProgressTimer())
    dispatch(setPlayerVisibility(true))
    await dispatch(setCurrentEpisode({...origin, episode, autoPlayOnLoad: true, resetScreenMode: true}))
  }

/** Opens an episode of the downloads list, as the server knows it now where that is quickly told. */
export const navigateToPlayerWithDownloadedEpisode =
  ({episode}: {episode: PlayerEpisode}): AsyncAction =>
  async (dispatch, getState) => {
    const isLatestEntry = entries.begin()
    const isKnown = isCurrentEpisode(getState(), episode.id)
    const fresh = isKnown || !isOnline(getState()) ? null : await fetchEpisodeInTime(episode.id)
    if (isLatestEntry()) await dispatch(navigateToPlayerWithEpisode({episode: fresh ?? episode, isFromDownloads: true}))
  }

// ---- The current episode once more

/** Changes between audio and video when the other one should play. */
export const resetEpisode =
  ({ignoreDownloadedEpisodes = false, autoPlayOnLoad = false}: {ignoreDownloadedEpisodes?: boolean; autoPlayOnLoad?: boolean} = {}): AsyncAction =>
  async (dispatch, getState) => {
    const {audioPlayer, netInfo, settings} = getState()
    const {currentEpisode: episode, mediaTypePlaying, percentageCompleted} = audioPlayer
    if (!episode) return
    const isBlocked = Boolean(settings.settings.videoWifiOnly) && netInfo.networkType !== 'wifi'
    const wantsVideo = !isBlocked && episodeHasVideo({episode})
    if (mediaTypePlaying === 'audio' && !wantsVideo) return trace('Media type playing is already Audio, skipping reset')
    if (mediaTypePlaying === 'video' && wantsVideo) return trace('Media type playing is already Video, skipping reset')
    trace(`Resetting the current media with shouldUseVideo set to ${wantsVideo} `)
    void dispatch(
      setCurrentEpisode({
        episode,
        autoPlayOnLoad,
        startLoadNewTrack: true,
        percentageCompleted,
        resetScreenMode: isBlocked || wantsVideo,
        audioOnly: !wantsVideo,
        ignoreDownloadedEpisodes,
      }),
    )
  }

/** The listener has just become a plus listener: the episode may have a picture now. */
export const onSubscribeToBrimola = (): AsyncAction => async (dispatch, getState) => {
  trace('onSubscribeToBrimola')
  if (!getState().audioPlayer.currentEpisode) return
  await dispatch(saveBookmark())
  trace('onSubscribeToBrimola -> setCurrentEpisode')
  await dispatch(resetEpisode({autoPlayOnLoad: getState().audioPlayer.isPlaying}))
}

/** Dolby Atmos has become possible, or impossible. */
export const onToggleAtmos = (): AsyncAction => async (dispatch, getState) => {
  const {audioPlayer, settings} = getState()
  const {currentEpisode: episode, percentageCompleted, spatialAudioEnabled} = audioPlayer
  const {isAtmosEnabled} = settings.settings
  trace(`[SpatialAudio] onToggleAtmos spatialAudioEnabled: ${spatialAudioEnabled}, isAtmosEnabled: ${isAtmosEnabled}, ${episode?.id}`)
  if (!episode?.id || !episodeHasAtmosTrack({episode, isBrimolaPlus: isPlus(getState())})) return
  trace('[SpatialAudio] onToggleAtmos - current episode has an atmos version')
  await dispatch(saveBookmark())
  await dispatch(reset())
  await dispatch(setCurrentEpisode({episode, autoPlayOnLoad: false, startLoadNewTrack: true, percentageCompleted}))
}
