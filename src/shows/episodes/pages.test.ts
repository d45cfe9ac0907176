/*
 * Tests paging through episode lists with the real client and a fake server that replaces fetch.
 * Each test fills episodes, opens a list and compares the ids joined into one string. Changing
 * episodes between requests imitates publishing, because the server slices the array anew at each
 * request.
 */
import {beforeEach, expect, test, vi} from 'vitest'
import {graphqlClient} from '#/data/graphql/client'
import type {Variables} from '#/data/graphql/document'
import {getEpisodesBySeason, getEpisodesWithOffset} from '#/data/graphql/documents/shows'
import {liveQuery} from '#/data/graphql/liveQuery'
import {getAllEpisodesVariables, getNextOffset, getNextToken, readAllEpisodes, readSeason} from './pages'

/** The episodes on the fake server. */
let episodes: string[]
const PAGE_SIZE = 2

beforeEach(() => {
  // The client is shared by the tests, so pages cached by one would otherwise appear in the next.
  graphqlClient.clearStore()
  vi.stubGlobal('fetch', async (_url: string, {body}: {body: string}) => {
    const {operationName, variables} = JSON.parse(body) as {operationName: string; variables: {from?: number; nextToken?: string}}
    // Offset queries send from and season queries send nextToken; with neither, the first page is
    // served.
    const start = Number(variables.from ?? variables.nextToken ?? 0)
    const items = episodes.slice(start, start + PAGE_SIZE).map(id => ({__typename: 'Episode', id}))
    // With 5 episodes the tokens are "2", then "4", then null, since 4 + 2 is not below 5.
    const nextToken = start + PAGE_SIZE < episodes.length ? String(start + PAGE_SIZE) : null
    return Response.json({
      data: {[operationName === 'GetEpisodesBySeason' ? 'episodesBySeason' : 'searchEpisodes']: {__typename: 'Episodes', items, nextToken}},
    })
  })
})

/** Subscribes to a list, as an open screen does. */
async function open(query: string, variables: Variables) {
  const list = liveQuery<Parameters<typeof readSeason>[0] & Parameters<typeof readAllEpisodes>[0]>({query, variables}, () => ({}))
  const close = list.subscribe(() => undefined)
  await list.refetch()
  const data = () => list.read().data ?? {}
  // Only one of the two readers is expected to find its list in the data, so the other is the
  // fallback.
  const shown = () => (readSeason(data()) ?? readAllEpisodes(data()) ?? []).map(({id}) => id).join('')
  const loadAll = async () => {
    // The token is read again after each page, and a null token ends the loop.
    for (let next = getNextToken(data()); next; next = getNextToken(data())) await list.fetchMore(next)
    return shown()
  }
  return {...list, close, shown, loadAll}
}

test('a fully loaded season can load episodes that are published later', async () => {
  episodes = [...'12345']
  const season = {seasonID: 's', sortDirection: 'ASC'}
  const first = await open(getEpisodesBySeason, season)
  expect(await first.loadAll()).toBe('12345')
  first.close()

  episodes.push('6', '7')
  // The store still holds the five episodes from the first visit, so they are shown at once
  // although a fresh first page has only two.
  const second = await open(getEpisodesBySeason, season)
  expect(second.shown()).toBe('12345')
  expect(await second.loadAll()).toBe('1234567')
})

test('an episode is not listed twice when a new one shifts it to the next page', async () => {
  episodes = [...'4321']
  const {fetchMore, shown} = await open(getEpisodesWithOffset, getAllEpisodesVariables('1'))
  episodes.unshift('5')
  // The list shows 4 and 3. With 5 in front, offset 2 now yields 3 and 2, so 3 arrives a second
  // time and must be kept once.
  await fetchMore(getNextOffset({}, [{id: '4'}, {id: '3'}]))
  expect(shown()).toBe('432')
})
