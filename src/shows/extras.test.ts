import {expect, test} from 'vitest'
import {hasNewExtrasPastWeek, recordExtrasVisit} from './extras'

const daysAgo = (days: number) => new Date(Date.now() - days * 24 * 60 * 60 * 1000).toISOString()
const isMarkedNew = (releaseDate: string) => hasNewExtrasPastWeek({extrasEpisodes: [{id: 'trailer', releaseDate}], seriesID: '7'})

test('a trailer of this week is marked as new until the user has opened the extras', async () => {
  expect(await isMarkedNew(daysAgo(8))).toBe(false)
  expect(await isMarkedNew(daysAgo(3))).toBe(true)
  await recordExtrasVisit('7')
  expect(await isMarkedNew(daysAgo(3))).toBe(false)
})
