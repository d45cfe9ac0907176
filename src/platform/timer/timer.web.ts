import type {Timer} from './contract'

const running = new Map<number, ReturnType<typeof setInterval>>()
let lastHandle = 0

const add = (system: ReturnType<typeof setInterval>) => {
  running.set(++lastHandle, system)
  return lastHandle
}

export const timer: Timer = {
  get idCounter() {
    return lastHandle
  },
  setInterval: (cb, ms) => add(setInterval(cb, ms)),
  clearInterval(handle) {
    clearInterval(running.get(handle))
    running.delete(handle)
  },
  setTimeout(cb, ms) {
    const handle = add(
      setTimeout(() => {
        running.delete(handle)
        cb()
      }, ms),
    )
    return handle
  },
  clearTimeout: handle => handle !== undefined && timer.clearInterval(handle),
  wait: ms => new Promise(resolve => setTimeout(resolve, ms)),
  beat: () => undefined,
  beatWith: () => undefined,
}
