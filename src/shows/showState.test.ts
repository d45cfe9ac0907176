import {expect, test} from 'vitest'
import type {Series} from '#/data/content/records'
import {TAB_CURATED_MIXES, TAB_EPISODES, TAB_EXTRAS} from '#/data/screens'
import {chooseSeason, getSeriesID, getShownTab} from './showState'

const seasons = {items: [1, 2, 3].map(seasonNumber => ({id: `7-${seasonNumber}`, seasonNumber}))}

test.each([
  ['the requested season', '7-1', {seasons, featuredSeason: '2'}, '7-1'],
  ['the featured season if the requested one does not exist', '7-9', {seasons, featuredSeason: '2'}, '7-2'],
  ['the last season if none is featured', undefined, {seasons}, '7-3'],
  ['no season if it has none', undefined, {featuredSeason: 1}, undefined],
])('a show opens with %s', (_title, seasonID, series, chosen) => expect(chooseSeason({series: {id: '7', ...series}, seasonID})?.id).toBe(chosen))

const plain: Series = {id: '7'}
const withMix: Series = {id: '7', curatedMix: {items: [{curatedMix: {id: 'm'}}]}}

test.each([
  ['a link to the playlists opens the episodes if there are no playlists', {defaultTabIndex: TAB_CURATED_MIXES, series: plain}, TAB_EPISODES],
  ['a link to the playlists opens them', {defaultTabIndex: TAB_CURATED_MIXES, series: withMix}, TAB_CURATED_MIXES],
  ['a link to the extras opens them while they load', {defaultTabIndex: TAB_EXTRAS, hasFetchedExtras: false}, TAB_EXTRAS],
  ['a link to the extras opens the episodes if there are no extras', {defaultTabIndex: TAB_EXTRAS}, TAB_EPISODES],
  ['a tab that the user pressed stays open, even if it is empty', {pressedTab: TAB_EXTRAS}, TAB_EXTRAS],
])('%s', (_title, options, tab) => expect(getShownTab({series: plain, extrasEpisodes: [], hasFetchedExtras: true, ...options})).toBe(tab))

test.each([
  [1002, '1002'],
  ['1002', '1002'],
  [Number.NaN, undefined],
  [null, undefined],
])('the id %s in a link opens the show %s', (seriesID, id) => expect(getSeriesID(seriesID)).toBe(id))
