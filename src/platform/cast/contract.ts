import type {StyleProp, ViewStyle} from 'react-native'
import type {Off} from '../contract'

export type CastState = 'idle' | 'buffering' | 'loading' | 'paused' | 'playing'
export type QueueItem = {mediaInfo: {contentId: string}}
export type MediaStatus = {
  playerState: CastState
  idleReason?: 'finished' | 'cancelled' | 'error'
  streamPosition: number // s
  mediaInfo?: {contentId: string; streamDuration?: number; customData?: {id: string}}
  currentQueueItem?: QueueItem
  queueItems?: QueueItem[]
}

export type CastClient = {
  getMediaStatus(): Promise<MediaStatus | null>
  loadMedia(request: object): Promise<void>
  play(): Promise<void>
  pause(): Promise<void>
  seek(o: {position: number}): Promise<void>
  setPlaybackRate(rate: number): Promise<void>
}

export type CastSession = {getCastDevice(): Promise<{deviceId: string}>}
export type SessionManager = {
  onStarting(cb: () => void): Off
  onStartFailed(cb: () => void): Off
  startSession(deviceId: string): Promise<void> // rejects if the device does not connect
  onEnded(cb: (session: CastSession, error?: string) => void): Off
}

export type Cast = {
  sessionManager(): SessionManager | null
  stop(): Promise<void> // ends the playback on the receiver and the session
  useClient(): CastClient | null
  useMediaStatus(): MediaStatus | null
  useStreamPosition(): number | null
  updateNowPlaying(position: number, rate: number): void // iOS lock screen, while casting
}

/** Opens the device picker. */
export type CastButtonProps = {tintColor?: string; style?: StyleProp<ViewStyle>; accessibilityLabel?: string}
