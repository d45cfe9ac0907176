import type {Controls} from './http.ts'

let ahead = 0

/** Milliseconds, by the clock that answers, tokens and signatures are dated by. Tests set it. */
export const now = (): number => Date.now() + ahead

export const clockControls: Controls = {
  routes: {
    'PUT /test/clock': async call => {
      ahead = (await call.json<{aheadSeconds: number}>()).aheadSeconds * 1000
    },
  },
  reset() {
    ahead = 0
  },
}
