import type {CatalogueData} from '../seed/types.ts'

const empty = (): CatalogueData => ({
  series: new Map(),
  seasons: new Map(),
  episodes: new Map(),
  mixes: new Map(),
  hosts: new Map(),
  genres: new Map(),
  screens: new Map(),
  discoveryScreens: new Map(),
  dynamicCollections: new Map(),
})

const listeners: (() => void)[] = []

export const catalogue = {
  ...empty(),
  /** Back to what the seed says. */
  reset() {
    Object.assign(catalogue, empty())
    catalogue.changed()
  },
  /** To be called after a change to any record. */
  changed() {
    for (const listener of listeners) listener()
  },
  onChange(listener: () => void) {
    listeners.push(listener)
  },
}
