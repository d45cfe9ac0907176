import {
  EVENT_SOURCE,
  EVENT_TYPE,
  type EventSource,
  type EventType,
  LOADING_FLOW_UI_STATE_LOADING,
  LOADING_FLOW_UI_STATE_READY,
  type LoadingFlowUIState,
  SLEEP_TIMER_OFF,
  type SleepTimerValue,
  TRACK_PLAYER_UI_STATE_PAUSED,
  type TrackPlayerUIState,
} from '#/core/names/player'
import type {MediaType} from '#/data/content/media'
import {getEpisodeProgress} from '#/data/content/progress'
import type {PlayerEpisode} from '#/data/content/records'
import type {Languages, Mode, Quality} from '#/platform/player/contract'
import type {ActionsOf} from './ActionsOf'

export const AUDIOPLAYER_CAN_FETCH_RECENT_EPISODE = 'AUDIOPLAYER_CAN_FETCH_RECENT_EPISODE'
export const AUDIOPLAYER_CANCEL_PLAYBACK = 'AUDIOPLAYER_CANCEL_PLAYBACK'
export const AUDIOPLAYER_KEEP_EPISODE = 'AUDIOPLAYER_KEEP_EPISODE'
export const AUDIOPLAYER_PAUSE = 'AUDIOPLAYER_PAUSE'
export const AUDIOPLAYER_PLAY = 'AUDIOPLAYER_PLAY'
export const AUDIOPLAYER_PLAYBACK_ERROR = 'AUDIOPLAYER_PLAYBACK_ERROR'
export const AUDIOPLAYER_PLAYBACK_ERROR_VISIBLE = 'AUDIOPLAYER_PLAYBACK_ERROR_VISIBLE'
export const AUDIOPLAYER_PLAYING = 'AUDIOPLAYER_PLAYING'
export const AUDIOPLAYER_RESET = 'AUDIOPLAYER_RESET'
export const AUDIOPLAYER_SET_AVAILABLE_QUALITIES = 'AUDIOPLAYER_SET_AVAILABLE_QUALITIES'
export const AUDIOPLAYER_SET_CAUGHT_UP_WITH_BUFFER_COUNT = 'AUDIOPLAYER_SET_CAUGHT_UP_WITH_BUFFER_COUNT'
export const AUDIOPLAYER_SET_CURRENT_EPISODE = 'AUDIOPLAYER_SET_CURRENT_EPISODE'
export const AUDIOPLAYER_SET_CURRENT_SOURCE_URL = 'AUDIOPLAYER_SET_CURRENT_SOURCE_URL'
export const AUDIOPLAYER_SET_DISABLED_PENTHERA_AUTO_ANALYTICS = 'AUDIOPLAYER_SET_DISABLED_PENTHERA_AUTO_ANALYTICS'
export const AUDIOPLAYER_SET_DISPLAY_VIDEO = 'AUDIOPLAYER_SET_DISPLAY_VIDEO'
export const AUDIOPLAYER_SET_DONT_SHOW_ERROR_IN_TRANSITION = 'AUDIOPLAYER_SET_DONT_SHOW_ERROR_IN_TRANSITION'
export const AUDIOPLAYER_SET_DURATION = 'AUDIOPLAYER_SET_DURATION'
export const AUDIOPLAYER_SET_EVENT_SOURCE = 'AUDIOPLAYER_SET_EVENT_SOURCE'
export const AUDIOPLAYER_SET_IN_TRANSITION = 'AUDIOPLAYER_SET_IN_TRANSITION'
export const AUDIOPLAYER_SET_IS_ATMOS_TRACK = 'AUDIOPLAYER_SET_IS_ATMOS_TRACK'
export const AUDIOPLAYER_SET_IS_RESTRICTED_BATTERY = 'AUDIOPLAYER_SET_IS_RESTRICTED_BATTERY'
export const AUDIOPLAYER_SET_IS_TRACK_PLAYER_SPATIAL_AUDIO_ENABLED = 'AUDIOPLAYER_SET_IS_TRACK_PLAYER_SPATIAL_AUDIO_ENABLED'
export const AUDIOPLAYER_SET_LANGUAGES = 'AUDIOPLAYER_SET_LANGUAGES'
export const AUDIOPLAYER_SET_LAST_SAVED_BOOKMARK_TIME = 'AUDIOPLAYER_SET_LAST_SAVED_BOOKMARK_TIME'
export const AUDIOPLAYER_SET_LOADING_FLOW = 'AUDIOPLAYER_SET_LOADING_FLOW'
export const AUDIOPLAYER_SET_LOADING_FLOW_STATE = 'AUDIOPLAYER_SET_LOADING_FLOW_STATE'
export const AUDIOPLAYER_SET_LOADING_TRACK = 'AUDIOPLAYER_SET_LOADING_TRACK'
export const AUDIOPLAYER_SET_MARK_AS_DONE = 'AUDIOPLAYER_SET_MARK_AS_DONE'
export const AUDIOPLAYER_SET_MEDIA_TYPE_PLAYING = 'AUDIOPLAYER_SET_MEDIA_TYPE_PLAYING'
export const AUDIOPLAYER_SET_OFFLINE_MODE = 'AUDIOPLAYER_SET_OFFLINE_MODE'
export const AUDIOPLAYER_SET_PERCENTAGE_COMPLETED = 'AUDIOPLAYER_SET_PERCENTAGE_COMPLETED'
export const AUDIOPLAYER_SET_PLAYER_INITIALIZED = 'AUDIOPLAYER_SET_PLAYER_INITIALIZED'
export const AUDIOPLAYER_SET_PLAYER_READY = 'AUDIOPLAYER_SET_PLAYER_READY'
export const AUDIOPLAYER_SET_PLAYER_SCREEN_SELECTED_MODE = 'AUDIOPLAYER_SET_PLAYER_SCREEN_SELECTED_MODE'
export const AUDIOPLAYER_SET_PLAYER_VISIBILITY = 'AUDIOPLAYER_SET_PLAYER_VISIBILITY'
export const AUDIOPLAYER_SET_PLAYHEAD_START_DURATION = 'AUDIOPLAYER_SET_PLAYHEAD_START_DURATION'
export const AUDIOPLAYER_SET_POSITION = 'AUDIOPLAYER_SET_POSITION'
export const AUDIOPLAYER_SET_PRESENTATION_MODE = 'AUDIOPLAYER_SET_PRESENTATION_MODE'
export const AUDIOPLAYER_SET_RESTRICTED_BATTERY_EPISODE_ID = 'AUDIOPLAYER_SET_RESTRICTED_BATTERY_EPISODE_ID'
export const AUDIOPLAYER_SET_SHOW_ERROR = 'AUDIOPLAYER_SET_SHOW_ERROR'
export const AUDIOPLAYER_SET_SLEEP_TIMER = 'AUDIOPLAYER_SET_SLEEP_TIMER'
export const AUDIOPLAYER_SET_SPEED = 'AUDIOPLAYER_SET_SPEED'
export const AUDIOPLAYER_SET_TRACK_ENDED = 'AUDIOPLAYER_SET_TRACK_ENDED'
export const AUDIOPLAYER_SET_UI_PLAYER_STATE = 'AUDIOPLAYER_SET_UI_PLAYER_STATE'
export const AUDIOPLAYER_SET_WAITING_FOR_METADATA = 'AUDIOPLAYER_SET_WAITING_FOR_METADATA'
export const AUDIOPLAYER_START_PROGRESS_TIMER = 'AUDIOPLAYER_START_PROGRESS_TIMER'
export const AUDIOPLAYER_STOP_PROGRESS_TIMER = 'AUDIOPLAYER_STOP_PROGRESS_TIMER'
export const AUDIOPLAYER_UPDATE_HEARTBEAT_INTERVALS = 'AUDIOPLAYER_UPDATE_HEARTBEAT_INTERVALS'

