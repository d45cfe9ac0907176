import {afterAll, beforeAll, expect, test} from 'vitest'
import {Backend} from './support.ts'

const backend = new Backend()
beforeAll(() => backend.start())
afterAll(() => backend.end())

type Hit = {objectID: string; query?: string; seriesID?: string; _highlightResult?: {query: {value: string}}}
type Result = {index: string; query: string; queryID?: string; hits: Hit[]; userData?: {contentPages: {location?: {screen: string}}[]}[]}
const keys = {'x-algolia-application-id': 'local', 'x-algolia-api-key': 'local-search-key'}
const TIE_INS = 'NOT seriesType:"Product Tie in"'

async function ask(requests: object[]): Promise<Result[]> {
  const answer = await backend.send('/search/1/indexes/*/queries', {headers: keys, body: {requests}})
  return ((await answer.json()) as {results: Result[]}).results
}
const find = async (index: string, query: string, more = {}) =>
  (await ask([{indexName: `production_${index}`, query, ...more}]))[0]?.hits.map(hit => hit.objectID)

test.each([
  ['each word begins a word of title or description', 'series_contents', 'ferr nig', ['1001']],
  ['accents and capitals do not matter', 'series_contents', 'DERNIERE', ['1030']],
  ['a word from the middle finds nothing', 'series_contents', 'erry', []],
  ['a slip in each word is forgiven', 'series_contents', 'mornig legder', ['1002']],
  ['children find nothing else', 'kids_series_contents', 'the', ['1003', '1036', '1026']],
  ['Japanese', 'series_contents', '木漏', ['1032']],
  ['Hindi, whose vowels are marks', 'series_contents', 'चाय', ['1034']],
  ['a pictogram that stands nowhere', 'series_contents', '🚢', []],
  ['a playlist', 'curatedmix_contents', 'back seat', ['2003']],
])('%s', async (_promise, index, query, ids) => {
  expect(await find(index, query)).toEqual(ids)
})

test('products are left out when the application asks for it', async () => {
  expect(await find('series_contents', 'lantern')).toContain('1008')
  expect(await find('series_contents', 'lantern', {filters: TIE_INS})).not.toContain('1008')
  expect(await find('series_contents', 'lantern', {hitsPerPage: 0})).toEqual([])
})

test('results stand in the order of the requests, each with its own query id if the request asks for one', async () => {
  const search = (more = {}) => ask(['episode', 'series'].map(kind => ({indexName: `production_${kind}_contents`, query: 'stats', ...more})))
  const results = await search({clickAnalytics: true})
  expect(results.map(result => result.index)).toEqual(['production_episode_contents', 'production_series_contents'])
  expect(new Set(results.map(result => result.queryID)).size).toBe(2)
  expect(results.map(result => result.userData?.[0]?.contentPages[0]?.location?.screen)).toEqual(['/stats', '/stats'])
  expect((await search()).map(result => result.queryID)).toEqual([undefined, undefined])
})

const suggest = async (query: string, more = {}) =>
  (await ask([{indexName: 'production_contents_query_suggestions', query, hitsPerPage: 1000, ...more}]))[0]?.hits ?? []

test.each([
  ['trail', {}, '<em>trail</em>ers <img src=x onerror=alert(1)>'],
  ['lnog fery', {}, 'the <em>long</em> <em>ferr</em>y'],
  ['long fer', {highlightPreTag: '<b>', highlightPostTag: '</b>'}, 'the <b>long</b> <b>fer</b>ry'],
  ['long fer', {attributesToHighlight: []}, undefined],
])('a suggestion for "%s" marks what was typed as %j asks, and changes nothing else', async (query, more, marked) => {
  expect((await suggest(query, more)).map(hit => hit._highlightResult?.query.value)).toEqual([marked])
})

test('each suggestion finds something, but the last one, which somebody once tried', async () => {
  const queries = (await suggest('')).map(({query = ''}) => query)
  const results = await ask(queries.flatMap(query => ['production_contents', 'production_series_contents'].map(indexName => ({indexName, query}))))
  const found = new Set(results.flatMap(({query, hits, userData}) => (hits.length || userData ? [query] : [])))
  expect(queries.length).toBeGreaterThan(50)
  expect(queries.filter(query => !found.has(query))).toEqual([queries.at(-1)])
})

test('the index follows the catalogue', async () => {
  await backend.send('/test/catalogue', {body: {patch: {type: 'series', id: '1017', fields: {title: 'Third Breath'}}}})
  expect(await find('series_contents', 'third breath')).toEqual(['1017'])
})

test.each([
  ['a wrong key', {...keys, 'x-algolia-api-key': 'guess'}, {requests: []}, 403],
  ['no list', keys, {}, 400],
  ['nonsense in the list', keys, {requests: [null]}, 400],
  ['a text that is none', keys, {requests: [{indexName: 'production_contents', query: 7, hitsPerPage: 'x'}]}, 200],
  ['a word that every table of the language knows', keys, {requests: [{indexName: 'production_series_contents', query: 'constructor'}]}, 200],
  ['an unknown index', keys, {requests: [{indexName: 'secrets', query: ''}]}, 404],
])('%s', async (_what, headers, body, status) => {
  expect((await backend.send('/search/1/indexes/*/queries', {headers, body})).status).toBe(status)
})
