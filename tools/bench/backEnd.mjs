// Benchmarks the local back end: start, the newest episodes of a long show, and a search.
import {tsImport} from 'tsx/esm/api'
import {percentile, row} from './report.mjs'

const REQUESTS = 200
const INDICES = ['series', 'season', 'episode', 'curatedmix'].map(kind => `production_${kind}_contents`)
const WORDS = ['the', 'sea', 'a', 'morning', 'night', 'how', 'lantern', 'owl']

/** The 95th percentile of the response times, in ms. */
async function measurePercentile(send) {
  const times = []
  for (let n = 0; n < REQUESTS; n++) {
    const started = performance.now()
    await send(n)
    times.push(performance.now() - started)
  }
  return percentile(times, 0.95)
}

export async function measure() {
  const {startBackEnd} = await tsImport('../../e2e/support/backEnd.ts', import.meta.url)
  const {episodesBySeries} = await tsImport('../../src/data/graphql/documents/content.ts', import.meta.url)
  const {EXPO_PUBLIC_ALGOLIA_APPLICATION_ID: application, EXPO_PUBLIC_ALGOLIA_API_KEY: key, EXPO_PUBLIC_USER_POOL_CLIENT_ID: ClientId} = process.env
  const started = performance.now()
  const {port} = await startBackEnd()
  await fetch(`http://127.0.0.1:${port}/ping`)
  row('from start to first response', 'ms', performance.now() - started, {most: 2000})

  const send = async (path, body, headers) => (await fetch(`http://127.0.0.1:${port}${path}`, {method: 'POST', body: JSON.stringify(body), headers})).json()
  const signIn = {ClientId, AuthFlow: 'USER_PASSWORD_AUTH', AuthParameters: {USERNAME: 'free@example.com', PASSWORD: 'Listen-1234'}}
  const {AuthenticationResult} = await send('/userpool', signIn, {'x-amz-target': 'AWSCognitoIdentityProviderService.InitiateAuth'})

  const variables = {seriesID: '1009', limit: 20, sortDirection: 'DESC'}
  const newest = await measurePercentile(async () => {
    const {data} = await send('/graphql', {query: episodesBySeries, variables}, {authorization: AuthenticationResult.IdToken})
    if (data?.episodesBySeries.items.length !== 20) throw new Error('The newest episodes are missing.')
  })
  row('20 newest of 253 episodes, 95th percentile', 'ms', newest, {most: 20})

  const search = await measurePercentile(async n => {
    const requests = INDICES.map(indexName => ({indexName, query: WORDS[n % WORDS.length], hitsPerPage: 20}))
    const response = await send('/search/1/indexes/*/queries', {requests}, {'x-algolia-application-id': application, 'x-algolia-api-key': key})
    if (response.results?.length !== INDICES.length) throw new Error('The search failed.')
  })
  row('search in four indices, 95th percentile', 'ms', search, {most: 50})
}
