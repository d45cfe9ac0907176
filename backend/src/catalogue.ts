import {describeCatalogue} from '../seed/catalogue.ts'

const listeners: (() => void)[] = []

/** The publisher's shows and screens. It may be changed while the program runs; whoever does so calls `changed`. */
export const catalogue = {
  ...describeCatalogue(),
  /** Back to what the seed says. */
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
