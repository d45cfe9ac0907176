/*
 * Registers faults through `/test/faults` and checks which requests they affect and what the
 * client then sees. The undisturbed text of the popular series is read once before the tests and
 * serves as the reference. By default a fault affects a single matching request and is then used
 * up, so the tests can follow each other on one backend. The last test uses `times: 0` and removes
 * its fault itself.
 */
import {afterAll, beforeAll, expect, it} from 'vitest'
import {Backend} from './support.ts'

const backend = new Backend()
let whole = ''
beforeAll(async () => {
  await backend.start()
  whole = await (await backend.send('/rest/popular/series')).text()
})
afterAll(() => backend.end())

const POPULAR = '/rest/popular/series'
/**
 * Never rejects: a failed request becomes status 0 with the name of the error as its text, so the
 * table can describe failures and responses alike.
 */
const read = async () => {
  const started = performance.now()
  try {
    // Ends the hanging request with a `TimeoutError`; the other requests must finish within this
    // time.
    const response = await backend.send(POPULAR, {signal: AbortSignal.timeout(1500)})
    // When the connection breaks after the headers, the status is already known and only reading
    // the body fails. That is why the row for `cut` expects 200.
    const text = await response.text().catch(() => 'broken off')
    return {status: response.status, text, took: performance.now() - started}
  } catch (failure) {
    return {status: 0, text: (failure as Error).name, took: performance.now() - started}
  }
}

it.each([
  ['error', {}, 500, 'A fault'],
  ['status', {status: 503, body: {busy: true}}, 503, 'busy'],
  ['drop', {}, 0, 'TypeError'],
  ['hang', {}, 0, 'TimeoutError'],
  ['cut', {}, 200, 'broken off'],
])('the fault "%s" affects one request after the skipped ones', async (mode, more, status, text) => {
  // With `skip: 1` the first of the three reads passes untouched, the second meets the fault, and
  // the third shows that it is used up.
  await backend.send('/test/faults', {body: {match: '/rest/popular', mode, skip: 1, ...more}})
  expect((await read()).text).toBe(whole)
  expect(await read()).toMatchObject({status, text: expect.stringContaining(text)})
  expect((await read()).text).toBe(whole)
})

it('can delay and slow down a response without changing it', async () => {
  await backend.send('/test/faults', {body: {match: '/rest/popular', mode: 'delay', ms: 300}})
  // At twice the text's length per second the response takes about 500 ms, so the limit of 400
  // below leaves some margin. The delay was registered first and affects the first read.
  await backend.send('/test/faults', {body: {match: '/rest/popular', mode: 'slow', bytesPerSecond: whole.length * 2}})
  for (const atLeast of [300, 400]) {
    const {text, took} = await read()
    expect(text).toBe(whole)
    expect(took).toBeGreaterThan(atLeast)
  }
})

it('can affect a single search, and logs the queries of all', async () => {
  const search = (query: string) =>
    backend.send('/search/1/indexes/*/queries', {
      body: {requests: [{indexName: 'production_contents', query}]},
      headers: {'x-algolia-application-id': 'local', 'x-algolia-api-key': 'local-search-key'},
    })
  // The given variables need to match only in part: the request also contains an `indexName` that
  // is not listed here.
  await backend.send('/test/faults', {body: {match: '/search', variables: {requests: [{query: 'tea'}]}, mode: 'status', status: 503}})
  expect([(await search('ferry')).status, (await search('tea')).status]).toEqual([200, 503])
  const log = (await (await backend.send('/test/requests')).json()) as {variables?: {requests?: {query: string}[]}}[]
  // Requests without search variables contribute nothing. The log holds the failed search too, and
  // an earlier search in this file would appear here as well.
  expect(log.flatMap(({variables}) => variables?.requests?.map(({query}) => query) ?? [])).toEqual(['ferry', 'tea'])
})

it('affects only the given operation and variables', async () => {
  const {IdToken} = await backend.signIn('free@example.com')
  const getSeries = (id: string) => backend.graphql('query GetSeries($id: ID!) {getSeries(id: $id) {id}}', {id}, IdToken)
  // Matches by operation name and variables together, so the same operation with id 1001 must stay
  // unaffected.
  await backend.send('/test/faults', {body: {match: 'GetSeries', variables: {id: '1002'}, mode: 'error', message: 'Out of order', times: 0}})
  expect((await getSeries('1001')).errors).toBeUndefined()
  expect((await getSeries('1002')).errors?.[0]?.message).toBe('Out of order')
  await backend.send('/test/faults', {method: 'DELETE'})
  expect((await getSeries('1002')).errors).toBeUndefined()
})
