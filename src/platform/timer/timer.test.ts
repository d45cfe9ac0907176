import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {timer} from './timer.ts'

beforeEach(() => vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('while the system pauses script timers, the player’s beats run the due ones, once', () => {
  let now = 0
  vi.stubGlobal('performance', {now: () => now})
  const tick = vi.fn()
  const handle = timer.setInterval(tick, 1000)
  const beatAt = (ms: number) => {
    now += ms
    timer.beat()
  }
  beatAt(400)
  expect(tick).toHaveBeenCalledTimes(0)
  beatAt(600)
  timer.beat()
  expect(tick).toHaveBeenCalledTimes(1)
  beatAt(60_000)
  expect(tick).toHaveBeenCalledTimes(2)
  timer.clearInterval(handle)
  beatAt(1000)
  expect(tick).toHaveBeenCalledTimes(2)
})

test('in the foreground, beats and script timers don’t run a callback twice', () => {
  const tick = vi.fn()
  const handle = timer.setInterval(tick, 1000)
  for (let beat = 0; beat < 40; beat++) {
    vi.advanceTimersByTime(250)
    timer.beat()
  }
  expect(tick).toHaveBeenCalledTimes(10)
  timer.clearInterval(handle)
})

test('the player is asked for a beat when the next timer is due, and for none without timers', () => {
  const requested: number[] = []
  timer.beatWith(seconds => requested.push(seconds))
  const hourly = timer.setInterval(() => undefined, 3_600_000)
  timer.setTimeout(() => undefined, 4000)
  vi.advanceTimersByTime(4000)
  timer.clearInterval(hourly)
  expect(requested).toEqual([0, 3600, 4, 3596, 0])
})
