import {createContext} from 'react'
import type {DeviceCommands, DeviceState} from '#/playback/player/contexts'

/** The cast receiver. Without a provider nothing is connected. */
export type ChromecastValue = DeviceState & {
  connected: boolean
  /** The episode on the receiver, null when it is not known. */
  getId(): string | null
}
export const ChromecastContext = createContext({} as ChromecastValue)

/** The receiver's own commands, for the cast session alone: everybody else tells `media()`, which asks the receiver while it is connected. */
export type ChromecastAPI = Omit<DeviceCommands, 'seek' | 'setPlaybackRate'> & {
  /** `relative` counts from where the receiver is. */
  seek(positionSeconds: number, relative?: boolean): void
  /** False while the receiver is loading and takes no speed. */
  setPlaybackRate(rate: number): Promise<boolean>
}
