import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {keyValue} from '../keyValue/keyValue'
import {services} from '../services'
import {discard} from './records'

type Batch = {name: string}[]

let received: Batch[]
let online: boolean

beforeEach(() => {
  vi.useFakeTimers()
  received = []
  online = true
  vi.stubGlobal('fetch', async (_url: string, {body}: {body: string}) => {
    if (!online) throw new TypeError('Failed to fetch')
    received.push(JSON.parse(body).records)
    return new Response(null, {status: 204})
  })
  services.configure({url: 'http://collector'})
})

afterEach(async () => {
  await vi.runOnlyPendingTimersAsync()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const recordMany = (from: number, to: number) => {
  for (let number = from; number < to; number++) services.record('analytics', 'event', String(number))
}
const names = () => received.flat().map(({name}) => Number(name))
const upTo = (count: number) => Array.from({length: count}, (_, index) => index)

test('records created offline are sent later, in order, in batches of a hundred, with exponential backoff', async () => {
  online = false
  recordMany(0, 150)
  await vi.advanceTimersByTimeAsync(1000 + 2000)
  online = true
  recordMany(150, 230)
  await vi.advanceTimersByTimeAsync(3900)
  expect(names()).toEqual([])
  await vi.advanceTimersByTimeAsync(100)
  expect(names()).toEqual(upTo(230))
  expect(received.map(batch => batch.length)).toEqual([100, 100, 30])
})

test('unsent records are stored for the next start, and removed once they are sent', async () => {
  online = false
  recordMany(0, 600)
  await vi.advanceTimersByTimeAsync(1000)
  const stored = JSON.parse((await keyValue.read('services.records')) ?? '[]')
  expect(stored).toHaveLength(500)
  expect(stored.at(-1).name).toBe('599')
  online = true
  await services.flush()
  await vi.advanceTimersByTimeAsync(1000)
  expect(await keyValue.read('services.records')).toBeNull()
})

test('discarding records while they are being sent does not discard newer ones', async () => {
  const collect = fetch
  vi.stubGlobal('fetch', (url: string, request: RequestInit) => {
    if (received.length === 0) {
      discard('analytics')
      services.record('monitoring', 'user', 'forgotten')
    }
    return collect(url, request)
  })
  services.record('analytics', 'event', 'refused')
  await services.flush()
  expect(received.flat().map(({name}) => name)).toEqual(['refused', 'forgotten'])
})

test('if the user refuses a service, its unsent records are discarded', async () => {
  services.record('analytics', 'event', 'refused')
  services.record('monitoring', 'log', 'kept')
  discard('analytics')
  await services.flush()
  expect(received.flat().map(({name}) => name)).toEqual(['kept'])
})
