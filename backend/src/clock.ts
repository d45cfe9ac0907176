import type {Controls} from './http.ts'

let offset = 0

/** The server's time in milliseconds, used for responses, tokens and signatures. Tests can shift it. */
export const now = (): number => Date.now() + offset

export const clockControls: Controls = {
  routes: {
    'PUT /test/clock': async call => {
      offset = (await call.json<{aheadSeconds: number}>()).aheadSeconds * 1000
    },
  },
  reset() {
    offset = 0
  },
}
