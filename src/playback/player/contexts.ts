import {createContext} from 'react'
import type {EventName} from '#/core/analytics/events'

// Playback as screens see it, whichever device plays. The providers stand in `view/` and, for a cast receiver, in `car/cast/`.

/** What a device that plays tells about itself. */
export type DeviceState = {
  paused: boolean
  /** 0 to 100. */
  percentageCompleted: number
  /** Seconds. */
  position: number
  isPlaying: boolean
  loading: boolean
}

/** An episode that has just been loaded. `startTime` is in seconds. */
export type LoadedMedia = {fromAutoplay?: boolean; autoplay?: boolean; startTime?: number}
type LoadedMediaWithAnalytics = LoadedMedia & {playAnalyticCallback?: () => void}

/** What the phone's player and a cast receiver can both be told. */
export type DeviceCommands = {
  play(): void | Promise<void>
  pause(): void | Promise<void>
  seek(positionSeconds: number): void | Promise<void>
  /** `resumeAfter` is for the phone: it plays on if the jump left it paused. */
  skipForward(resumeAfter?: boolean): void | Promise<void>
  skipBackward(resumeAfter?: boolean): void | Promise<void>
  loadMedia(media: LoadedMediaWithAnalytics): void | Promise<void>
  setPlaybackRate(rate: number): void
}

export const MobileTrackPlayerContext = createContext({} as DeviceState)
export const MobileTrackPlayerAPIContext = createContext({} as DeviceCommands)

export type MediaAPI = {
  play(): Promise<void>
  trackAnalytics(event: EventName): void
  pause(): Promise<void>
  seek(positionSeconds: number): void
  skipForward(resumeAfter?: boolean): void
  skipBackward(resumeAfter?: boolean): void
  loadMedia(media: LoadedMedia): void
  setPlaybackRate(rate: number): Promise<void>
}
export const MediaAPIContext = createContext({} as MediaAPI)

export const MediaPlaybackContext = createContext({} as {fetchAndOrSetInitialEpisode(): Promise<boolean>})

export type MediaValue = Pick<DeviceState, 'percentageCompleted' | 'position' | 'loading'> & {
  currentPlayer: DeviceState
  /** For commands that come from the lock screen, a headset or another remote source. */
  remotePlay(): Promise<void>
  remotePause(): Promise<void>
  disconnectMediaPlayer(): void
}
export const MediaContext = createContext({} as MediaValue)
