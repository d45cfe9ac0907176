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
  ['all of them by popularity', false, 'DEFAULT_MODE', '', choose(), {sort}],
  ['those of a genre', false, 'DEFAULT_MODE', 'velmora', choose({Filter: ['fiction']}), {genreID: 'fiction,velmora'}],
  ['for grown-ups', true, 'DEFAULT_MODE', 'velmora', choose(), {sort, filter: noTieIn}],
  ['for children', true, 'KIDS_MODE', '', choose(), {sort, filter: {...noTieIn, childFriendly: {eq: true}}}],
  ['in two languages', false, 'DEFAULT_MODE', '', choose({Language: ['de', 'fr']}), {sort, filter: {language: {match: 'de,fr'}}}],
  ['backwards by title', false, 'DEFAULT_MODE', '', choose({'Sort By': 'z-a'}), {sort: {field: 'title', direction: 'desc'}}],
] as const)('the server is asked for podcasts: %s', (_what, isEnabled, mode, genre, selection, expected) => {
  const options = buildQueryOptions(isEnabled, selection as ReturnType<typeof choose>, mode, genre)
  expect(buildQueryVariables('genre' in options && Boolean(options.genre), options)).toEqual({limit: 10_000, ...expected})
})

test('a genre’s shows are sorted and filtered here, and a gap in the list stays one', () => {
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
  ['one by its name', ['de'], 'Deutsch'],
  ['one that is not offered', ['xx'], 'Language'],
  ['two by their number', ['de', 'fr'], '2 Languages'],
  ['all as no choice', options.map(({value}) => value.option), 'Language'],
])('the language button names %s', (_what, chosen, label) => expect(getLanguageLabel(chosen, options)).toBe(label))

test('the sort outlasts the visit, the languages do not', () =>
  expect(getFirstSelection(choose({'Sort By': 'a-z', Language: ['fr']}), 'en_GB')).toEqual(choose({'Sort By': 'a-z', Language: ['en']})))
