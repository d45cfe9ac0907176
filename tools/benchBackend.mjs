// How long the local back end takes for the newest episodes of a long show and for a search, and how long until it answers at all.
import {fileURLToPath} from 'node:url'
import {tsImport} from 'tsx/esm/api'

const REQUESTS = 200
const INDICES = ['series', 'season', 'episode', 'curatedmix'].map(kind => `production_${kind}_contents`)
const WORDS = ['the', 'sea', 'a', 'morning', 'night', 'how', 'lantern', 'owl']
const load = path => tsImport(`../${path}`, import.meta.url)

/** The time in ms that 95 of 100 requests stay under. */
async function measure(send) {
  const times = []
  for (let n = 0; n < REQUESTS; n++) {
    const started = performance.now()
    await send(n)
    times.push(performance.now() - started)
  }
  return times.sort((a, b) => a - b)[Math.ceil(REQUESTS * 0.95) - 1]
}

const report = (name, value, limit, unit) => console.log(`${value <= limit ? 'ok  ' : 'OVER'} ${name}: ${value.toFixed(1)} ${unit} (at most ${limit})`)

process.loadEnvFile(fileURLToPath(new URL('../.env', import.meta.url)))
const {Backend} = await load('backend/tests/support.ts')
const {episodesBySeries} = await load('src/data/graphql/documents/content.ts')
const {EXPO_PUBLIC_ALGOLIA_APPLICATION_ID: application, EXPO_PUBLIC_ALGOLIA_API_KEY: key} = process.env
const backend = new Backend()
const started = performance.now()
await backend.start()
try {
  report('start to first answer', performance.now() - started, 2000, 'ms')
  const {IdToken} = await backend.signIn('free@example.com')

  const variables = {seriesID: '1009', limit: 20, sortDirection: 'DESC'}
  const newest = await measure(async () => {
    const {data} = await backend.ask(episodesBySeries, variables, IdToken)
    if (data?.episodesBySeries.items.length !== 20) throw new Error('The newest episodes are missing.')
  })
  report('20 newest of 250 episodes', newest, 20, 'ms')

  const search = await measure(async n => {
    const requests = INDICES.map(indexName => ({indexName, query: WORDS[n % WORDS.length], hitsPerPage: 20}))
    const answer = await backend.send('/search/1/indexes/*/queries', {
      body: {requests},
      headers: {'x-algolia-application-id': application, 'x-algolia-api-key': key},
    })
    if ((await answer.json()).results?.length !== INDICES.length) throw new Error('The search failed.')
  })
  report('search over four indices', search, 50, 'ms')
} finally {
  await backend.end()
}