/** When the progress event for each 10 % of the episode was sent to analytics, in milliseconds. */
export type HeartbeatIntervals = Readonly<Record<number, number | null>>
const noHeartbeats: HeartbeatIntervals = {10: null, 20: null, 30: null, 40: null, 50: null, 60: null, 70: null, 80: null, 90: null, 100: null}

/** Positions and durations are in seconds, timestamps in milliseconds. */
export const initialState = {
  autoPlayOnLoad: false,
  currentEpisode: null as PlayerEpisode | null,
  /** The URL of the stream or stored file. */
  currentSourceUrl: null as string | null,
  /** From the player, in whole seconds. */
  duration: 0,
  isAtmosTrack: false,
  /** Android restricts background work of the app. */
  isRestrictedBattery: false,
  isPlaying: false,
  /** The episode for which the battery warning still has to be shown. */
  restrictedBatteryWarningEpisodeID: '',
  lastSavedBookmarkTime: null as number | null,
  /** The device was offline when the episode was set, so the episode and the queue come from the downloads. */
  offlineMode: false,
  paused: true,
  /** 0 to 100, with two decimals. */
  percentageCompleted: 0,
  playerInitialized: false,
  playerReady: false,
  position: 0,
  progressTimer: null as number | null,
  sleepTimerExpiration: null as number | null,
  sleepTimerValue: SLEEP_TIMER_OFF as SleepTimerValue,
  speed: 1,
  trackEnded: false,
  spatialAudioEnabled: false,
  isLoadingTrack: false,
  /** Between an ended track and the next one. */
  isInTransition: false,
  /** The next play command loads the episode again. */
  shouldRetryOnPlay: false,
  /** A playback error of this episode may be shown. */
  showError: false,
  fromTransition: false,
  playbackErrorVisible: false,
  loadingSessionsInProgress: [] as string[],
  downloadedEpisodesOnlyInPlaylist: false,
  /** True from the start of a load until its episode is in the store. Play commands are ignored meanwhile. */
  errorCancelPlayback: false,
  dontShowErrorInTransition: false,
  trackPlayerUIState: TRACK_PLAYER_UI_STATE_PAUSED as TrackPlayerUIState,
  loadingFlowUIState: LOADING_FLOW_UI_STATE_LOADING as LoadingFlowUIState,
  atmosDisabledForSession: false,
  caughtUpWithBufferCount: 0,
  canFetchRecentEpisode: false,
  /** The user has marked the episode as played in a car, or it has ended on a receiver: it counts as finished, wherever the phone's player is. */
  markAsDone: false,
  playerVisible: false,
  presentationMode: null as Mode | null,
  /** The episode is set, but its duration is not known yet. */
  waitingForMetadata: false,
  /** The user's choice on the player screen. */
  playerScreenSelectedMode: null as 'audio' | 'video' | null,
  resetScreenSelectedModeOnTransition: false,
  pentheraDisableAutoAnalytics: false,
  playbackStarted: false,
  displayVideo: false,
  mediaTypePlaying: null as MediaType | null,
  playSource: EVENT_SOURCE.REMOTE as EventSource,
  pauseSource: EVENT_SOURCE.REMOTE as EventSource,
  seekSource: EVENT_SOURCE.REMOTE as EventSource,
  availableQualities: [] as Quality[],
  /** The languages of the loaded video; null for audio files. */
  languages: null as Languages | null,
  minutesRemaining: null as number | null,
  heartbeatIntervals: noHeartbeats,
  /** Where the episode resumes, in seconds. Null until it has been loaded: see `getPlayerPhase`. */
  playheadStartPosition: undefined as number | null | undefined,
}
export type AudioPlayerState = typeof initialState

