import {createContext} from 'react'

/** Content of the active hero card. */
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

/** 1 if the row has episodes. */
export type Loaded = 0 | 1

/** State that the rows share with the home screen. */
export type CollectionValue = {
  /** Null until a hero card is active. */
  heroInfo: HeroInfo | null
  setHeroInfo(heroInfo: HeroInfo): void
  newEpisodesLoaded: Loaded
  setNewEpisodesLoaded(loaded: Loaded): void
}

export const CollectionContext = createContext({} as CollectionValue)
