import {episodeHasVideo, isEpisodeExclusive} from '#/data/content/media'
import {choosePlace, getEpisodeBookmark, isEpisodeComplete} from '#/data/content/progress'
import type {Episode, ListeningHistory} from '#/data/content/records'
import {hasBrimolaPlus} from '#/data/content/tier'
import {SCREEN_PLAYER} from '#/data/screens'
import {SKIP_SECONDS} from '#/platform/player/timeSteps'
import type {RootState} from './rootReducer'
import {selectIsModalOpen} from './slices/modal'

// Selectors that several features share. In components: `useAppSelector(isOnline)`.

/** The user has the plus tier. Also false until the customer record has loaded. In components: `useIsEntitled`. */
export const isPlus = ({customer}: Pick<RootState, 'customer'>): boolean => hasBrimolaPlus(customer.customer)

// A network that is too slow ("forced offline") counts as offline. Before the first network event the device is neither online nor offline.
export const isOnline = ({netInfo}: Pick<RootState, 'netInfo'>): boolean => netInfo.isConnectedAndInternetReachable === true && !netInfo.isForcedOffline
export const isOffline = ({netInfo}: Pick<RootState, 'netInfo'>): boolean => netInfo.isOffline || netInfo.isForcedOffline
/** Also true on a very slow network, which is good enough for background work. */
export const hasNetwork = ({netInfo}: Pick<RootState, 'netInfo'>): boolean => netInfo.isConnectedAndInternetReachable === true

/** The user controls the app from a car's screen, and doesn't look at the phone. */
export const isInCar = ({carplay, media}: Pick<RootState, 'carplay' | 'media'>): boolean => carplay.connected || media.hasAttachedToAndroidAuto
/** The user may be looking at the app: on the phone, or on a car's screen while the phone is locked. */
export const isInView = (state: Pick<RootState, 'screen' | 'carplay' | 'media'>): boolean => state.screen.appState === 'active' || isInCar(state)

/** The full-screen player is open. It counts as the current screen once it has finished opening. */
export const isPlayerScreen = ({screen}: Pick<RootState, 'screen'>): boolean => screen.currentScreen === SCREEN_PLAYER

type PlaybackState = Pick<RootState, 'audioPlayer' | 'chromecast'>

/** Playback is paused: on the cast receiver if one is connected, otherwise on the phone, which also plays the sound in a car. */
export const isPaused = ({audioPlayer, chromecast}: PlaybackState): boolean => (chromecast.connected ? chromecast.paused : audioPlayer.paused)

/**
 * `empty`: there is no episode. `finding`: the first one is being fetched. `loading`: the player loads it, or the user's position is not known yet.
 * `ready`: it can play. `failed`: the next press on play reloads it.
 */
export type PlayerPhase = 'empty' | 'finding' | 'loading' | 'ready' | 'failed'

/** The phase of the episode in the player. It doesn't change while another episode is being fetched. */
export function getPlayerPhase({audioPlayer}: Pick<RootState, 'audioPlayer'>): PlayerPhase {
  const {currentEpisode, loadingSessionsInProgress, playheadStartPosition, shouldRetryOnPlay} = audioPlayer
  if (!currentEpisode) return loadingSessionsInProgress.length > 0 ? 'finding' : 'empty'
  if (shouldRetryOnPlay) return 'failed'
  return playheadStartPosition == null ? 'loading' : 'ready'
}

/** An episode is being fetched or loaded, even if the previous one is still in the player. */
export const isLoadingEpisode = (state: Pick<RootState, 'audioPlayer'>): boolean =>
  state.audioPlayer.loadingSessionsInProgress.length > 0 || getPlayerPhase(state) === 'loading'

/** The phone's own player is playing or buffering. Buffering sets `paused`, but doesn't stop the timer that saves progress. */
export const isPhonePlaying = ({audioPlayer}: Pick<RootState, 'audioPlayer'>): boolean => !audioPlayer.paused || audioPlayer.progressTimer !== null

/** The seconds that a skip button jumps, on the phone and on a cast receiver. */
export const getSkipSeconds = ({config}: Pick<RootState, 'config'>, direction: keyof typeof SKIP_SECONDS): number =>
  (direction === 'forward' ? config.audioplayer_jump_ahead_seconds : config.audioplayer_skip_back_seconds) || SKIP_SECONDS[direction]

