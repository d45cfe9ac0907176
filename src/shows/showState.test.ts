import {expect, test} from 'vitest'
import type {Series} from '#/data/content/records'
import {TAB_CURATED_MIXES, TAB_EPISODES, TAB_EXTRAS} from '#/data/screens'
import {chooseSeason, getSeriesID, getShownTab} from './showState'

const seasons = {items: [1, 2, 3].map(seasonNumber => ({id: `7-${seasonNumber}`, seasonNumber}))}

test.each([
  ['the season that was asked for', '7-1', {seasons, featuredSeason: '2'}, '7-1'],
  ['the featured one for a season that the show lacks', '7-9', {seasons, featuredSeason: '2'}, '7-2'],
  ['the last one where none is featured', undefined, {seasons}, '7-3'],
  ['none in a show without seasons', undefined, {featuredSeason: 1}, undefined],
])('a show opens with %s', (_promise, seasonID, series, chosen) => expect(chooseSeason({series: {id: '7', ...series}, seasonID})?.id).toBe(chosen))

const plain: Series = {id: '7'}
const withMix: Series = {id: '7', curatedMix: {items: [{curatedMix: {id: 'm'}}]}}

test.each([
  ['a link to playlists finds the episodes where there are none', {defaultTabIndex: TAB_CURATED_MIXES, series: plain}, TAB_EPISODES],
  ['a link to playlists finds them', {defaultTabIndex: TAB_CURATED_MIXES, series: withMix}, TAB_CURATED_MIXES],
  ['a link to extras waits for them', {defaultTabIndex: TAB_EXTRAS, hasFetchedExtras: false}, TAB_EXTRAS],
  ['a link to extras finds the episodes where there are none', {defaultTabIndex: TAB_EXTRAS}, TAB_EPISODES],
  ['a pressed tab stays, empty or not', {pressedTab: TAB_EXTRAS}, TAB_EXTRAS],
])('%s', (_promise, wish, tab) => expect(getShownTab({series: plain, extrasEpisodes: [], hasFetchedExtras: true, ...wish})).toBe(tab))

test.each([
  [1002, '1002'],
  ['1002', '1002'],
  [Number.NaN, undefined],
  [null, undefined],
])('the id %s of a link names the show %s', (given, id) => expect(getSeriesID(given)).toBe(id))