type Fields<Name extends keyof AudioPlayerState> = Pick<AudioPlayerState, Name>

export type AudioPlayerAction = ActionsOf<{
  [AUDIOPLAYER_CAN_FETCH_RECENT_EPISODE]: Fields<'canFetchRecentEpisode'>
  [AUDIOPLAYER_CANCEL_PLAYBACK]: undefined
  [AUDIOPLAYER_KEEP_EPISODE]: undefined
  [AUDIOPLAYER_PAUSE]: undefined
  [AUDIOPLAYER_PLAY]: {autoPlayOnLoad?: boolean}
  [AUDIOPLAYER_PLAYBACK_ERROR]: Fields<'shouldRetryOnPlay'>
  [AUDIOPLAYER_PLAYBACK_ERROR_VISIBLE]: {visible: boolean}
  [AUDIOPLAYER_PLAYING]: Fields<'isPlaying'> & {hasPicture?: boolean}
  [AUDIOPLAYER_RESET]: {uninitializePlayer?: boolean}
  [AUDIOPLAYER_SET_AVAILABLE_QUALITIES]: Quality[]
  [AUDIOPLAYER_SET_CAUGHT_UP_WITH_BUFFER_COUNT]: Fields<'caughtUpWithBufferCount'>
  [AUDIOPLAYER_SET_CURRENT_EPISODE]: {
    episode?: PlayerEpisode | null
    autoPlayOnLoad?: boolean
    showError?: boolean
    fromTransition?: boolean
    isFromDownloads?: boolean
    atmosDisabledForSession?: boolean
    /** Resets the user's choice between audio and video. */
    resetScreenMode?: boolean
    /** The same episode is loaded again. */
    isReload?: boolean
  }
  [AUDIOPLAYER_SET_CURRENT_SOURCE_URL]: Fields<'currentSourceUrl'>
  [AUDIOPLAYER_SET_DISABLED_PENTHERA_AUTO_ANALYTICS]: {disable: boolean}
  [AUDIOPLAYER_SET_DISPLAY_VIDEO]: Fields<'displayVideo'>
  [AUDIOPLAYER_SET_DONT_SHOW_ERROR_IN_TRANSITION]: {dontShow: boolean}
  [AUDIOPLAYER_SET_DURATION]: Fields<'duration'>
  [AUDIOPLAYER_SET_EVENT_SOURCE]: {eventType: EventType; eventSource: EventSource}
  [AUDIOPLAYER_SET_IN_TRANSITION]: {inTransition: boolean}
  [AUDIOPLAYER_SET_IS_ATMOS_TRACK]: Fields<'isAtmosTrack'>
  [AUDIOPLAYER_SET_IS_RESTRICTED_BATTERY]: Fields<'isRestrictedBattery'>
  [AUDIOPLAYER_SET_IS_TRACK_PLAYER_SPATIAL_AUDIO_ENABLED]: Fields<'spatialAudioEnabled'>
  [AUDIOPLAYER_SET_LANGUAGES]: Fields<'languages'>
  [AUDIOPLAYER_SET_LAST_SAVED_BOOKMARK_TIME]: Fields<'lastSavedBookmarkTime'>
  [AUDIOPLAYER_SET_LOADING_FLOW]: {loading: boolean; loadingSessionID: string}
  [AUDIOPLAYER_SET_LOADING_FLOW_STATE]: {loadingState: LoadingFlowUIState}
  [AUDIOPLAYER_SET_LOADING_TRACK]: {loading: boolean}
  [AUDIOPLAYER_SET_MARK_AS_DONE]: Fields<'markAsDone'>
  [AUDIOPLAYER_SET_MEDIA_TYPE_PLAYING]: Fields<'mediaTypePlaying'>
  [AUDIOPLAYER_SET_OFFLINE_MODE]: Fields<'offlineMode'>
  [AUDIOPLAYER_SET_PERCENTAGE_COMPLETED]: Fields<'percentageCompleted'>
  [AUDIOPLAYER_SET_PLAYER_INITIALIZED]: undefined
  [AUDIOPLAYER_SET_PLAYER_READY]: Fields<'playerReady'>
  [AUDIOPLAYER_SET_PLAYER_SCREEN_SELECTED_MODE]: Fields<'playerScreenSelectedMode' | 'resetScreenSelectedModeOnTransition'>
  [AUDIOPLAYER_SET_PLAYER_VISIBILITY]: Fields<'playerVisible'>
  [AUDIOPLAYER_SET_PLAYHEAD_START_DURATION]: {seekTo: number | null}
  [AUDIOPLAYER_SET_POSITION]: Fields<'position'>
  [AUDIOPLAYER_SET_PRESENTATION_MODE]: Fields<'presentationMode'>
  [AUDIOPLAYER_SET_RESTRICTED_BATTERY_EPISODE_ID]: Fields<'restrictedBatteryWarningEpisodeID'>
  [AUDIOPLAYER_SET_SHOW_ERROR]: Fields<'showError'>
  [AUDIOPLAYER_SET_SLEEP_TIMER]: Fields<'sleepTimerValue' | 'sleepTimerExpiration'>
  [AUDIOPLAYER_SET_SPEED]: Fields<'speed'>
  [AUDIOPLAYER_SET_TRACK_ENDED]: Fields<'trackEnded'>
  [AUDIOPLAYER_SET_UI_PLAYER_STATE]: {playerState: TrackPlayerUIState}
  [AUDIOPLAYER_SET_WAITING_FOR_METADATA]: Fields<'waitingForMetadata'>
  [AUDIOPLAYER_START_PROGRESS_TIMER]: Fields<'progressTimer'>
  [AUDIOPLAYER_STOP_PROGRESS_TIMER]: undefined
  [AUDIOPLAYER_UPDATE_HEARTBEAT_INTERVALS]: Fields<'heartbeatIntervals'>
}>

