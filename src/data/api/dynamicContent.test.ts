import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {clearCachedUserData} from '#/data/session/currentUser'
import {clearDynamicContentCache, fetchDynamicContent} from './dynamicContent'

const DAY = 24 * 60 * 60 * 1000
let answers: Response[]
const row = (order: number) => ({content: [{order}]})

beforeEach(async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.useFakeTimers({toFake: ['Date']})
  vi.stubGlobal('fetch', async () => answers.shift())
  await clearDynamicContentCache()
})
afterEach(() => void vi.useRealTimers())

test('a row is asked for once a day', async () => {
  answers = [Response.json(row(1)), Response.json(row(2))]
  expect(await fetchDynamicContent({id: 'popular'})).toMatchObject(row(1))
  vi.advanceTimersByTime(DAY)
  expect(await fetchDynamicContent({id: 'popular'})).toMatchObject(row(1))
  vi.advanceTimersByTime(1)
  expect(await fetchDynamicContent({id: 'popular'})).toMatchObject(row(2))
})

test('a row that was made for one listener is not served to the next, however late it comes', async () => {
  answers = [Response.json(row(1)), Response.json(row(2))]
  const late = fetchDynamicContent({id: 'popular'})
  await clearCachedUserData()
  await late
  expect(await fetchDynamicContent({id: 'popular'})).toMatchObject(row(2))
})

test.each([
  ['a refusal', Response.json(row(1), {status: 500})],
  ['an answer without content', Response.json({message: 'Unknown'})],
])('%s is not kept for a day', async (_title, refusal) => {
  answers = [refusal, Response.json(row(2))]
  expect(await fetchDynamicContent({id: 'popular'})).toBeNull()
  expect(await fetchDynamicContent({id: 'popular'})).toMatchObject(row(2))
})
