import {beforeEach, expect, test, vi} from 'vitest'
import {graphqlClient} from '#/data/graphql/client'
import type {Variables} from '#/data/graphql/document'
import {getEpisodesBySeason, getEpisodesWithOffset} from '#/data/graphql/documents/shows'
import {liveQuery} from '#/data/graphql/liveQuery'
import {getAllEpisodesVariables, getNextOffset, getNextToken, readAllEpisodes, readSeason} from './pages'

/** What the server has. */
let episodes: string[]
const PAGE_SIZE = 2

beforeEach(() => {
  vi.spyOn(console, 'warn').mockReturnValue()
  graphqlClient.clearStore()
  vi.stubGlobal('fetch', async (_url: string, {body}: {body: string}) => {
    const {operationName, variables} = JSON.parse(body) as {operationName: string; variables: {from?: number; nextToken?: string}}
    const start = Number(variables.from ?? variables.nextToken ?? 0)
    const items = episodes.slice(start, start + PAGE_SIZE).map(id => ({__typename: 'Episode', id}))
    const nextToken = start + PAGE_SIZE < episodes.length ? String(start + PAGE_SIZE) : null
    return Response.json({
      data: {[operationName === 'GetEpisodesBySeason' ? 'episodesBySeason' : 'searchEpisodes']: {__typename: 'Episodes', items, nextToken}},
    })
  })
})

/** The list of a screen that is open. */
async function open(query: string, variables: Variables) {
  const list = liveQuery<Parameters<typeof readSeason>[0] & Parameters<typeof readAllEpisodes>[0]>({query, variables}, () => ({}))
  const close = list.subscribe(() => undefined)
  await list.refetch()
  const answer = () => list.read().data ?? {}
  const shown = () => (readSeason(answer()) ?? readAllEpisodes(answer()) ?? []).map(({id}) => id).join('')
  const readOn = async () => {
    for (let next = getNextToken(answer()); next; next = getNextToken(answer())) await list.fetchMore(next)
    return shown()
  }
  return {...list, close, shown, readOn}
}

test('a season that was read to its end goes on with what is published later', async () => {
  episodes = [...'12345']
  const season = {seasonID: 's', sortDirection: 'ASC'}
  const first = await open(getEpisodesBySeason, season)
  expect(await first.readOn()).toBe('12345')
  first.close()

  episodes.push('6', '7')
  const second = await open(getEpisodesBySeason, season)
  expect(second.shown()).toBe('12345')
  expect(await second.readOn()).toBe('1234567')
})

test('an episode that a new one has pushed onto the next page is not listed twice', async () => {
  episodes = [...'4321']
  const {fetchMore, shown} = await open(getEpisodesWithOffset, getAllEpisodesVariables('1'))
  episodes.unshift('5')
  await fetchMore(getNextOffset({}, [{id: '4'}, {id: '3'}]))
  expect(shown()).toBe('432')
})
