import type {Timer} from './contract'

const running = new Map<number, ReturnType<typeof setInterval>>()
let lastHandle = 0

export const timer: Timer = {
  get idCounter() {
    return lastHandle
  },
  setInterval(cb, ms) {
    running.set(++lastHandle, setInterval(cb, ms))
    return lastHandle
  },
  clearInterval(handle) {
    clearInterval(running.get(handle))
    running.delete(handle)
  },
  wait: ms => new Promise(resolve => setTimeout(resolve, ms)),
  beat: () => undefined,
}
