import {EVENTS} from '#/core/analytics/events'
import {trackEvent} from '#/core/analytics/track'
import {errorText, logAndSetSessionProperty, OFFLINE_MODAL_SESSION_PROPERTIES, trace, warn} from '#/core/logger/logger'
import {showNotice} from '#/core/modal/notices'
import {newestOnly} from '#/core/order/lateAnswers'
import {fetchEpisode} from '#/data/api/episodes'
import {episodeHasAtmosTrack, episodeHasVideo} from '#/data/content/media'
import type {DownloadedEpisodeItem, ListeningHistory, PlayerEpisode} from '#/data/content/records'
import {hasBrimolaPlus} from '#/data/content/tier'
import type {AsyncAction} from '#/data/store/rootReducer'
import {contentNotAvailableAlert} from '#/design/alerts'
import {setPlayerVisibility} from '#/navigation/playerVisibility'
import {phone} from '#/platform/phone/phone'
import {deleteEpisode, pauseEngine} from '#/playback/downloads/commands'
import {getDownloadedEpisodeById} from '#/playback/downloads/fileStore'
import {deleteSearchHistoryById} from '#/search/history/searchHistory'
import {reset, setPentheraDisableAutoAnalytics, stopProgressTimer} from './commands'
import {fetchEpisodeInTime} from './findEpisode'
import {type EpisodeToLoad, play, setCurrentEpisode} from './loading'
import {saveBookmark} from './progress/bookmarks'

// How screens open the player on an episode, and how the current one is loaded again when something else should play.

/** Only what the listener pressed last is opened. */
const entries = newestOnly()

type Opening = Pick<EpisodeToLoad, 'cloudinaryID' | 'includeQueryID' | 'isCuratedMix' | 'curatedMixId' | 'isFromDownloads'> & {
  /** Plays the current episode, on whichever device. */
  playMedia(): unknown
}
type OpeningById = Opening & {episodeID: string; bookmarkFallback?: ListeningHistory | null}

// ---- From a screen

export async function getDownloadedEpisodeIfAvailableOtherwiseFetchEpisode({
  episodeID,
  downloadedEpisodes,
  bookmarkFallback,
  isConnectedAndInternetReachable,
  isForcedOffline,
}: {
  episodeID: string
  downloadedEpisodes: readonly DownloadedEpisodeItem[]
  bookmarkFallback?: ListeningHistory | null
  isConnectedAndInternetReachable: boolean | null
  isForcedOffline: boolean
}): Promise<PlayerEpisode | null> {
  const isOnline = isConnectedAndInternetReachable === true && !isForcedOffline
  const download = getDownloadedEpisodeById(episodeID, downloadedEpisodes)
  if (!download) return isOnline ? fetchEpisode({episodeID}) : null
  if (!isOnline || bookmarkFallback) return download
  // The server may know of progress on another device.
  const history = (await fetchEpisodeInTime(episodeID))?.listeningHistory
  return history?.items?.length ? {...download, listeningHistory: history} : download
}

export const navigateToPlayerWithEpisodeId =
  (options: OpeningById): AsyncAction =>
  async (dispatch, getState) => {
    const isLatestEntry = entries.begin()
    const {episodeID, bookmarkFallback, ...opening} = options
    const {downloadedEpisodes, shouldPauseDownloadsBeforeLoadingTrack} = getState().downloads
    const {isConnectedAndInternetReachable, isForcedOffline} = getState().netInfo
    if (phone.os === 'ios') {
      if (shouldPauseDownloadsBeforeLoadingTrack) void dispatch(pauseEngine())
      dispatch(setPentheraDisableAutoAnalytics(true))
    }
    const network = {isConnectedAndInternetReachable, isForcedOffline}
    const episode = await getDownloadedEpisodeIfAvailableOtherwiseFetchEpisode({episodeID, downloadedEpisodes, bookmarkFallback, ...network})
    if (!isLatestEntry()) return
    if (episode) {
      void dispatch(navigateToPlayerWithEpisode({episode, ...opening}))
      return
    }
    warn('AudioPlayerActions navigateToPlayerWithEpisodeId unable to retrieve episode')
    if (isConnectedAndInternetReachable && !isForcedOffline) {
      contentNotAvailableAlert(() => {
        void dispatch(deleteSearchHistoryById(episodeID))
        void dispatch(deleteEpisode({episodeId: episodeID}))
      })
      return
    }
    dispatch(showNotice('offline', {retryAction: () => void dispatch(navigateToPlayerWithEpisodeId(options))}))
    logAndSetSessionProperty(OFFLINE_MODAL_SESSION_PROPERTIES.DISPLAYED, {screen: 'player'})
    trackEvent(EVENTS.MODAL_OFFLINE_DISPLAYED, {screen: 'player'})
  }

