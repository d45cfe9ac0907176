import {AsyncLocalStorage} from 'node:async_hooks'
import {vi} from 'vitest'

// Fake timers for tests with several devices. Each device has its own clock, and its timers stop when it is switched off.

/** The time from switching a device on until switching it off. Code that runs in it sees the device's clock. */
export type Life = {isOver: boolean; clockAheadMs?: number}
const lives = new AsyncLocalStorage<Life>()

export const getLife = <Own extends Life>() => lives.getStore() as Own | undefined
export const live = <Result>(life: Life, work: () => Result): Result => lives.run(life, work)

type Timer = {at: number; every?: number; life?: Life; run: () => void}

const flushPromises = () => new Promise<void>(resolve => setImmediate(resolve))

/** Replaces the clock and the timers until `vi.unstubAllGlobals()`. */
export function virtualTime(start: string) {
  let now = Date.parse(start)
  let lastID = 0
  const timers = new Map<number, Timer>()
  const readClock = () => now + (lives.getStore()?.clockAheadMs ?? 0)
  vi.stubGlobal(
    'Date',
    class extends Date {
      constructor(...values: [number]) {
        super(...(values.length > 0 ? values : ([readClock()] as const)))
      }
      static override now = readClock
    },
  )
  const started = now
  vi.stubGlobal('performance', {now: () => now - started})

  const add = (run: (...values: unknown[]) => void, ms = 0, values: unknown[] = [], isRepeated = false) => {
    const delay = Math.max(1, Number(ms) || 0)
    timers.set(++lastID, {at: now + delay, life: lives.getStore(), run: () => run(...values), ...(isRepeated && {every: delay})})
    return lastID
  }
  const remove = (id?: number) => void timers.delete(id ?? 0)
  vi.stubGlobal('setTimeout', (run: () => void, ms?: number, ...values: unknown[]) => add(run, ms, values))
  vi.stubGlobal('setInterval', (run: () => void, ms?: number) => add(run, ms, [], true))
  vi.stubGlobal('clearTimeout', remove)
  vi.stubGlobal('clearInterval', remove)

  const goTo = (time: number) => {
    now = time
  }
  const findNext = (end: number) => {
    let next: [number, Timer] | undefined
    for (const entry of timers) if (entry[1].at <= end && (!next || entry[1].at < next[1].at)) next = entry
    return next
  }
  return {
    async pass(ms: number) {
      const end = now + ms
      await flushPromises()
      for (let next = findNext(end); next; next = findNext(end)) {
        const [id, timer] = next
        goTo(Math.max(now, timer.at))
        if (timer.every && !timer.life?.isOver) timer.at = now + timer.every
        else timers.delete(id)
        if (timer.life?.isOver) continue
        if (timer.life) lives.run(timer.life, timer.run)
        else timer.run()
        await flushPromises()
      }
      goTo(end)
    },
  }
}
