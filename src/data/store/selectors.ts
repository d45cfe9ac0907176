import {episodeHasVideo, isEpisodeExclusive} from '#/data/content/media'
import {choosePlace, getEpisodeBookmark, isEpisodeComplete} from '#/data/content/progress'
import type {Episode, ListeningHistory} from '#/data/content/records'
import {hasBrimolaPlus} from '#/data/content/tier'
import {SKIP_SECONDS} from '#/platform/player/timeSteps'
import type {RootState} from './rootReducer'
import {selectIsModalOpen} from './slices/modal'

// Questions that many places ask of the store, each with its one answer. Components: useAppSelector(isOnline).

/** The listener has the plus tier. False also until the customer record is known; `useIsEntitled` is the same for components. */
export const isPlus = ({customer}: Pick<RootState, 'customer'>): boolean => hasBrimolaPlus(customer.customer)

// A network that is too slow to be used ("forced offline") counts as none. Before the first report the device is neither online nor offline.
export const isOnline = ({netInfo}: Pick<RootState, 'netInfo'>): boolean => netInfo.isConnectedAndInternetReachable === true && !netInfo.isForcedOffline
export const isOffline = ({netInfo}: Pick<RootState, 'netInfo'>): boolean => netInfo.isOffline || netInfo.isForcedOffline
/** There is a network, however slow: enough for what may take its time. */
export const hasNetwork = ({netInfo}: Pick<RootState, 'netInfo'>): boolean => netInfo.isConnectedAndInternetReachable === true

/** A car's screen steers the application: whoever drives does not read the phone. */
export const isInCar = ({carplay, media}: Pick<RootState, 'carplay' | 'media'>): boolean => carplay.connected || media.hasAttachedToAndroidAuto
/** Somebody may be looking: at the phone, or at the car's screen while the phone is locked. */
export const isInView = (state: Pick<RootState, 'screen' | 'carplay' | 'media'>): boolean => state.screen.appState === 'active' || isInCar(state)

type Playing = Pick<RootState, 'audioPlayer' | 'chromecast'>

/** Whether the device that plays stands still: a connected receiver, else the phone, which a car only steers. */
export const isPaused = ({audioPlayer, chromecast}: Playing): boolean => (chromecast.connected ? chromecast.paused : audioPlayer.paused)

/** The phone's own player plays, or will by itself: buffering clears "playing", but not the timer that saves progress. */
export const isPhonePlaying = ({audioPlayer}: Pick<RootState, 'audioPlayer'>): boolean => !audioPlayer.paused || audioPlayer.progressTimer !== null

/** How far a press on a skip button goes, on whichever device. */
export const getSkipSeconds = ({config}: Pick<RootState, 'config'>, direction: keyof typeof SKIP_SECONDS): number =>
  (direction === 'forward' ? config.audioplayer_jump_ahead_seconds : config.audioplayer_skip_back_seconds) || SKIP_SECONDS[direction]

/** The episode in the player, playing or not. */
export const isCurrentEpisode = ({audioPlayer}: Pick<RootState, 'audioPlayer'>, episodeID?: string | null): boolean =>
  Boolean(episodeID) && audioPlayer.currentEpisode?.id === episodeID

/** Whether the listener hears this episode now, on whichever device. */
export const isEpisodePlaying = (state: Playing, episodeID?: string | null): boolean => isCurrentEpisode(state, episodeID) && !isPaused(state)

/** The episode is kept on the device. */
export const isDownloaded = ({downloads}: Pick<RootState, 'downloads'>, episodeID?: string | null): boolean =>
  Boolean(episodeID) && downloads.downloadedEpisodes.some(({episodeData}) => episodeData.episode.id === episodeID)

/** The episode is for the plus tier, and the listener has neither that nor the episode itself on the device. */
export const isLocked = (state: Pick<RootState, 'customer' | 'downloads'>, episode: Partial<Episode>): boolean =>
  !isPlus(state) && isEpisodeExclusive({episode}) && !isDownloaded(state, episode.id)

type Heard = Pick<RootState, 'episodeList' | 'listeningHistory'>

const byId = new WeakMap<readonly Episode[], ReadonlyMap<string, Episode>>()
/** Each list is looked through once: every card asks, at every change of the store. */
function findUnfinished({listeningHistory: {continueListeningEpisodes: list}}: Heard, episodeID: string): Episode | undefined {
  const known = byId.get(list) ?? new Map(list.map(episode => [episode.id, episode]))
  byId.set(list, known)
  return known.get(episodeID)
}

/**
 * How far the listener is, 0 to 100, in an episode that is not in the player. Its record may be older than what was heard here, or know
 * nothing of the listener, as in rows that the server assembles for everybody.
 */
export function getProgress(state: Heard, episode?: Episode | null, record: ListeningHistory | null = getEpisodeBookmark(episode)) {
  const id = episode?.id ?? ''
  const [here, server] = [state.episodeList.episodes[id], findUnfinished(state, id)].map(getEpisodeBookmark)
  return choosePlace({here, record, server})?.percentageCompleted ?? 0
}

/** The listener has finished it, whether or not the server knows by now. */
export const isEpisodeHeard = (state: Heard, episode: Episode): boolean => isEpisodeComplete({percentageCompleted: getProgress(state, episode)})

/** What the receiver plays or holds in a pause. An episode that has ended is gone from it, and other applications' media are none. */
export function getReceiversEpisodeID({chromecast}: Pick<RootState, 'chromecast'>): string | null {
  const {mediaStatus} = chromecast
  return mediaStatus && mediaStatus.playerState !== 'idle' ? (mediaStatus.mediaInfo?.customData?.id ?? null) : null
}

// ---- Video

/** Videos are shown, streamed and kept at all. */
export const isVideoEnabled = ({config}: Pick<RootState, 'config'>): boolean => config.video.enabled ?? true

/** The episode has a video that may be shown. */
export const hasVideo = (state: Pick<RootState, 'config'>, episode?: Partial<Episode> | null): boolean => isVideoEnabled(state) && episodeHasVideo({episode})

/** The listener keeps videos for Wi-Fi, and there is none. */
export const isVideoHeldBack = ({settings, netInfo}: Pick<RootState, 'settings' | 'netInfo'>): boolean =>
  Boolean(settings.settings.videoWifiOnly) && netInfo.networkType !== 'wifi'

/** Whether the episode is loaded with its picture, whatever the player shows of it. */
export const streamsVideo = (state: RootState, episode?: Partial<Episode> | null): boolean =>
  isPlus(state) && hasVideo(state, episode) && !isVideoHeldBack(state)

/** The listener sees a video, and nothing lies over it. */
export const isVideoInView = (state: Pick<RootState, 'audioPlayer' | 'modal'>): boolean => {
  const {displayVideo, playerVisible, playbackStarted, presentationMode} = state.audioPlayer
  return displayVideo && playerVisible && (playbackStarted || presentationMode === 'fullscreen') && !selectIsModalOpen(state)
}
