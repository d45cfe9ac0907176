import {beforeEach, expect, test, vi} from 'vitest'
import {clearCachedUserData} from '#/data/session/currentUser'
import {graphqlClient} from './client'
import {type LiveQueryHandlers, liveQuery} from './liveQuery'

/** The server's responses, in order. */
let responses: (object | Promise<object>)[]
let sent: {operationName: string; variables: object}[]
let signals: AbortSignal[]

beforeEach(async () => {
  responses = []
  sent = []
  signals = []
  vi.stubGlobal('fetch', async (_url: string, {body, signal}: {body: string; signal: AbortSignal}) => {
    sent.push(JSON.parse(body))
    signals.push(signal)
    const response = await responses.shift()
    if (!response) throw new TypeError('Failed to fetch')
    return response instanceof Response ? response : Response.json(response)
  })
  graphqlClient.clearStore()
})

const fetchData = (query: string, data: object) => {
  responses.push({data})
  return graphqlClient.query({query, fetchPolicy: 'network-only'})
}
const readCache = (query: string) => graphqlClient.query<never>({query}).then(({data}) => data)

test('rejects with the error message of the server, which callers search', async () => {
  responses.push({data: null, errors: [{message: 'Request failed. Status Code: 400'}]})
  await expect(graphqlClient.mutate({mutation: 'mutation { updateFavorite { id } }'})).rejects.toThrow('Status Code: 400')
})

const season = (argument: string) => `{ episodesBySeason(seasonID: "s", ${argument}) { items { id } nextToken } }`
const seasonData = (ids: string, nextToken: string | null = null) => ({
  episodesBySeason: {__typename: 'EpisodeConnection', items: [...ids].map(id => ({__typename: 'Episode', id})), nextToken},
})
const follow = (show: string) => `{ getFavorite(id: "f") { id series { ${show} } } }`
const follows = (show: string) => `{ favoritesByUser(user: "u") { items { id series { id ${show} } } } }`
const followsData = (id: string, show: object) => ({
  favoritesByUser: {__typename: 'FavoriteConnection', items: [{__typename: 'Favorite', id, series: {__typename: 'Series', id, ...show}}]},
})
const followData = (series: object) => ({getFavorite: {__typename: 'Favorite', id: 'f', series: {__typename: 'Series', ...series}}})

test.each([
  ['pages of a season share a cache entry', season('nextToken: "1"'), seasonData('a'), season('nextToken: "2"'), seasonData('b'), seasonData('b')],
  [
    'each sort direction has its own cache entry',
    season('sortDirection: ASC'),
    seasonData('a'),
    season('sortDirection: DESC'),
    seasonData('b'),
    seasonData('a'),
  ],
  [
    'a show keeps its cached fields when a response contains it without its id',
    follow('id title'),
    followData({id: 's', title: 'Kiln'}),
    follow('seasonCount'),
    followData({seasonCount: 1}),
    followData({id: 's', title: 'Kiln'}),
  ],
  [
    'refetching the first page keeps the pages after it',
    season('sortDirection: ASC'),
    seasonData('abcd', 'e'),
    season('sortDirection: ASC'),
    seasonData('nab', 'c'),
    seasonData('nabcd', 'e'),
  ],
  [
    'a show that another query adds to a list does not make the list a cache miss',
    follows('episodes { nextToken }'),
    followsData('s', {episodes: {__typename: 'EpisodeConnection', nextToken: null}}),
    follows('title'),
    followsData('new', {title: 'Kiln'}),
    followsData('new', {episodes: null}),
  ],
])('%s', async (_title, first, firstData, second, secondData, expected) => {
  await fetchData(first, firstData)
  await fetchData(second, secondData)
  expect(await readCache(first)).toEqual(expected)
  expect(sent).toHaveLength(2)
})

const series = '{ getSeries(id: "1") { id title } }'
const seriesData = (title: string) => ({getSeries: {__typename: 'Series', id: '1', title}})
type SeriesData = {getSeries: {title: string}}

function watchSeries() {
  const events: string[] = []
  const handlers: LiveQueryHandlers<SeriesData> = {
    onCompleted: data => events.push(data.getSeries.title),
    onError: failure => events.push(failure.message),
  }
  const states: string[] = []
  const live = liveQuery<SeriesData>({query: series}, () => handlers)
  const read = () => `${live.read().data?.getSeries.title}${live.read().loading ? ', loading' : ''}${live.read().error ? ', failed' : ''}`
  states.push(read())
  const stop = live.subscribe(() => states.push(read()))
  return {live, events, states, stop}
}
const settle = () => new Promise(resolve => setTimeout(resolve, 10))

test('a live query returns the cached data, then the response, then updates from other queries', async () => {
  await fetchData(series, seriesData('Stored'))
  responses.push({data: seriesData('Fresh')})
  const {events, states, stop} = watchSeries()
  await settle()
  await fetchData('{ getSeries(id: "1") { id title slug } }', {getSeries: {...seriesData('Renamed').getSeries, slug: 'renamed'}})
  await settle()
  stop()
  expect(states).toEqual(['Stored, loading', 'Fresh', 'Renamed'])
  expect(events).toEqual(['Fresh'])
})