// Action creators without side effects. Those with logging or timers are in `src/playback/player/`.
/** `hasPicture`: playback has really started, so that something can be seen and heard. */
export const playerPlaying = (isPlaying: boolean, hasPicture = false) => ({type: AUDIOPLAYER_PLAYING, payload: {isPlaying, hasPicture}}) as const
/** Whether the episode plays once it is loaded. */
export const setAutoPlayOnLoad = (autoPlayOnLoad: boolean) => ({type: AUDIOPLAYER_PLAY, payload: {autoPlayOnLoad}}) as const
export const setLoadingTrack = ({loading}: {loading: boolean}) => ({type: AUDIOPLAYER_SET_LOADING_TRACK, payload: {loading}}) as const
export const setInTransition = ({inTransition}: {inTransition: boolean}) => ({type: AUDIOPLAYER_SET_IN_TRANSITION, payload: {inTransition}}) as const
export const setPlayheadStartPosition = (seekTo: number | null) => ({type: AUDIOPLAYER_SET_PLAYHEAD_START_DURATION, payload: {seekTo}}) as const
export const setRetryOnPlay = (shouldRetryOnPlay: boolean) => ({type: AUDIOPLAYER_PLAYBACK_ERROR, payload: {shouldRetryOnPlay}}) as const
export const setPlaybackErrorVisible = (visible: boolean) => ({type: AUDIOPLAYER_PLAYBACK_ERROR_VISIBLE, payload: {visible}}) as const
export const setIsTrackPlayerSpatialAudioEnabled = (payload: Fields<'spatialAudioEnabled'>) =>
  ({type: AUDIOPLAYER_SET_IS_TRACK_PLAYER_SPATIAL_AUDIO_ENABLED, payload}) as const
