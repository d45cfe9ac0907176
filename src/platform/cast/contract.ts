import type {StyleProp, ViewStyle} from 'react-native'
import type {Off} from '../contract'

export type CastState = 'idle' | 'buffering' | 'loading' | 'paused' | 'playing'
export type MediaStatus = {
  playerState: CastState
  idleReason?: 'finished' | 'cancelled' | 'error'
  streamPosition: number // s
  /** By `steadyNow()`. */
  reportedAt: number
  playbackRate?: number
  /** All phones get `customData` as it was sent with the episode. */
  mediaInfo?: {contentId: string; streamDuration?: number; customData?: {id: string; mark?: string}}
}

/** `onStatus` is called at each change, and `onPosition` about every second, in seconds. */
export type ReceiverWatcher = {onStatus(status: MediaStatus | null): void; onPosition(position: number): void}

export type CastClient = {
  watch(watcher: ReceiverWatcher): Off
  /** Asks the receiver, because a phone that has just connected does not know the status. Rejects while there is no connection. */
  getMediaStatus(): Promise<MediaStatus | null>
  loadMedia(request: object): Promise<void>
  play(): Promise<void>
  pause(): Promise<void>
  seek(o: {position: number}): Promise<void>
  setPlaybackRate(rate: number): Promise<void>
}

export type CastSession = {getCastDevice(): Promise<{deviceId: string}>}
export type SessionManager = {
  /** The user has chosen a receiver, or `startSession` was called. Not called when the system restores a connection. */
  onStarting(cb: () => void): Off
  onStartFailed(cb: () => void): Off
  startSession(deviceId: string): Promise<void> // rejects if the device does not connect
  onEnded(cb: (session: CastSession, error?: string) => void): Off
}

export type Cast = {
  sessionManager(): SessionManager | null
  stop(): Promise<void> // ends the playback on the receiver and the session
  /** Null without a connection, also while the system tries to restore it. */
  useClient(): CastClient | null
  updateNowPlaying(position: number, rate: number): void // iOS lock screen, while casting
}

/** Opens the device picker. */
export type CastButtonProps = {tintColor?: string; style?: StyleProp<ViewStyle>; accessibilityLabel?: string}
