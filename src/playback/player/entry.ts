import {EVENTS} from '#/core/analytics/events'
import {trackEvent} from '#/core/analytics/track'
import {logAndSetSessionProperty, OFFLINE_MODAL_SESSION_PROPERTIES, trace, warn} from '#/core/logger/logger'
import {showNotice} from '#/core/modal/notices'
import {TRACK_PLAYER_UI_STATE_BUFFERING} from '#/core/names/player'
import {queryEpisode} from '#/data/api/episodes'
import {withFallback} from '#/data/api/failures'
import {episodeHasAtmosTrack, isEpisodeExclusive} from '#/data/content/media'
import type {PlayerEpisode} from '#/data/content/records'
import type {AsyncAction, RootState} from '#/data/store/rootReducer'
import {
  hasNetwork,
  isCurrentEpisode,
  isDownloaded,
  isLocked,
  isOffline,
  isOnline,
  isPaused,
  isPhonePlaying,
  isPlus,
  isVideoHeldBack,
  streamsVideo,
} from '#/data/store/selectors'
import {contentNotAvailableAlert} from '#/design/alerts'
import {showPlusOnlyToast} from '#/design/toasts/showToast'
import {setPlayerVisibility} from '#/navigation/playerVisibility'
import {phone} from '#/platform/phone/phone'
import {awaitDownloads, deleteEpisode, pauseEngine, resumeEngine} from '#/playback/downloads/commands'
import {isStoredMedia} from '#/playback/downloads/engine'
import {getDownloadedEpisodeById} from '#/playback/downloads/fileStore'
import {deleteSearchHistoryById} from '#/search/history/searchHistory'
import {type EpisodeToLoad, setCurrentEpisode} from './loading'
import {beginOpening} from './loadingSession'
import {media} from './media'
import {saveBookmark} from './progress/bookmarks'
import {getOrigin} from './queue'

// How an episode is opened, with or without the player on the screen, and how the current one is loaded again when something else should play.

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
    if (isCurrentEpisode(getState(), episodeID)) return dispatch(playOn({raisesPlayer}))
    await dispatch(awaitDownloads())
    const canFetch = isOnline(getState())
    const download = getDownloadedEpisodeById(episodeID, getState().downloads.downloadedEpisodes)
    // Null is an episode that is gone; after a failure it may be there all the same.
    const fetched = canFetch && !download ? await withFallback('fetchEpisode', undefined, () => queryEpisode({episodeID})) : undefined
    if (!isWanted()) return
    const episode = download ?? fetched
    if (episode) {
      void dispatch(open({...origin, raisesPlayer, episode, isFresh: !download}))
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
export const navigateToPlayerWithEpisode = (opening: Origin & {episode: PlayerEpisode}): AsyncAction => open({...opening, raisesPlayer: true})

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
  setTimeout(() => dispatch(resumeEngine()), LONGEST_HOLD_MS)
}

const open =
  ({episode, raisesPlayer, ...opening}: Origin & View & Pick<EpisodeToLoad, 'isFresh'> & {episode: PlayerEpisode}): AsyncAction =>
  async (dispatch, getState) => {
    beginOpening()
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
    await dispatch(setCurrentEpisode({...opening, isFromDownloads, episode, autoPlayOnLoad: true, resetScreenMode: true}))
  }

// ---- The current episode once more

/** Whoever listens, or has pressed play a moment ago, is to listen on. */
function isWantedToPlay(state: RootState): boolean {
  const {autoPlayOnLoad, playheadStartPosition} = state.audioPlayer
  if (playheadStartPosition == null) return autoPlayOnLoad
  return state.chromecast.connected ? !isPaused(state) : isPhonePlaying(state)
}

/** Changes between audio and video when the other one should play. */
export const resetEpisode =
  ({ignoreDownloadedEpisodes = false}: {ignoreDownloadedEpisodes?: boolean} = {}): AsyncAction =>
  async (dispatch, getState) => {
    const {currentEpisode: episode, mediaTypePlaying} = getState().audioPlayer
    if (!episode) return
    const wantsVideo = streamsVideo(getState(), episode)
    if (mediaTypePlaying === 'audio' && !wantsVideo) return trace('Media type playing is already Audio, skipping reset')
    if (mediaTypePlaying === 'video' && wantsVideo) return trace('Media type playing is already Video, skipping reset')
    trace(`Resetting the current media with shouldUseVideo set to ${wantsVideo} `)
    void dispatch(
      setCurrentEpisode({
        episode,
        autoPlayOnLoad: isWantedToPlay(getState()),
        startLoadNewTrack: true,
        ...dispatch(getOrigin()),
        resetScreenMode: isVideoHeldBack(getState()) || wantsVideo,
        audioOnly: !wantsVideo,
        ignoreDownloadedEpisodes,
      }),
    )
  }

/** The network has gone and the stream has run dry, but the episode has been kept on the device since it was loaded. */
export function canPlayOnFromDevice(state: RootState): boolean {
  const {currentEpisode, currentSourceUrl, trackPlayerUIState} = state.audioPlayer
  const isDry = trackPlayerUIState === TRACK_PLAYER_UI_STATE_BUFFERING && isOffline(state) && !state.chromecast.connected
  return isDry && !isStoredMedia(currentSourceUrl) && isDownloaded(state, currentEpisode?.id)
}

export const playOnFromDevice = (): AsyncAction => async (dispatch, getState) => {
  const {currentEpisode: episode} = getState().audioPlayer
  if (episode) await dispatch(setCurrentEpisode({episode, autoPlayOnLoad: isWantedToPlay(getState()), ...dispatch(getOrigin())}))
}

/** The listener has just become a plus listener: the episode may have a picture now. */
export const onSubscribeToBrimola = (): AsyncAction => async (dispatch, getState) => {
  trace('onSubscribeToBrimola')
  if (!getState().audioPlayer.currentEpisode) return
  await dispatch(saveBookmark())
  trace('onSubscribeToBrimola -> setCurrentEpisode')
  await dispatch(resetEpisode())
}

/** Dolby Atmos has become possible, or impossible. The sound stops unless `playsOn`: the listener may have taken their headphones off. */
export const onToggleAtmos =
  ({playsOn = false} = {}): AsyncAction =>
  async (dispatch, getState) => {
    const {audioPlayer, settings} = getState()
    const {currentEpisode: episode, spatialAudioEnabled} = audioPlayer
    const {isAtmosEnabled} = settings.settings
    trace(`[SpatialAudio] onToggleAtmos spatialAudioEnabled: ${spatialAudioEnabled}, isAtmosEnabled: ${isAtmosEnabled}, ${episode?.id}`)
    if (!episode?.id || !episodeHasAtmosTrack({episode, isBrimolaPlus: isPlus(getState())})) return
    trace('[SpatialAudio] onToggleAtmos - current episode has an atmos version')
    await dispatch(setCurrentEpisode({episode, autoPlayOnLoad: playsOn && isWantedToPlay(getState()), startLoadNewTrack: true, ...dispatch(getOrigin())}))
  }