export const setIsAtmosTrack = (payload: Fields<'isAtmosTrack'>) => ({type: AUDIOPLAYER_SET_IS_ATMOS_TRACK, payload}) as const
export const setIsRestrictedBattery = (payload: Fields<'isRestrictedBattery'>) => ({type: AUDIOPLAYER_SET_IS_RESTRICTED_BATTERY, payload}) as const
export const setRestrictedBatteryEpisodeID = (payload: Fields<'restrictedBatteryWarningEpisodeID'>) =>
  ({type: AUDIOPLAYER_SET_RESTRICTED_BATTERY_EPISODE_ID, payload}) as const
export const setDuration = ({duration}: Fields<'duration'>) => ({type: AUDIOPLAYER_SET_DURATION, payload: {duration: Math.round(duration)}}) as const
export const setPosition = (payload: Fields<'position'>) => ({type: AUDIOPLAYER_SET_POSITION, payload}) as const
export const setPercentageCompleted = ({percentageCompleted}: Fields<'percentageCompleted'>) =>
  ({type: AUDIOPLAYER_SET_PERCENTAGE_COMPLETED, payload: {percentageCompleted: Math.round(percentageCompleted * 100) / 100}}) as const
export const setShowError = (showError: boolean) => ({type: AUDIOPLAYER_SET_SHOW_ERROR, payload: {showError}}) as const
/** For a load that was rejected before it changed anything: the previous episode stays loaded. */
export const keepEpisode = () => ({type: AUDIOPLAYER_KEEP_EPISODE}) as const
export const setTrackEnded = (trackEnded: boolean) => ({type: AUDIOPLAYER_SET_TRACK_ENDED, payload: {trackEnded}}) as const
export const setOfflineMode = (offlineMode: boolean) => ({type: AUDIOPLAYER_SET_OFFLINE_MODE, payload: {offlineMode}}) as const
export const setPlayerReady = (playerReady: boolean) => ({type: AUDIOPLAYER_SET_PLAYER_READY, payload: {playerReady}}) as const
export const setDontShowErrorInTransition = (dontShow: boolean) => ({type: AUDIOPLAYER_SET_DONT_SHOW_ERROR_IN_TRANSITION, payload: {dontShow}}) as const
export const setCaughtUpWithBufferCount = (caughtUpWithBufferCount: number) =>
  ({type: AUDIOPLAYER_SET_CAUGHT_UP_WITH_BUFFER_COUNT, payload: {caughtUpWithBufferCount}}) as const
