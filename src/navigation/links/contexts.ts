import {createContext} from 'react'
import type {LinkToSave} from './pendingLink'
import type {Shared} from './shareDeeplink'
import type {ParsedDeeplink} from './table'

type NoLink = {route: null; navProps?: undefined; mode?: undefined}

/** The pending deep link, and functions for screens. Thunks dispatch the same functions directly. */
export type Deeplinks = {
  clearDeeplink(): void
  /** For a link that the user presses on a screen. */
  saveDeepLink(link: Pick<LinkToSave, 'deeplinkPath'>): void
  /** Screens pass their `isFocused`. Modals and the player don't need to. */
  shareDeeplink(shared: Shared, isInFront?: () => boolean): Promise<void>
} & (ParsedDeeplink | NoLink)

export const DeeplinkContext = createContext({route: null} as Deeplinks)
