import {steadyNow} from '../clock/clock'
import type {Timer} from './contract'

type Running = {cb: () => void; ms: number; dueAt: number; system: ReturnType<typeof setInterval>}

const running = new Map<number, Running>()
let lastHandle = 0
let clock = (_seconds: number) => {}

function askForBeat() {
  const next = Math.min(...[...running.values()].map(({dueAt}) => dueAt))
  clock(running.size === 0 ? 0 : Math.max(1, Math.ceil((next - steadyNow()) / 1000)))
}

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
    askForBeat()
    return lastHandle
  },
  clearInterval(handle) {
    clearInterval(running.get(handle)?.system)
    if (running.delete(handle)) askForBeat()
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
    askForBeat()
  },
  beatWith(player) {
    clock = player
    askForBeat()
  },
}