export const setPresentationMode = (presentationMode: Mode | null) => ({type: AUDIOPLAYER_SET_PRESENTATION_MODE, payload: {presentationMode}}) as const
export const setWaitingForMetadata = (waitingForMetadata: boolean) => ({type: AUDIOPLAYER_SET_WAITING_FOR_METADATA, payload: {waitingForMetadata}}) as const
export const setPlayerScreenSelectedMode = (playerScreenSelectedMode: 'audio' | 'video' | null, resetScreenSelectedModeOnTransition = false) =>
  ({type: AUDIOPLAYER_SET_PLAYER_SCREEN_SELECTED_MODE, payload: {playerScreenSelectedMode, resetScreenSelectedModeOnTransition}}) as const
export const setDisplayingVideo = (payload: Fields<'displayVideo'>) => ({type: AUDIOPLAYER_SET_DISPLAY_VIDEO, payload}) as const
export const setMediaTypePlaying = (payload: Fields<'mediaTypePlaying'>) => ({type: AUDIOPLAYER_SET_MEDIA_TYPE_PLAYING, payload}) as const
export const setEventSource = (payload: {eventType: EventType; eventSource: EventSource}) => ({type: AUDIOPLAYER_SET_EVENT_SOURCE, payload}) as const
export const resetEventSource = ({eventType}: {eventType: EventType}) => setEventSource({eventType, eventSource: EVENT_SOURCE.REMOTE})
export const setAvailableQualities = (payload: Quality[]) => ({type: AUDIOPLAYER_SET_AVAILABLE_QUALITIES, payload}) as const
export const setLanguages = (languages: Languages) => ({type: AUDIOPLAYER_SET_LANGUAGES, payload: {languages}}) as const
export const updateHeartbeatIntervals = (heartbeatIntervals: HeartbeatIntervals) =>
  ({type: AUDIOPLAYER_UPDATE_HEARTBEAT_INTERVALS, payload: {heartbeatIntervals}}) as const

const minutesLeft = (duration: number, percentageCompleted: number) =>
  duration && percentageCompleted >= 0 && percentageCompleted <= 100 ? Math.floor((duration * (1 - percentageCompleted / 100)) / 60) : null
const without = (ids: string[], id: string) => ids.filter(other => other !== id)

