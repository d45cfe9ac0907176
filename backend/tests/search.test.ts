/*
 * Sends search requests to the back end in the format of the Algolia client and checks matching,
 * highlighting, suggestions and status codes. Every request goes through one multi-query route:
 * search posts a list and returns a result for each entry, while find and suggest wrap it for a
 * single query. The tests share one server and its catalogue, which one of them changes near the
 * end.
 */
import {afterAll, beforeAll, expect, test} from 'vitest'
import {Backend} from './support.ts'

const backend = new Backend()
beforeAll(() => backend.start())
afterAll(() => backend.end())

type Hit = {objectID: string; query?: string; seriesID?: string; _highlightResult?: {query: {value: string}}}
type Result = {index: string; query: string; queryID?: string; hits: Hit[]; userData?: {contentPages: {location?: {screen: string}}[]}[]}
const keys = {'x-algolia-application-id': 'local', 'x-algolia-api-key': 'local-search-key'}
const TIE_INS = 'NOT seriesType:"Product Tie in"'

async function search(requests: object[]): Promise<Result[]> {
  const response = await backend.send('/search/1/indexes/*/queries', {headers: keys, body: {requests}})
  return ((await response.json()) as {results: Result[]}).results
}
/**
 * Returns the ids of the hits in ranked order. The options are spread last, so they can also
 * replace the index name or the query.
 */
const find = async (index: string, query: string, more = {}) =>
  (await search([{indexName: `production_${index}`, query, ...more}]))[0]?.hits.map(hit => hit.objectID)

// The ids are compared as an ordered list, so a row with several ids, such as the one for
// children, also fixes the ranking. An empty list means that nothing at all may match.
test.each([
  ['matches the start of words in title and description', 'series_contents', 'ferr nig', ['1001']],
  ['ignores accents and case', 'series_contents', 'DERNIERE', ['1030']],
  ['does not match in the middle of a word', 'series_contents', 'erry', []],
  ['allows a typo in each word', 'series_contents', 'mornig legder', ['1002']],
  ['finds only shows for children in their index', 'kids_series_contents', 'the', ['1003', '1036', '1026']],
  ['finds Japanese', 'series_contents', '木漏', ['1032']],
  ['finds Hindi, which writes vowels as combining marks', 'series_contents', 'चाय', ['1034']],
  ['finds nothing for an emoji that no show contains', 'series_contents', '🚢', []],
  ['finds playlists', 'curatedmix_contents', 'back seat', ['2003']],
])('%s', async (_promise, index, query, ids) => {
  expect(await find(index, query)).toEqual(ids)
})

test('a filter excludes product tie-ins', async () => {
  expect(await find('series_contents', 'lantern')).toContain('1008')
  // The query is the same as above, where 1008 is found, so its absence here is due to the filter
  // alone.
  expect(await find('series_contents', 'lantern', {filters: TIE_INS})).not.toContain('1008')
  // Zero is a real page size and must not be replaced by a default.
  expect(await find('series_contents', 'lantern', {hitsPerPage: 0})).toEqual([])
})

test('results have the order of the requests, and each has its own query id if requested', async () => {
  const searchBoth = (more = {}) => search(['episode', 'series'].map(kind => ({indexName: `production_${kind}_contents`, query: 'stats', ...more})))
  const results = await searchBoth({clickAnalytics: true})
  expect(results.map(result => result.index)).toEqual(['production_episode_contents', 'production_series_contents'])
  // Two equal ids, or two missing ones, would leave a set of size 1.
  expect(new Set(results.map(result => result.queryID)).size).toBe(2)
  expect(results.map(result => result.userData?.[0]?.contentPages[0]?.location?.screen)).toEqual(['/stats', '/stats'])
  expect((await searchBoth()).map(result => result.queryID)).toEqual([undefined, undefined])
})

/**
 * The large page size makes room for the whole list of suggestions, which the test with the empty
 * query relies on.
 */
const suggest = async (query: string, more = {}) =>
  (await search([{indexName: 'production_contents_query_suggestions', query, hitsPerPage: 1000, ...more}]))[0]?.hits ?? []

// The mark covers as many letters as were typed, counted in the corrected word: "fery" has four,
// so "ferr" is marked in "ferry". An empty list of attributes leaves out the highlight altogether.
// Each row expects exactly one suggestion.
test.each([
  ['trail', {}, '<em>trail</em>ers <img src=x onerror=alert(1)>'],
  ['lnog fery', {}, 'the <em>long</em> <em>ferr</em>y'],
  ['long fer', {highlightPreTag: '<b>', highlightPostTag: '</b>'}, 'the <b>long</b> <b>fer</b>ry'],
  ['long fer', {attributesToHighlight: []}, undefined],
])('a suggestion for "%s" with the options %j highlights the typed letters', async (query, more, marked) => {
  expect((await suggest(query, more)).map(hit => hit._highlightResult?.query.value)).toEqual([marked])
})

test('each suggestion has results, except for the last one, which contains markup', async () => {
  const queries = (await suggest('')).map(({query = ''}) => query)
  // Two requests are sent for each suggestion, one per index. Each result repeats its query, which
  // lets the next line trace it back to the suggestion.
  const results = await search(queries.flatMap(query => ['production_contents', 'production_series_contents'].map(indexName => ({indexName, query}))))
  // One of the two indexes is enough, and a result with userData but no hits counts as well, as
  // with a query that leads to a page.
  const found = new Set(results.flatMap(({query, hits, userData}) => (hits.length || userData ? [query] : [])))
  expect(queries.length).toBeGreaterThan(50)
  expect(queries.filter(query => !found.has(query))).toEqual([queries.at(-1)])
})

test('the index is updated after a change to the catalogue', async () => {
  // The new title stays in the shared server. The requests below check nothing but the status, so
  // it doesn't affect them.
  await backend.send('/test/catalogue', {body: {patch: {type: 'series', id: '1017', fields: {title: 'Third Breath'}}}})
  expect(await find('series_contents', 'third breath')).toEqual(['1017'])
})

// Wrong types inside an entry are tolerated with 200, whereas an entry that is not an object gives
// 400. The query "constructor" is there because plain JavaScript objects inherit a property of
// that name, so a careless lookup by word would find a function instead of nothing.
test.each([
  ['a wrong key', {...keys, 'x-algolia-api-key': 'guess'}, {requests: []}, 403],
  ['a missing list', keys, {}, 400],
  ['invalid entries in the list', keys, {requests: [null]}, 400],
  ['values of the wrong type', keys, {requests: [{indexName: 'production_contents', query: 7, hitsPerPage: 'x'}]}, 200],
  ['a query named like an inherited property', keys, {requests: [{indexName: 'production_series_contents', query: 'constructor'}]}, 200],
  ['an unknown index', keys, {requests: [{indexName: 'secrets', query: ''}]}, 404],
])('a request with %s returns the right status', async (_what, headers, body, status) => {
  expect((await backend.send('/search/1/indexes/*/queries', {headers, body})).status).toBe(status)
})
