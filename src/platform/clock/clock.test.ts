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
/** The wall clock alone jumps. */
const setClock = (ms: number) => vi.setSystemTime(Date.now() + ms)
const answerSays = (ms: number) => clock.noteServerTime(Math.floor((START + ms) / 1000) * 1000, performance.now() - 300)

test.each<[what: string, happens: () => unknown, serverTime: number]>([
  ['a clock that is put back changes nothing', () => setClock(-30 * MINUTE), 0],
  ['a phone that slept knows how late it is', () => setClock(30 * MINUTE), 30 * MINUTE],
  ['an answer corrects a clock that is a day ahead', () => [setClock(1440 * MINUTE), answerSays(0)], 0],
  ['what an earlier run knew of the clock counts until a server answers', () => clock.assumeClockIsAhead(60 * MINUTE), -60 * MINUTE],
  ['an answer that fits changes nothing', () => answerSays(-700), 0],
])('%s', (_what, happens, serverTime) => {
  happens()
  expect(clock.serverNow() - START).toBeGreaterThanOrEqual(serverTime - 1000)
  expect(clock.serverNow() - START).toBeLessThanOrEqual(serverTime + 1300)
  vi.advanceTimersByTime(MINUTE)
  expect(clock.serverNow() - START).toBeGreaterThanOrEqual(serverTime + MINUTE - 1000)
})

test('a date that was noted while the clock was a day ahead is put right by the next answer', () => {
  setClock(1440 * MINUTE)
  const noted = clock.serverNow()
  vi.advanceTimersByTime(MINUTE)
  answerSays(MINUTE)
  expect(clock.correctedTime(noted) - START).toBeLessThan(2000)
  expect(clock.correctedTime(START)).toBe(START)
})

test('after a clock was put back, a span of time counts as passed', () => {
  const since = Date.now()
  expect(clock.hasPassed(MINUTE, since)).toBe(false)
  setClock(-1)
  expect(clock.hasPassed(MINUTE, since)).toBe(true)
})
