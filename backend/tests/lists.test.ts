/*
 * Checks page sizes, order, totals and filters of the list queries, and how saved progress appears
 * in several queries. `read` requests a field under the alias `page`, which gives the pagination
 * and table tests one result type. The tests share a signed-in free user, and progress saved by
 * one of them remains for the next. The last test relies on progress in show 1007 that no test
 * here saves.
 */
import {afterAll, beforeAll, expect, it} from 'vitest'
import {Backend, FREE} from './support.ts'

const backend = new Backend()
let token = ''
beforeAll(async () => {
  await backend.start()
  token = (await backend.signIn('free@example.com')).IdToken
})
afterAll(() => backend.end())

type Item = {id: string; releaseDate: string}
type Page = {items: Item[]; nextToken: string | null; total?: number}

async function read(field: string): Promise<Page> {
  const {data, errors} = await backend.graphql<{page: Page}>(`{page: ${field}}`, {}, token)
  // Turns a GraphQL error into a failed test that shows its message, instead of a TypeError on the
  // missing data.
  if (!data) throw new Error(errors?.[0]?.message)
  return data.page
}

it('paginates a long show, newest episode first, without gaps or duplicates', async () => {
  const seen: Item[] = []
  let nextToken: string | null = null
  // The first page is read without a token, so the loop has to run once before there is a token to
  // test.
  do {
    const pageArgument = nextToken ? `, nextToken: "${nextToken}"` : ''
    // The requested limit is far above the 50 items that a page may hold. A show of 250 episodes
    // therefore needs at least five rounds.
    const page = await read(`episodesBySeries(seriesID: 1009, limit: 10000, sortDirection: DESC${pageArgument}) {items {id releaseDate} nextToken}`)
    expect(page.items.length).toBeLessThanOrEqual(50)
    seen.push(...page.items)
    nextToken = page.nextToken
  } while (nextToken)
  const {data} = await backend.graphql<{getSeries: {episodeCount: number}}>('{getSeries(id: 1009) {episodeCount}}', {}, token)
  expect(data?.getSeries.episodeCount).toBeGreaterThanOrEqual(250)
  // The ids are compared with the count that the show itself reports, so a skipped episode makes
  // the set too small.
  expect(new Set(seen.map(item => item.id)).size).toBe(data?.getSeries.episodeCount)
  // Sorts a copy, since sorting in place would compare the list with itself. ISO-like dates
  // compare as strings, and because the sort is stable, episodes with equal dates may come in any
  // order.
  expect(seen).toEqual([...seen].sort((a, b) => (a.releaseDate < b.releaseDate ? 1 : a.releaseDate > b.releaseDate ? -1 : 0)))
})

type Counted = {id: string; episodeCount: number; episodeCountFull: number; all: Page; full: Page}
/**
 * The aliases `all` and `full` allow the field `episodes` to be requested twice with different
 * filters. Shows and seasons use the same selection, so one comparison works for both.
 */
const COUNTED = 'id episodeCount episodeCountFull all: episodes {items {id}} full: episodes(filter: {or: [{episodeType: {eq: full}}]}) {items {id}}'

it('has counts that match its lists', async () => {
  const {data, errors} = await backend.graphql<{searchSeriess: {items: (Counted & {seasonCount: number; seasons: {items: Counted[]}})[]}}>(
    `{searchSeriess {items {${COUNTED} seasonCount seasons {items {${COUNTED}}}}}}`,
    {},
    token,
  )
  expect(errors).toBeUndefined()
  const series = data?.searchSeriess.items ?? []
  // The ids are included so that a mismatch names the show it belongs to.
  expect(series.map(one => [one.id, one.seasonCount])).toEqual(series.map(one => [one.id, one.seasons.items.length]))
  const counted = series.flatMap(one => [one, ...one.seasons.items])
  expect(counted.length).toBeGreaterThan(series.length) // there are both shows and seasons to compare
  expect(counted.map(one => [one.id, one.episodeCount, one.episodeCountFull])).toEqual(
    counted.map(one => [one.id, one.all.items.length, one.full.items.length]),
  )
})

