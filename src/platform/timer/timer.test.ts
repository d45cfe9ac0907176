import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {timer} from './timer.ts'

beforeEach(() => vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('while the system holds script timers back, the player’s beats run what is due, once', () => {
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

test('in front, beats and the system’s own ticks together keep the pace', () => {
  const tick = vi.fn()
  const handle = timer.setInterval(tick, 1000)
  for (let beat = 0; beat < 40; beat++) {
    vi.advanceTimersByTime(250)
    timer.beat()
  }
  expect(tick).toHaveBeenCalledTimes(10)
  timer.clearInterval(handle)
})

test('the clock beats when the next timer is due, and not while there is none', () => {
  const asked: number[] = []
  timer.beatWith(seconds => asked.push(seconds))
  const hourly = timer.setInterval(() => undefined, 3_600_000)
  timer.setTimeout(() => undefined, 4000)
  vi.advanceTimersByTime(4000)
  timer.clearInterval(hourly)
  expect(asked).toEqual([0, 3600, 4, 3596, 0])
})
