import {expect, test} from 'vitest'
import {mixCount, seasonCount, seriesCount} from './counts'

test.each([
  ['a show counts its seasons', seriesCount({seasonCount: 3, episodeCountFull: 20}), '3 Seasons'],
  ['one season is one season', seriesCount({seasonCount: 1}), '1 Season'],
  ['a show without seasons counts its episodes', seriesCount({seasonCount: 0, episodeCountFull: 12}), '12 Episodes'],
  ['a season without full episodes counts all of them', seasonCount({episodeCountFull: 0, episodeCount: 5}), '5 Episodes'],
  ['a playlist without a number counts its entries', mixCount({curatedMixEpisodes: {items: [{}, {}]}}), '2 Episodes'],
  ['a playlist of unknown length claims nothing', mixCount({title: 'Mix'}), ''],
])('%s', (_promise, shown, count) => expect(shown).toBe(count))
