import {steadyNow} from '../clock/clock'
import type {Timer} from './contract'

type Running = {cb: () => void; ms: number; dueAt: number; system: ReturnType<typeof setInterval>}

const running = new Map<number, Running>()
let lastHandle = 0
let tellClock = (_isNeeded: boolean) => {}

// A clock may tick a little early; that still counts as its turn.
function runIfDue(timer: Running) {
  const now = steadyNow()
  if (now < timer.dueAt - timer.ms / 10) return
  timer.dueAt = now + timer.ms
  timer.cb()
}

export const timer: Timer = {
  get idCounter() {
    return lastHandle
  },
  setInterval(cb, ms) {
    const added: Running = {cb, ms, dueAt: steadyNow() + ms, system: setInterval(() => runIfDue(added), ms)}
    running.set(++lastHandle, added)
    if (running.size === 1) tellClock(true)
    return lastHandle
  },
  clearInterval(handle) {
    clearInterval(running.get(handle)?.system)
    if (running.delete(handle) && running.size === 0) tellClock(false)
  },
  setTimeout(cb, ms) {
    const handle = timer.setInterval(() => {
      timer.clearInterval(handle)
      cb()
    }, ms)
    return handle
  },
  clearTimeout: handle => handle !== undefined && timer.clearInterval(handle),
  wait: ms => new Promise(resolve => void timer.setTimeout(resolve, ms)),
  beat: () => [...running.values()].forEach(runIfDue),
  beatWith(clock) {
    tellClock = clock
    clock(running.size > 0)
  },
}
