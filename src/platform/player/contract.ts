import type {ReactNode} from 'react'
import type {StyleProp, ViewProps, ViewStyle} from 'react-native'

export type Quality = {uid: number; bandwidth: number} // bits per second
/** The available audio and subtitle tracks, and the index of the selected one in each list; null while no subtitles are shown. */
export type Languages = {sounds: string[]; sound: number | null; subtitles: string[]; subtitle: number | null}
export type Track = {id: string; url: string; sources: {type: string}[]}
export type Mode = 'inline' | 'fullscreen' | 'picture-in-picture'
export type PlayerClient = {
  source: unknown
  _playerVersion: {version: string}
  abr: {preferredPeakBitRate: number}
  targetVideoQuality?: number | null
}

/** True if the lock screen, headphones or the system caused the event, not a call of `play` or `pause`. */
type By = {isRemote: boolean}
/**
 * `app`: a call of `seek`. The others come from outside, such as the lock screen: `skip` from its skip buttons, `choice` from its progress bar.
 */
export type MovedBy = 'app' | 'skip' | 'choice'

export type Handlers = {
  onPlay(by: By): void
  onPlaying(): void
  onPause(by: By): void
  onWaiting(): void
  onSourceChange(): void
  onLoadStart(): void
  onCanPlay(): void
  onLoadedData(): void
  onTimeChanged(e: {currentTime: number}): void // ms
  onDurationChange(e: {duration: number}): void // ms
  onEnd(e: {date: number}): void // ms
  onSeeking(e: {initialSeekVal: number; eventData: {date: number}; by: MovedBy}): void // s, date ms
  onSeeked(e: {finalSeekValue: number}): void // s, once the player is there
  onPreviousPress(): void // the button in cars and on headsets
  onReadyStateChange(e: {readyState: 0 | 1 | 2 | 3 | 4}): void
  onError(e: {message: string; wasPlaying: boolean}): void // `onPause` comes first, if it was playing or waiting to
  onPresentationModeChange(e: {presentationMode: Mode; previousPresentationMode: Mode}): void
  onMediaTrackList(e: {subType: 'add' | 'remove'; trackType: 'video' | 'audio'; track: Quality[]}): void
  onActiveQualityChanged(e: {subType: 'changed'; qualities: {bandwidth: number}}): void
  onLanguagesChange(languages: Languages): void
}

export type TrackRequest = {
  id: string
  url: string
  title: string
  subtitle: string
  image: string
  mime: string
  metadataString: string
  headers: Record<string, string>
}

export type PlayerControlModule = {
  setup(o: {playerClient: PlayerClient} & Handlers): Promise<void>
  getPlayer(): PlayerClient | null
  createTrack(o: TrackRequest): Promise<Track>
  /**
   * Replaces the track. The new one is silent, and at its start, until `play`. With `shouldPauseOnLoad: false` the player isn't paused in between, or
   * Android might not let it play again in the background.
   */
  load(o: {track: Track; shouldPauseOnLoad: boolean}): void
  clearSource(): void // empties the player and the lock screen
  getCurrentSourceUrl(): string | null
  play(): Promise<void>
  pause(): Promise<void>
  reset(): Promise<void> // silences the track, which reports nothing more. Call `load` or `clearSource` next
  seek(o: {seekToTime: number}): Promise<void> // s
  getProgress(): {position: number; buffered: number; duration: number} // s, 0 when unknown. During a seek, the position is its target
  getDuration(): number // s, 0 when unknown
  getPlaybackSpeed(): number
  setPlaybackSpeed(o: {speed: number}): void
  setVolume(o: {volume: number}): void // 0 to 1
  setLanguage(o: Partial<Pick<Languages, 'sound' | 'subtitle'>>): void
  fullScreen(): void
  minimize(): void
  enterPictureInPicture(): void
  setKeepScreenOn(on: boolean): void
  enablePictureInPictureOnBackground(): void
  disablePictureInPictureOnBackground(): void
}

/** Shows the singleton episode player. The children are its controls, rendered above the video. */
export type PlayerSurfaceProps = {onPlayerReady(player: PlayerClient): void; style?: StyleProp<ViewStyle>; children?: ReactNode}

/** Trailers and hero videos. Times are seconds, `progressInterval` is milliseconds. */
export type VideoViewProps = Omit<ViewProps, 'children'> & {
  source: {uri: string; title?: string; subtitle?: string} // title and subtitle are for the lock screen
  /** The lock screen and headset buttons control this video, not the paused episode. */
  takesCommands?: boolean
  paused?: boolean
  muted?: boolean
  resizeMode?: 'contain' | 'cover' | 'stretch'
  progressInterval?: number
  onLoadStart?(): void
  onLoad?(e: {duration: number; naturalSize: {width: number; height: number}}): void
  onResize?(naturalSize: {width: number; height: number}): void // iOS doesn't know the size yet in `onLoad`
  onPicture?(): void // the first frame is visible
  onProgress?(e: {currentTime: number}): void
  onEnd?(): void
  onError?(e: {error: VideoError}): void
  onCommand?(e: {isPlaying: boolean}): void // paused or resumed on the lock screen, by a headset or in the system's full screen player
  onFullscreenExit?(): void
}
/** `reason` is for the log, because the description doesn't say what went wrong. */
export type VideoError = {localizedDescription: string; reason?: string}
export type VideoViewHandle = {seek(seconds: number): void; presentFullscreen(): void; dismissFullscreen(): void}