export function audioReducer(state: AudioPlayerState = initialState, action: AudioPlayerAction): AudioPlayerState {
  switch (action.type) {
    case AUDIOPLAYER_CAN_FETCH_RECENT_EPISODE:
    case AUDIOPLAYER_PLAYBACK_ERROR:
    case AUDIOPLAYER_SET_CAUGHT_UP_WITH_BUFFER_COUNT:
    case AUDIOPLAYER_SET_CURRENT_SOURCE_URL:
    case AUDIOPLAYER_SET_DISPLAY_VIDEO:
    case AUDIOPLAYER_SET_DURATION:
    case AUDIOPLAYER_SET_IS_ATMOS_TRACK:
    case AUDIOPLAYER_SET_IS_RESTRICTED_BATTERY:
    case AUDIOPLAYER_SET_IS_TRACK_PLAYER_SPATIAL_AUDIO_ENABLED:
    case AUDIOPLAYER_SET_LANGUAGES:
    case AUDIOPLAYER_SET_LAST_SAVED_BOOKMARK_TIME:
    case AUDIOPLAYER_SET_MARK_AS_DONE:
    case AUDIOPLAYER_SET_MEDIA_TYPE_PLAYING:
    case AUDIOPLAYER_SET_OFFLINE_MODE:
    case AUDIOPLAYER_SET_PLAYER_READY:
    case AUDIOPLAYER_SET_PLAYER_SCREEN_SELECTED_MODE:
    case AUDIOPLAYER_SET_PLAYER_VISIBILITY:
    case AUDIOPLAYER_SET_POSITION:
    case AUDIOPLAYER_SET_PRESENTATION_MODE:
    case AUDIOPLAYER_SET_RESTRICTED_BATTERY_EPISODE_ID:
    case AUDIOPLAYER_SET_SHOW_ERROR:
    case AUDIOPLAYER_SET_SLEEP_TIMER:
    case AUDIOPLAYER_SET_SPEED:
    case AUDIOPLAYER_SET_TRACK_ENDED:
    case AUDIOPLAYER_SET_WAITING_FOR_METADATA:
    case AUDIOPLAYER_START_PROGRESS_TIMER:
    case AUDIOPLAYER_UPDATE_HEARTBEAT_INTERVALS:
      return {...state, ...action.payload}
    case AUDIOPLAYER_PLAYBACK_ERROR_VISIBLE:
      return {...state, playbackErrorVisible: action.payload.visible}
    case AUDIOPLAYER_SET_AVAILABLE_QUALITIES:
      return {...state, availableQualities: [...action.payload]}
    case AUDIOPLAYER_SET_DISABLED_PENTHERA_AUTO_ANALYTICS:
      return {...state, pentheraDisableAutoAnalytics: action.payload.disable}
    case AUDIOPLAYER_SET_DONT_SHOW_ERROR_IN_TRANSITION:
      return {...state, dontShowErrorInTransition: action.payload.dontShow}
    case AUDIOPLAYER_SET_LOADING_FLOW_STATE:
      return {...state, loadingFlowUIState: action.payload.loadingState}
    case AUDIOPLAYER_SET_LOADING_TRACK:
      return {...state, isLoadingTrack: action.payload.loading}
    case AUDIOPLAYER_SET_PLAYHEAD_START_DURATION:
      return {...state, playheadStartPosition: action.payload.seekTo}
    case AUDIOPLAYER_SET_UI_PLAYER_STATE:
      return {...state, trackPlayerUIState: action.payload.playerState}

    case AUDIOPLAYER_CANCEL_PLAYBACK:
      return {...state, errorCancelPlayback: true}
    case AUDIOPLAYER_KEEP_EPISODE:
      return {...state, errorCancelPlayback: false, loadingFlowUIState: LOADING_FLOW_UI_STATE_READY, isLoadingTrack: false, paused: !state.isPlaying}
    case AUDIOPLAYER_PAUSE:
      return {...state, paused: true}
    case AUDIOPLAYER_SET_PLAYER_INITIALIZED:
      return {...state, playerInitialized: true}
    case AUDIOPLAYER_STOP_PROGRESS_TIMER:
      return {...state, progressTimer: null}

    case AUDIOPLAYER_SET_LOADING_FLOW: {
      const {loading, loadingSessionID} = action.payload
      const sessions = state.loadingSessionsInProgress
      const loadingSessionsInProgress = loading ? [...sessions, loadingSessionID] : without(sessions, loadingSessionID)
      return {...state, isLoadingTrack: loading, loadingSessionsInProgress}
    }

    case AUDIOPLAYER_PLAY:
      return {...state, autoPlayOnLoad: action.payload.autoPlayOnLoad ?? false}
    case AUDIOPLAYER_PLAYING: {
      const {isPlaying, hasPicture = false} = action.payload
      return {...state, isPlaying, paused: !isPlaying, playbackStarted: state.playbackStarted || hasPicture}
    }
    // A transition ends with the load of the next episode, so the player is loading in both cases.
    case AUDIOPLAYER_SET_IN_TRANSITION:
      return {...state, isInTransition: action.payload.inTransition, isLoadingTrack: true, paused: true}
    case AUDIOPLAYER_SET_PERCENTAGE_COMPLETED: {
      const {percentageCompleted} = action.payload
      return {...state, percentageCompleted, minutesRemaining: minutesLeft(state.duration, percentageCompleted)}
    }
    // A command without effect, such as play while playing, does not set the source.
    case AUDIOPLAYER_SET_EVENT_SOURCE: {
      const {eventType, eventSource} = action.payload
      return {
        ...state,
        playSource: eventType === EVENT_TYPE.EVENT_PLAY && !state.isPlaying ? eventSource : state.playSource,
        pauseSource: eventType === EVENT_TYPE.EVENT_PAUSE && state.isPlaying ? eventSource : state.pauseSource,
        seekSource: eventType === EVENT_TYPE.EVENT_SEEK ? eventSource : state.seekSource,
      }
    }
    case AUDIOPLAYER_RESET:
      return {
        ...initialState,
        spatialAudioEnabled: state.spatialAudioEnabled,
        isRestrictedBattery: state.isRestrictedBattery,
        playerInitialized: state.playerInitialized && !action.payload.uninitializePlayer,
        playerReady: state.playerReady && !action.payload.uninitializePlayer,
      }
    case AUDIOPLAYER_SET_CURRENT_EPISODE:
      return withEpisode(state, action.payload)
    default:
      return state
  }
}

