import {createContext} from 'react'
import type {EventName} from '#/data/analytics/events'

// What the devices that play can be told. `media.ts` chooses between them.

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

/** What a cast receiver is told by the cast session alone: everybody else tells `media()`, which asks the receiver while it is connected. */
export type ReceiverCommands = Omit<DeviceCommands, 'setPlaybackRate'> & {
  /** False while the receiver is loading and takes no speed. */
  setPlaybackRate(rate: number): Promise<boolean>
}

export type MediaAPI = {
  play(): Promise<void>
  trackAnalytics(event: EventName): void
  pause(): Promise<void>
  /** Analytics count it as a drag of the scrub bar. */
  seek(positionSeconds: number): void
  /** Goes to the start, and plays on if it played. */
  restart(): void
  skipForward(resumeAfter?: boolean): void
  skipBackward(resumeAfter?: boolean): void
  loadMedia(media: LoadedMedia): void
  setPlaybackRate(rate: number): Promise<void>
}
export const MediaAPIContext = createContext({} as MediaAPI)
