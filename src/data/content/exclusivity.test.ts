import {expect, test} from 'vitest'
import {getSeriesDescription} from './exclusivity'

test.each([
  ['the first matching flag determines the text', {exclusive: true, exclusiveSeasons: true}, undefined, 'Exclusive Show'],
  ['the configuration can override the text', {exclusiveSeasons: true}, {exclusive_seasons: 'Only here'}, 'Only here'],
  ['an empty text falls back to the default', {exclusiveBonusEpisodes: true}, {exclusive_bonus_episodes: ''}, 'Bonus Exclusives'],
  ['a show without exclusive content has no text', {adFreeEpisodesAvailable: true}, {exclusive: 'Only here'}, undefined],
])('%s', (_title, series, promoBadgeConfig, text) => {
  expect(getSeriesDescription({series, promoBadgeConfig})).toBe(text)
})