test('unchanged records do not re-render, even if they have moved within their list', async () => {
  const show = (id: string, title = 'Kiln') => ({__typename: 'Series', id, title, keywords: ['clay'], images: [{__typename: 'Image', url: `${id}.png`}]})
  const response = (...items: object[]) => ({data: {shows: {__typename: 'Shows', items}}})
  responses.push(response(show('a'), show('b')), response(show('a'), show('b')), response(show('c'), show('a'), show('b', 'New title')))
  const live = liveQuery<{shows: {items: object[]}}>({query: '{ shows { items { id title keywords images { url } } } }'}, () => ({}))
  const rendered: (object[] | undefined)[] = []
  const stop = live.subscribe(() => rendered.push(live.read().data?.shows.items))
  await settle()
  await live.refetch()
  await live.refetch()
  stop()
  const [first = [], second = []] = rendered
  expect(rendered).toHaveLength(2)
  expect(second[1]).toBe(first[0])
  expect(second[2]).not.toBe(first[1])
})

test('a refetch does not set "loading", and keeps the data when it fails', async () => {
  responses.push({data: seriesData('First')}, {data: seriesData('Second')})
  const {live, events, states, stop} = watchSeries()
  await settle()
  await live.refetch()
  await live.refetch() // fails: no response is left
  await fetchData(series, seriesData('Third'))
  stop()
  expect(states).toEqual(['undefined, loading', 'First', 'Second', 'Second, failed', 'Third'])
  expect(events).toEqual(['First', 'Second', 'Failed to fetch'])
})

test('a page that arrives after its screen has unmounted does not remove newer data', async () => {
  const query = season('sortDirection: ASC')
  responses.push({data: seasonData('b', 'c')})
  const live = liveQuery({query}, () => ({}))
  const stop = live.subscribe(() => undefined)
  await settle()
  responses.push(settle().then(() => ({data: seasonData('c')})))
  const more = live.fetchMore({nextToken: 'c'})
  stop()
  await fetchData(query, seasonData('ab', 'c'))
  await more
  expect(await readCache(query)).toEqual(seasonData('abc'))
})

test('a refetch after some seconds does not wait for a lost response', async () => {
  vi.useFakeTimers()
  const lost = new Promise<object>(() => undefined)
  responses.push(lost, {data: seriesData('Fresh')})
  const {live, events, states, stop} = watchSeries()
  void live.refetch() // at once: shares the pending request
  await vi.advanceTimersByTimeAsync(4000)
  expect(sent).toHaveLength(1)
  void live.refetch()
  await vi.advanceTimersByTimeAsync(60_000)
  stop()
  vi.useRealTimers()
  expect([states.at(-1), events, sent.length]).toEqual(['Fresh', ['Fresh'], 2])
})

test('a query after a mutation does not share a request from before it', async () => {
  responses.push(new Promise<object>(() => undefined), {data: {updateSeries: null}}, {data: seriesData('Changed')})
  void graphqlClient.query({query: series, fetchPolicy: 'network-only'}).catch(() => undefined)
  await graphqlClient.mutate({mutation: 'mutation { updateSeries { id } }'})
  expect(await graphqlClient.query({query: series, fetchPolicy: 'network-only'})).toEqual({data: seriesData('Changed')})
})

test('a request is aborted when its last subscriber has unsubscribed', async () => {
  watchSeries().stop()
  await settle()
  expect(sent).toEqual([])

  responses.push(new Promise<object>(() => undefined), {data: seriesData('Fresh')})
  const [one, other] = [watchSeries(), watchSeries()]
  await settle()
  one.stop()
  expect(signals.map(({aborted}) => aborted)).toEqual([false])
  other.stop()
  const {states, stop} = watchSeries()
  await settle()
  stop()
  expect(signals.map(({aborted}) => aborted)[0]).toBe(true)
  expect(states).toEqual(['undefined, loading', 'Fresh'])
})

test('a lost response times out', async () => {
  vi.useFakeTimers()
  responses.push(new Promise<object>(() => undefined))
  const result = graphqlClient.query({query: series, fetchPolicy: 'network-only'}).catch(() => 'failed')
  await vi.advanceTimersByTimeAsync(30_000)
  vi.useRealTimers()
  expect(await result).toBe('failed')
})

test('a slow response does not time out, and is not requested again while it arrives', async () => {
  vi.useFakeTimers()
  const chunks = JSON.stringify({data: seriesData('Slow')}).match(/.{1,20}/g) ?? []
  const body = new ReadableStream({
    async pull(stream) {
      await new Promise(resolve => setTimeout(resolve, 15_000))
      const chunk = chunks.shift()
      if (chunk) stream.enqueue(new TextEncoder().encode(chunk))
      else stream.close()
    },
  })
  responses.push(new Response(body))
  const {live, events, stop} = watchSeries()
  await vi.advanceTimersByTimeAsync(10_000)
  void live.refetch()
  await vi.advanceTimersByTimeAsync(120_000)
  stop()
  vi.useRealTimers()
  expect([events, sent.length]).toEqual([['Slow'], 1])
})

const privateResponse = {data: seriesData('Private')}
const sendQuery = () => graphqlClient.query({query: series})
const sendMutation = () => graphqlClient.mutate({mutation: `mutation ${series}`})

test.each([
  ['a response that arrives after the cache was cleared', sendQuery, graphqlClient.clearStore, 'dropped'],
  ['a response that arrives during sign-out', sendQuery, clearCachedUserData, 'dropped'],
  ['the response to a mutation that arrives during sign-out is returned, but', sendMutation, clearCachedUserData, privateResponse],
])('%s is not cached', async (_title, send, signOut, outcome) => {
  let release: (response: object) => void = () => undefined
  responses.push(
    new Promise<object>(resolve => {
      release = resolve
    }),
  )
  const result = send().catch(() => 'dropped')
  await settle()
  void signOut()
  release(privateResponse)
  expect(await result).toEqual(outcome)
  expect(JSON.stringify(graphqlClient.extract())).not.toContain('Private')
})