/** Resets the state of the previous episode, but keeps the user's choices. */
function withEpisode(
  state: AudioPlayerState,
  payload: Extract<AudioPlayerAction, {type: typeof AUDIOPLAYER_SET_CURRENT_EPISODE}>['payload'],
): AudioPlayerState {
  const {episode = null, autoPlayOnLoad = false, showError = false, fromTransition = false, isFromDownloads = false} = payload
  return {
    ...state,
    currentEpisode: episode,
    percentageCompleted: payload.isReload ? state.percentageCompleted : getEpisodeProgress(episode),
    autoPlayOnLoad,
    showError,
    fromTransition,
    downloadedEpisodesOnlyInPlaylist: isFromDownloads,
    atmosDisabledForSession: fromTransition ? state.atmosDisabledForSession : (payload.atmosDisabledForSession ?? false),
    playerScreenSelectedMode: payload.resetScreenMode || state.resetScreenSelectedModeOnTransition ? null : state.playerScreenSelectedMode,
    resetScreenSelectedModeOnTransition: false,
    duration: 0,
    position: 0,
    minutesRemaining: null,
    isPlaying: false,
    paused: true,
    trackPlayerUIState: TRACK_PLAYER_UI_STATE_PAUSED,
    playheadStartPosition: null,
    errorCancelPlayback: false,
    trackEnded: false,
    caughtUpWithBufferCount: 0,
    waitingForMetadata: true,
    playbackStarted: false,
    availableQualities: [],
    languages: null,
    currentSourceUrl: null,
    mediaTypePlaying: null,
    heartbeatIntervals: payload.isReload ? state.heartbeatIntervals : noHeartbeats,
  }
}