export const navigateToPlayerWithEpisode =
  ({episode, playMedia, ...opening}: Opening & {episode: PlayerEpisode}): AsyncAction =>
  async (dispatch, getState) => {
    entries.begin()
    if (episode?.id && episode.id === getState().audioPlayer.currentEpisode?.id) {
      dispatch(setPlayerVisibility(true))
      try {
        await playMedia()
      } catch (failure) {
        warn(`navigateToPlayerWithEpisode -> play: ${errorText(failure)}`)
      }
      return
    }
    trace('navigateToPlayerWithEpisode setCurrentEpisode')
    dispatch(stopProgressTimer())
    dispatch(setPlayerVisibility(true))
    await dispatch(setCurrentEpisode({...opening, episode, autoPlayOnLoad: true, resetScreenMode: true}))
  }

/** Opens an episode of the downloads list, as the server knows it now where that is quickly told. */
export const navigateToPlayerWithDownloadedEpisode =
  ({episode, cloudinaryID}: {episode: PlayerEpisode; cloudinaryID?: string | null}): AsyncAction =>
  async (dispatch, getState) => {
    const isLatestEntry = entries.begin()
    const {audioPlayer, netInfo} = getState()
    if (episode.id === audioPlayer.currentEpisode?.id) {
      dispatch(setPlayerVisibility(true))
      try {
        await dispatch(play({cloudinaryID}))
      } catch (failure) {
        warn(`navigateToPlayerWithDownloadedEpisode -> play: ${errorText(failure)}`)
      }
      return
    }
    const fresh = netInfo.isOffline || netInfo.isForcedOffline ? null : await fetchEpisodeInTime(episode.id)
    if (!isLatestEntry()) return
    trace('navigateToPlayerWithDownloadedEpisode setCurrentEpisode')
    dispatch(setPlayerVisibility(true))
    const chosen = fresh ? {episode: fresh} : {episodeID: episode.id}
    await dispatch(setCurrentEpisode({...chosen, autoPlayOnLoad: true, isFromDownloads: true, cloudinaryID, resetScreenMode: true}))
  }

// ---- The current episode once more

/** Changes between audio and video when the other one should play. */
export const resetEpisode =
  ({ignoreDownloadedEpisodes = false, autoPlayOnLoad = false}: {ignoreDownloadedEpisodes?: boolean; autoPlayOnLoad?: boolean} = {}): AsyncAction =>
  async (dispatch, getState) => {
    const {audioPlayer, config, netInfo, settings} = getState()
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
        cloudinaryID: config.cloudinary_account_name,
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
  const {audioPlayer, config, customer, settings} = getState()
  const {currentEpisode: episode, percentageCompleted, spatialAudioEnabled} = audioPlayer
  const {isAtmosEnabled} = settings.settings
  trace(`[SpatialAudio] onToggleAtmos spatialAudioEnabled: ${spatialAudioEnabled}, isAtmosEnabled: ${isAtmosEnabled}, ${episode?.id}`)
  if (!episode?.id || !episodeHasAtmosTrack({episode, isBrimolaPlus: hasBrimolaPlus(customer.customer)})) return
  trace('[SpatialAudio] onToggleAtmos - current episode has an atmos version')
  await dispatch(saveBookmark())
  await dispatch(reset())
  const cloudinaryID = config.cloudinary_account_name
  await dispatch(setCurrentEpisode({episode, autoPlayOnLoad: false, cloudinaryID, startLoadNewTrack: true, percentageCompleted}))
}
