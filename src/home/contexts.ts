import {createContext} from 'react'

/** What the active hero card shows. */
export type HeroInfo = {
  showName?: string | null
  showId?: string
  seasonName?: string | null
  seasonId?: string
  episodeName?: string | null
  episodeId?: string
  trailerFilename?: string
  showTypes?: string
  destination?: string | null
  actionType?: string | null
}

/** 1 while the row holds anything. */
export type Loaded = 0 | 1

/** What the rows of the home screen tell the screen. */
export type CollectionValue = {
  /** Null until a hero card has reported. */
  heroInfo: HeroInfo | null
  setHeroInfo(heroInfo: HeroInfo): void
  newEpisodesLoaded: Loaded
  setNewEpisodesLoaded(loaded: Loaded): void
}

export const CollectionContext = createContext({} as CollectionValue)
