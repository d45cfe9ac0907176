import {createContext} from 'react'
import type {LinkToSave} from './pendingLink'
import type {Shared} from './shareDeeplink'
import type {ParsedDeeplink} from './table'

type NoLink = {route: null; navProps?: undefined; mode?: undefined}

/** The link that waits to be followed, and what screens do with links. Actions dispatch the same functions themselves. */
export type Deeplinks = {
  clearDeeplink(): void
  /** For a link that the user presses on a screen. */
  saveDeepLink(link: Pick<LinkToSave, 'deeplinkPath'>): void
  /** A screen hands over its `isFocused`; what lies over the screens need not. */
  shareDeeplink(shared: Shared, isInFront?: () => boolean): Promise<void>
} & (ParsedDeeplink | NoLink)

export const DeeplinkContext = createContext({route: null} as Deeplinks)
