import {expect, test} from 'vitest'
import {mixCount, seasonCount, seriesCount} from './counts'

test.each([
  ['a show counts its seasons', seriesCount({seasonCount: 3, episodeCountFull: 20}), '3 Seasons'],
  ['one season is singular', seriesCount({seasonCount: 1}), '1 Season'],
  ['a show without seasons counts its episodes', seriesCount({seasonCount: 0, episodeCountFull: 12}), '12 Episodes'],
  ['a season without full episodes counts all of them', seasonCount({episodeCountFull: 0, episodeCount: 5}), '5 Episodes'],
  ['a playlist without a count counts its episodes', mixCount({curatedMixEpisodes: {items: [{}, {}]}}), '2 Episodes'],
  ['a playlist of unknown length has no text', mixCount({title: 'Mix'}), ''],
])('%s', (_title, shown, count) => expect(shown).toBe(count))
