import {expect, test} from 'vitest'
import {
  type BrowseRecord,
  buildQueryOptions,
  buildQueryVariables,
  getFirstSelection,
  getLanguageLabel,
  getLanguageOptions,
  sortAndFilterSeriesByGenreResults,
} from './browseQuery'

const choose = (choice: Partial<BrowseRecord> = {}) => ({browse: {'Sort By': 'trending', Filter: null, Language: [], ...choice}})
const sort = {field: 'latestMonthlyPopularity', direction: 'desc'}
const noTieIn = {seriesType: {ne: 'Product Tie in'}}

test.each([
  ['all, by popularity', false, 'DEFAULT_MODE', '', choose(), {sort}],
  ['of a genre', false, 'DEFAULT_MODE', 'velmora', choose({Filter: ['fiction']}), {genreID: 'fiction,velmora'}],
  ['for default mode', true, 'DEFAULT_MODE', 'velmora', choose(), {sort, filter: noTieIn}],
  ['for kids mode', true, 'KIDS_MODE', '', choose(), {sort, filter: {...noTieIn, childFriendly: {eq: true}}}],
  ['in two languages', false, 'DEFAULT_MODE', '', choose({Language: ['de', 'fr']}), {sort, filter: {language: {match: 'de,fr'}}}],
  ['by title, descending', false, 'DEFAULT_MODE', '', choose({'Sort By': 'z-a'}), {sort: {field: 'title', direction: 'desc'}}],
] as const)('query variables for podcasts: %s', (_title, isEnabled, mode, genre, selection, expected) => {
  const options = buildQueryOptions(isEnabled, selection as ReturnType<typeof choose>, mode, genre)
  expect(buildQueryVariables('genre' in options && Boolean(options.genre), options)).toEqual({limit: 10_000, ...expected})
})

test('the shows of a genre are sorted and filtered on the client, and a missing show keeps its position', () => {
  const items = [
    {series: {id: '1', title: 'b', language: 'en'}},
    {series: null},
    {series: {id: '2', title: 'A', language: 'de'}},
    {series: {id: '3', language: 'en'}},
  ]
  const list = (choice: Partial<BrowseRecord>) =>
    sortAndFilterSeriesByGenreResults({seriesGenresByGenre: {items}}, buildQueryOptions(false, choose(choice), '', 'fiction')).map(show => show?.id)
  expect(list({'Sort By': 'z-a'})).toEqual(['1', '2', undefined, '3'])
  expect(list({'Sort By': 'a-z', Language: ['en']})).toEqual(['3', '1'])
})

const options = getLanguageOptions([])
test.each([
  ['one language by name', ['de'], 'Deutsch'],
  ['"Language" for an unknown language', ['xx'], 'Language'],
  ['the number of several languages', ['de', 'fr'], '2 Languages'],
  ['"Language" if all are selected', options.map(({value}) => value.option), 'Language'],
])('the language button shows %s', (_title, chosen, label) => expect(getLanguageLabel(chosen, options)).toBe(label))

test('the sort order is restored, the languages are reset', () =>
  expect(getFirstSelection(choose({'Sort By': 'a-z', Language: ['fr']}), 'en_GB')).toEqual(choose({'Sort By': 'a-z', Language: ['en']})))
