import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {clearCachedUserData} from '#/data/session/currentUser'
import {clearDynamicContentCache, fetchDynamicContent} from './dynamicContent'

const DAY = 24 * 60 * 60 * 1000
let responses: Response[]
const row = (order: number) => ({content: [{order}]})

beforeEach(async () => {
  vi.useFakeTimers({toFake: ['Date']})
  vi.stubGlobal('fetch', async () => responses.shift())
  await clearDynamicContentCache()
})
afterEach(() => void vi.useRealTimers())

test('a row is cached for a day', async () => {
  responses = [Response.json(row(1)), Response.json(row(2))]
  expect(await fetchDynamicContent({id: 'popular'})).toMatchObject(row(1))
  vi.advanceTimersByTime(DAY)
  expect(await fetchDynamicContent({id: 'popular'})).toMatchObject(row(1))
  vi.advanceTimersByTime(1)
  expect(await fetchDynamicContent({id: 'popular'})).toMatchObject(row(2))
})

test('a stale response for the previous user is not cached for the next one', async () => {
  responses = [Response.json(row(1)), Response.json(row(2))]
  const stale = fetchDynamicContent({id: 'popular'})
  await clearCachedUserData()
  await stale
  expect(await fetchDynamicContent({id: 'popular'})).toMatchObject(row(2))
})

test.each([
  ['an error response', Response.json(row(1), {status: 500})],
  ['a response without content', Response.json({message: 'Unknown'})],
])('%s is not cached', async (_title, failed) => {
  responses = [failed, Response.json(row(2))]
  expect(await fetchDynamicContent({id: 'popular'})).toBeNull()
  expect(await fetchDynamicContent({id: 'popular'})).toMatchObject(row(2))
})