/** The episode in the player, playing or not. */
export const isCurrentEpisode = ({audioPlayer}: Pick<RootState, 'audioPlayer'>, episodeID?: string | null): boolean =>
  Boolean(episodeID) && audioPlayer.currentEpisode?.id === episodeID

/** The episode is playing, on the phone or on a cast receiver. */
export const isEpisodePlaying = (state: PlaybackState, episodeID?: string | null): boolean => isCurrentEpisode(state, episodeID) && !isPaused(state)

export const isDownloaded = ({downloads}: Pick<RootState, 'downloads'>, episodeID?: string | null): boolean =>
  Boolean(episodeID) && downloads.downloadedEpisodes.some(({episodeData}) => episodeData.episode.id === episodeID)

/** The episode is plus-only, and the user has neither the plus tier nor a download of it. */
export const isLocked = (state: Pick<RootState, 'customer' | 'downloads'>, episode: Partial<Episode>): boolean =>
  !isPlus(state) && isEpisodeExclusive({episode}) && !isDownloaded(state, episode.id)

type ProgressState = Pick<RootState, 'episodeList' | 'listeningHistory'>

const episodesById = new WeakMap<readonly Episode[], ReadonlyMap<string, Episode>>()
/** Memoized per list, because every card calls this on every change of the store. */
function findUnfinished({listeningHistory: {continueListeningEpisodes: list}}: ProgressState, episodeID: string): Episode | undefined {
  const byId = episodesById.get(list) ?? new Map(list.map(episode => [episode.id, episode]))
  episodesById.set(list, byId)
  return byId.get(episodeID)
}

/**
 * The user's progress in an episode that is not in the player, from 0 to 100. The episode's own record may be stale, or lack the progress in rows
 * that are the same for all users, so this returns the newest progress in the store.
 */
export function getProgress(state: ProgressState, episode?: Episode | null, record: ListeningHistory | null = getEpisodeBookmark(episode)) {
  const id = episode?.id ?? ''
  const [here, server] = [state.episodeList.episodes[id], findUnfinished(state, id)].map(getEpisodeBookmark)
  return choosePlace({here, record, server})?.percentageCompleted ?? 0
}

/** The user has finished the episode, even if the server doesn't know yet. */
export const isEpisodeHeard = (state: ProgressState, episode: Episode): boolean => isEpisodeComplete({percentageCompleted: getProgress(state, episode)})

/** The episode that is playing or paused on the cast receiver. Null once it has ended, and for media of other apps. */
export function getReceiversEpisodeID({chromecast}: Pick<RootState, 'chromecast'>): string | null {
  const {mediaStatus} = chromecast
  return mediaStatus && mediaStatus.playerState !== 'idle' ? (mediaStatus.mediaInfo?.customData?.id ?? null) : null
}

// ---- Video

export const isVideoEnabled = ({config}: Pick<RootState, 'config'>): boolean => config.video.enabled ?? true

/** The episode has a video, and videos are enabled. */
export const hasVideo = (state: Pick<RootState, 'config'>, episode?: Partial<Episode> | null): boolean => isVideoEnabled(state) && episodeHasVideo({episode})

/** The user allows videos on Wi-Fi only, and there is no Wi-Fi. */
export const isVideoHeldBack = ({settings, netInfo}: Pick<RootState, 'settings' | 'netInfo'>): boolean =>
  Boolean(settings.settings.videoWifiOnly) && netInfo.networkType !== 'wifi'

/** The player loads the episode's video stream, even if it only plays the sound. */
export const streamsVideo = (state: RootState, episode?: Partial<Episode> | null): boolean =>
  isPlus(state) && hasVideo(state, episode) && !isVideoHeldBack(state)

/** A video is visible, and no modal covers it. */
export const isVideoInView = (state: Pick<RootState, 'audioPlayer' | 'modal'>): boolean => {
  const {displayVideo, playerVisible, playbackStarted, presentationMode} = state.audioPlayer
  return displayVideo && playerVisible && (playbackStarted || presentationMode === 'fullscreen') && !selectIsModalOpen(state)
}
