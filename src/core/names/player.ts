export const SLEEP_TIMER_OFF = 'OFF'
export const SLEEP_TIMER_EPISODE_END = 'EPISODE_END'
/** Off, the end of the episode, or a whole number of minutes. */
export type SleepTimerValue = typeof SLEEP_TIMER_OFF | typeof SLEEP_TIMER_EPISODE_END | number

export const BLANK_TRACK_ID = '5-seconds-of-silence'

export const TRACK_PLAYER_UI_STATE_PLAYING = 'TRACK_PLAYER_UI_STATE_PLAYING'
export const TRACK_PLAYER_UI_STATE_PAUSED = 'TRACK_PLAYER_UI_STATE_PAUSED'
export const TRACK_PLAYER_UI_STATE_BUFFERING = 'TRACK_PLAYER_UI_STATE_BUFFERING'
export type TrackPlayerUIState = typeof TRACK_PLAYER_UI_STATE_PLAYING | typeof TRACK_PLAYER_UI_STATE_PAUSED | typeof TRACK_PLAYER_UI_STATE_BUFFERING

export const LOADING_FLOW_UI_STATE_LOADING = 'LOADING_FLOW_UI_STATE_LOADING'
export const LOADING_FLOW_UI_STATE_READY = 'LOADING_FLOW_UI_STATE_READY'
export type LoadingFlowUIState = typeof LOADING_FLOW_UI_STATE_LOADING | typeof LOADING_FLOW_UI_STATE_READY

export const ERROR_AUDIO_HOST_401 = 'ERROR_AUDIO_HOST_401'
export const ERROR_INTERNET_OFFLINE = 'ERROR_INTERNET_OFFLINE'
export const ERROR_OTHER = 'ERROR_OTHER'
export type PlaybackErrorCode = typeof ERROR_AUDIO_HOST_401 | typeof ERROR_INTERNET_OFFLINE | typeof ERROR_OTHER

export const AVPlayerEvents = {
  Play: 'play',
  Playing: 'playing',
  Loading: 'loading',
  Buffering: 'buffering',
  Ready: 'ready',
  Paused: 'paused',
  Error: 'error',
  None: 'none',
  Ended: 'ended',
  Stopped: 'stopped',
  PlaybackError: 'playback-error',
  PlaybackQueueEnded: 'playback-queue-ended',
  PlaybackActiveTrackChanged: 'playback-active-track-changed',
  PlaybackProgressUpdated: 'playback-progress-updated',
  RemotePlay: 'remote-play',
  RemotePause: 'remote-pause',
  RemoteStop: 'remote-stop',
  RemoteNext: 'remote-next',
  RemotePrevious: 'remote-previous',
  RemoteJumpForward: 'remote-jump-forward',
  RemoteJumpBackward: 'remote-jump-backward',
  RemoteSeek: 'remote-seek',
  RemoteDuck: 'remote-duck',
} as const
export type AVPlayerEvent = (typeof AVPlayerEvents)[keyof typeof AVPlayerEvents]

// `readyState` of a media element, as text for logs
export const READY_STATES = {
  0: 'Have Nothing',
  1: 'Have Metadata',
  2: 'Have Current Data',
  3: 'Have Future Data',
  4: 'Have Enough Data',
} as const

export const EVENT_TYPE = {EVENT_PAUSE: 'EVENT_PAUSE', EVENT_PLAY: 'EVENT_PLAY', EVENT_SEEK: 'EVENT_SEEK'} as const
export type EventType = (typeof EVENT_TYPE)[keyof typeof EVENT_TYPE]

// Where a play, pause or seek command came from.
export const EVENT_SOURCE = {
  FROM_APP_INTENTIONAL: 'From App Intentional',
  FROM_APP_IGNORE: 'From App, Ignore',
  REMOTE: 'From Remote Source',
  FROM_APP_MANUAL: 'From App Manual',
} as const
export type EventSource = (typeof EVENT_SOURCE)[keyof typeof EVENT_SOURCE]
