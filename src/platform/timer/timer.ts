import type {Timer} from './contract'

type Repeated = {cb: () => void; ms: number; dueAt: number; system: ReturnType<typeof setInterval>}

const running = new Map<number, Repeated>()
let lastHandle = 0

// A clock may tick a little early; that still counts as its turn.
function runIfDue(timer: Repeated) {
  const now = Date.now()
  if (now < timer.dueAt - timer.ms / 10) return
  timer.dueAt = now + timer.ms
  timer.cb()
}

export const timer: Timer = {
  get idCounter() {
    return lastHandle
  },
  setInterval(cb, ms) {
    const repeated: Repeated = {cb, ms, dueAt: Date.now() + ms, system: setInterval(() => runIfDue(repeated), ms)}
    running.set(++lastHandle, repeated)
    return lastHandle
  },
  clearInterval(handle) {
    clearInterval(running.get(handle)?.system)
    running.delete(handle)
  },
  wait: ms =>
    new Promise(resolve => {
      const handle = timer.setInterval(() => {
        timer.clearInterval(handle)
        resolve()
      }, ms)
    }),
  // Android stops script timers in the background, while the player's time events still arrive.
  beat: () => [...running.values()].forEach(runIfDue),
}