// The two numbers are the items on the page and the total, with null where no total is requested.
// With 12 episodes, an offset of 10 leaves 2 although the limit is 60. Types compare as strings:
// "trailer" sorts after "full" and "bonus" before it, so `gt` finds only trailers there. Ids are
// given both as numbers and as strings.
it.each([
  [
    'a show without seasons by its number and season "0"',
    'searchEpisodes(limit: 5, filter: {seriesID: {eq: 1003}, seasonID: {eq: "0"}, or: [{episodeTypeString: {eq: "full"}}, {episodeTypeString: {eq: "bonus"}}]})',
    5,
    12,
  ],
  ['the rest of its episodes with an offset', 'searchEpisodes(from: 10, limit: 60, filter: {seriesID: {eq: "1003"}})', 2, 12],
  ['20 episodes without a limit', 'searchEpisodes', 20, null],
  ['only episodes with a free date', 'searchEpisodes(filter: {seriesID: {eq: "1005"}, publishDate: {exists: true}})', 0, 0],
  ['trailers as the types after "full"', 'episodesBySeriesAndType(seriesID: 1004, episodeType: {gt: "full"}, limit: 10000)', 2, null],
  ['no episodes of season "0"', 'episodesBySeason(seasonID: 0)', 0, null],
  ['a long season 20 at a time', 'episodesBySeason(seasonID: "1001-2")', 20, null],
])('finds %s', async (_, field, length, total) => {
  // Asks for `total` only where a row expects one; otherwise it is absent from the page and
  // becomes null for the comparison.
  const page = await read(`${field} {items {id} ${total === null ? '' : 'total'}}`)
  expect([page.items.length, page.total ?? null]).toEqual([length, total])
})

it('returns saved progress at once in all queries', async () => {
  // The value comes back rounded to two decimals, 41.237 as 41.24.
  const item = {id: `${FREE}-1002001`, episodeID: '1002001', seriesID: '1002', percentageCompleted: 41.237}
  await backend.graphql('mutation ($input: SetListeningHistoriesInput!) {setListeningHistories(input: $input) {nextToken}}', {input: {items: [item]}}, token)
  // With `limit: 1` the lists must put the episode just saved first; it is not enough that they
  // contain it.
  const {data} = await backend.graphql(
    `{getEpisode(id: "1002001") {listeningHistory {items {percentageCompleted}}}
      getContinueListeningCollectionData(limit: 1) {items {id}}
      listeningHistoryByUser(sortDirection: DESC, limit: 1) {items {episodeID}}}`,
    {},
    token,
  )
  expect(data).toEqual({
    getEpisode: {listeningHistory: {items: [{percentageCompleted: 41.24}]}},
    getContinueListeningCollectionData: {items: [{id: '1002001'}]},
    listeningHistoryByUser: {items: [{episodeID: '1002001'}]},
  })
})

it('returns the progress on a replaced episode with its replacement', async () => {
  const {data} = await backend.graphql<{listeningHistoryByUserAndSeries: {items: {episode: null; oldEpisodes: {items: {id: string}[]}}[]}}>(
    '{listeningHistoryByUserAndSeries(seriesIDUpdatedAt: {beginsWith: {seriesID: "1007"}}) {items {episode {id} oldEpisodes {items {id}}}}}',
    {},
    token,
  )
  // The entry has no `episode` of its own any more, and `oldEpisodes` supplies the id under which
  // the progress is then found. `toBeNull` also fails if there is no entry, because the value
  // would be undefined.
  const [entry] = data?.listeningHistoryByUserAndSeries.items ?? []
  const id = entry?.oldEpisodes.items[0]?.id
  expect(entry?.episode).toBeNull()
  const episode = await backend.graphql(`{getEpisode(id: "${id}") {listeningHistory {items {percentageCompleted}}}}`, {}, token)
  expect(episode.data).toEqual({getEpisode: {listeningHistory: {items: [{percentageCompleted: 30}]}}})
})
