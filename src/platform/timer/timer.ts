import {steadyNow} from '../clock/clock'
import type {Timer} from './contract'

type Running = {cb: () => void; ms: number; dueAt: number; system: ReturnType<typeof setInterval>}

const running = new Map<number, Running>()
let lastHandle = 0
let onNextBeat = (_seconds: number) => {}

function requestBeat() {
  const next = Math.min(...[...running.values()].map(({dueAt}) => dueAt))
  onNextBeat(running.size === 0 ? 0 : Math.max(1, Math.ceil((next - steadyNow()) / 1000)))
}

// A timer may fire slightly early, which still counts.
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
    requestBeat()
    return lastHandle
  },
  clearInterval(handle) {
    clearInterval(running.get(handle)?.system)
    if (running.delete(handle)) requestBeat()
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
  beat() {
    for (const each of [...running.values()]) runIfDue(each)
    requestBeat()
  },
  beatWith(player) {
    onNextBeat = player
    requestBeat()
  },
}
