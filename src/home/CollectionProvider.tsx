import {type ReactNode, useMemo, useState} from 'react'
import {CollectionContext, type HeroInfo, type Loaded} from './contexts'

/** Mounted around the whole Home tab, so that the state survives navigation to a show. */
export function CollectionProvider({children}: {children: ReactNode}) {
  const [heroInfo, setHeroInfo] = useState<HeroInfo | null>(null)
  const [newEpisodesLoaded, setNewEpisodesLoaded] = useState<Loaded>(0)
  const value = useMemo(() => ({heroInfo, setHeroInfo, newEpisodesLoaded, setNewEpisodesLoaded}), [heroInfo, newEpisodesLoaded])
  return <CollectionContext value={value}>{children}</CollectionContext>
}
