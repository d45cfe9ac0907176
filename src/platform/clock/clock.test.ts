import {afterEach, beforeEach, expect, test, vi} from 'vitest'

const START = Date.parse('2027-03-01T12:00:00Z')
let clock: typeof import('./clock')

beforeEach(async () => {
  vi.useFakeTimers({now: START, toFake: ['Date', 'performance', 'setTimeout']})
  vi.resetModules()
  clock = await import('./clock')
  clock.serverNow()
})
afterEach(() => vi.useRealTimers())

const MINUTE = 60_000
/** Changes the wall clock only, as when the user sets it. */
const setClock = (ms: number) => vi.setSystemTime(Date.now() + ms)
const receiveResponse = (ms: number) => clock.noteServerTime(Math.floor((START + ms) / 1000) * 1000, performance.now() - 300)

test.each<[what: string, act: () => unknown, serverTime: number]>([
  ['setting the clock back has no effect', () => setClock(-30 * MINUTE), 0],
  ['the time is right after the phone has slept', () => setClock(30 * MINUTE), 30 * MINUTE],
  ['also if it then starts to play', () => [setClock(30 * MINUTE), clock.noteAwake(true)], 30 * MINUTE],
  ['setting the clock forward has no effect while the phone plays', () => [clock.noteAwake(true), setClock(30 * MINUTE), clock.noteAwake(false)], 0],
  ['a response corrects a clock that is a day ahead', () => [setClock(1440 * MINUTE), receiveResponse(0)], 0],
  ['the clock offset of the last run is used until a server responds', () => clock.assumeClockIsAhead(60 * MINUTE), -60 * MINUTE],
  ['a response that matches the clock has no effect', () => receiveResponse(-700), 0],
])('%s', (_what, act, serverTime) => {
  act()
  expect(clock.serverNow() - START).toBeGreaterThanOrEqual(serverTime - 1000)
  expect(clock.serverNow() - START).toBeLessThanOrEqual(serverTime + 1300)
  vi.advanceTimersByTime(MINUTE)
  expect(clock.serverNow() - START).toBeGreaterThanOrEqual(serverTime + MINUTE - 1000)
})

test('a date that was recorded while the clock was a day ahead is corrected by the next response', () => {
  setClock(1440 * MINUTE)
  const recorded = clock.serverNow()
  vi.advanceTimersByTime(MINUTE)
  receiveResponse(MINUTE)
  expect(clock.correctedTime(recorded) - START).toBeLessThan(2000)
  expect(clock.correctedTime(START)).toBe(START)
})

test('after the clock was set back, any duration counts as passed', () => {
  const since = Date.now()
  expect(clock.hasPassed(MINUTE, since)).toBe(false)
  setClock(-1)
  expect(clock.hasPassed(MINUTE, since)).toBe(true)
})
