import {expect, test} from 'vitest'
import {hasNewExtrasPastWeek, recordExtrasVisit} from './extras'

const daysAgo = (days: number) => new Date(Date.now() - days * 24 * 60 * 60 * 1000).toISOString()
const isAnnounced = (releaseDate: string) => hasNewExtrasPastWeek({extrasEpisodes: [{id: 'trailer', releaseDate}], seriesID: '7'})

test('a trailer of this week is announced until the extras have been seen', async () => {
  expect(await isAnnounced(daysAgo(8))).toBe(false)
  expect(await isAnnounced(daysAgo(3))).toBe(true)
  await recordExtrasVisit('7')
  expect(await isAnnounced(daysAgo(3))).toBe(false)
})
