import {expect, test} from 'vitest'
import {Filter, SORT_NEW_TO_OLD, SORT_OLD_TO_NEW} from '#/data/content/episodeLists'
import {getNewestProgress, readHistory} from './progress'
import {buildRows} from './rows'

const episode = (id: string, releaseDate: string, episodeNumber?: number) => ({id, releaseDate, episodeNumber, titleTruncated: id, numLines: 1})
const episodes = [episode('bonus', '2026-05-02'), episode('two', '2026-05-02', 2), episode('one', '2026-05-01', 1)]
const idsOf = (choice: object) => buildRows({episodes, progress: {one: 95, two: 94.99}, fontScale: 1, ...choice}).map(({id}) => id)

test.each([
  ['episodes of the same day are sorted by number', {sortBy: SORT_OLD_TO_NEW}, ['one', 'bonus', 'two']],
  ['and in reverse from new to old', {sortBy: SORT_NEW_TO_OLD}, ['two', 'bonus', 'one']],
  ['an episode counts as played from 95 %', {sortBy: SORT_NEW_TO_OLD, currentFilter: Filter.FILTER_UNPLAYED}, ['two', 'bonus']],
  ['a playlist keeps its own order', {sortBy: SORT_OLD_TO_NEW, isCuratedMix: true}, ['bonus', 'two', 'one']],
])('%s', (_title, choice, ids) => expect(idsOf(choice)).toEqual(ids))

const entry = (percentageCompleted: number, ids: {own?: string; old?: string}) => ({
  percentageCompleted,
  episode: ids.own ? {id: ids.own} : null,
  oldEpisodes: {items: ids.old ? [{id: ids.old}] : []},
})

const heardHere = (day: number) => ({a: {percentageCompleted: 50, updatedAt: `2026-05-0${day}`}})
const elsewhere = [{...entry(100, {own: 'a'}), updatedAt: '2026-05-02'}]

test.each([
  ['the latest entry of an episode is used', [entry(80, {own: 'a'}), entry(20, {own: 'a'})], {}, {a: 20}],
  ['an entry of its replaced version is the fallback', [entry(30, {old: 'a'})], {}, {a: 30}],
  ['but never overrides its own progress', [entry(20, {own: 'a'}), entry(90, {old: 'a'})], {}, {a: 20}],
  ['newer progress on this device is used', elsewhere, heardHere(3), {a: 50}],
  ['newer progress from another device is used', elsewhere, heardHere(1), {a: 100}],
])('%s', (_title, entries, here, progress) => expect(getNewestProgress({cloud: readHistory(entries), local: here})).toEqual(progress))
