import {createContext} from 'react'
import type {EventName} from '#/data/analytics/events'

// The commands of the devices that can play. `media.ts` chooses the device.

/** An episode that has just been loaded. `startTime` is in seconds. */
export type LoadedMedia = {fromAutoplay?: boolean; autoplay?: boolean; startTime?: number}
type LoadedMediaWithAnalytics = LoadedMedia & {playAnalyticCallback?: () => void}

/**
 * Why the position has changed. Playing and skipping continue from the user's newest position on all devices. A choice, such as a drag of the
 * progress bar, replaces it. `app`: the app itself has seeked, such as to resume.
 */
export type MoveCause = 'play' | 'skip' | 'choice' | 'app'

/** Commands that both the phone's player and a cast receiver support. */
export type DeviceCommands = {
  play(): void | Promise<void>
  pause(): void | Promise<void>
  /** For the phone only: resumes playback if the skip left it paused. */
  skipForward(resumeAfter?: boolean): void | Promise<void>
  skipBackward(resumeAfter?: boolean): void | Promise<void>
  loadMedia(media: LoadedMediaWithAnalytics): void | Promise<void>
  setPlaybackRate(rate: number): void
}

/** The commands of a cast receiver. Screens call `media()`, which forwards to the receiver while it is connected. */
export type ReceiverCommands = Omit<DeviceCommands, 'setPlaybackRate'> & {
  /** In seconds of the phone's version of the episode. `setSeekPosition` has already updated the position. */
  seek(positionSeconds: number): void | Promise<void>
  /** Loads the episode again, at the phone's position. This tells the user’s other phones that it is the newest one. */
  reload(): Promise<void>
  /** Call when another device has a newer position: takes over the receiver's if it continues that one, apart from skips. Otherwise returns false. */
  takePosition(skippedSeconds: number): boolean
  /** False while it plays an episode that someone else has loaded. */
  isForUser(): boolean
  /** Resolves to false while the receiver is loading and cannot change its speed. */
  setPlaybackRate(rate: number): Promise<boolean>
}

export type MediaAPI = {
  play(): Promise<void>
  trackAnalytics(event: EventName): void
  pause(): Promise<void>
  /** Has no effect before the episode is loaded. Tracked as a drag of the progress bar; `by` is `choice` by default. */
  seek(positionSeconds: number, by?: 'choice' | 'skip'): void
  /** Seeks to the start, and keeps playing if it was playing. */
  restart(): void
  skipForward(resumeAfter?: boolean): void
  skipBackward(resumeAfter?: boolean): void
  loadMedia(media: LoadedMedia): void
  setPlaybackRate(rate: number): Promise<void>
}
export const MediaAPIContext = createContext({} as MediaAPI)
