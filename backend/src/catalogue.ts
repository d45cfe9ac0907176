import {describeCatalogue} from '../seed/catalogue.ts'

const listeners: (() => void)[] = []

/** The publisher's shows and screens. Call `changed` after modifying them at run time. */
export const catalogue = {
  ...describeCatalogue(),
  /** Restores the seed data. */
  reset() {
    Object.assign(catalogue, describeCatalogue())
    catalogue.changed()
  },
  changed() {
    for (const listener of listeners) listener()
  },
  onChange(listener: () => void) {
    listeners.push(listener)
  },
}
