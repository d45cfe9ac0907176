import {expect, test} from 'vitest'
import {type ServiceResult, transformAlgoliaSearchResults} from './records'

const hit = (objectType: string | undefined, fields: object = {}) => ({
  objectID: 'o',
  objectType,
  seriesID: '7',
  title: {series: 'Kiln', season: 'Winter', episode: 'Ash'},
  genres: ['Fiction'],
  ...fields,
})
const genres = {items: [{genre: {id: 'Fiction', name: 'Fiction'}}]}
const transform = (...results: Partial<ServiceResult>[]) => transformAlgoliaSearchResults(results.map(result => ({hits: [], queryID: 'q', ...result})))

test.each([
  ['a show', hit('series'), 'series', {id: '7', title: 'Kiln', genres}],
  ['a season with the ID of its show', hit('season', {seasonID: '7-2'}), 'series', {id: '7-2', seriesID: '7', title: 'Winter', seriesTitle: 'Kiln'}],
  ['an episode with its show', hit('episode', {episodeID: '7001'}), 'episodes', {id: '7001', title: 'Ash', series: {id: '7', title: 'Kiln', genres}}],
  ['an episode without an ID of its own, which gets that of the hit', hit('episode'), 'episodes', {id: 'o'}],
  ['a release date as an ISO string', hit('episode', {releaseDate: 0}), 'episodes', {releaseDate: '1970-01-01T00:00:00.000Z'}],
  ['no release date if it is invalid', hit('episode', {releaseDate: 'soon'}), 'episodes', {releaseDate: undefined}],
  [
    'a mix',
    hit('curatedmix', {title: 'Warm', description: 'By the fire'}),
    'series',
    {id: 'o', title: 'Warm', descriptionPlus: 'By the fire', genres: ['Fiction']},
  ],
  ['artwork', hit('series', {imageUrl: 'i', imageSize: [3, 2]}), 'series', {images: [{url: 'i', width: 3, height: 2}], queryID: 'q'}],
] as const)('a hit becomes %s', (_title, found, list, expected) => expect(transform({hits: [found as never]})[list]).toMatchObject([expected]))

test('unknown types are left out, and a page in the results of two indices is there only once', () => {
  const page = (title: string, id: string) => ({userData: [{contentPages: [{title, id}]}]})
  const set = transform({hits: [hit('media'), hit(undefined)], ...page('Stats', 'first')}, page('Stats', 'second'), page('Help', 'third'))
  expect(set).toEqual({
    episodes: [],
    series: [],
    contentPages: [
      {title: 'Stats', id: 'first'},
      {title: 'Help', id: 'third'},
    ],
  })
})
