import {expect, test} from 'vitest'
import {getSeriesDescription} from './exclusivity'

test.each([
  ['the strongest promise counts', {exclusive: true, exclusiveSeasons: true}, undefined, 'Exclusive Show'],
  ['the configuration may word it', {exclusiveSeasons: true}, {exclusive_seasons: 'Only here'}, 'Only here'],
  ['an empty wording leaves the built-in one', {exclusiveBonusEpisodes: true}, {exclusive_bonus_episodes: ''}, 'Bonus Exclusives'],
  ['an ordinary show promises nothing', {adFreeEpisodesAvailable: true}, {exclusive: 'Only here'}, undefined],
])('%s', (_title, series, promoBadgeConfig, text) => {
  expect(getSeriesDescription({series, promoBadgeConfig})).toBe(text)
})
