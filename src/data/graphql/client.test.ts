import {beforeEach, expect, test, vi} from 'vitest'
import {clearCachedUserData} from '#/data/session/currentUser'
import {graphqlClient} from './client'
import {type LiveQueryHandlers, liveQuery} from './liveQuery'

// The server's answers, in order; a function is called when its turn comes. What was sent stands in `sent`.
let answers: (object | Promise<object>)[]
let sent: {operationName: string; variables: object}[]
let signals: AbortSignal[]

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  answers = []
  sent = []
  signals = []
  vi.stubGlobal('fetch', async (_url: string, {body, signal}: {body: string; signal: AbortSignal}) => {
    sent.push(JSON.parse(body))
    signals.push(signal)
    const answer = await answers.shift()
    if (!answer) throw new TypeError('Failed to fetch')
    return answer instanceof Response ? answer : Response.json(answer)
  })
  graphqlClient.clearStore()
})

const ask = (query: string, data: object) => {
  answers.push({data})
  return graphqlClient.query({query, fetchPolicy: 'network-only'})
}
const stored = (query: string) => graphqlClient.query<never>({query}).then(({data}) => data)

test('a refusal rejects with the words of the server, which callers search', async () => {
  answers.push({data: null, errors: [{message: 'Request failed. Status Code: 400'}]})
  await expect(graphqlClient.mutate({mutation: 'mutation { updateFavorite { id } }'})).rejects.toThrow('Status Code: 400')
})

const season = (argument: string) => `{ episodesBySeason(seasonID: "s", ${argument}) { items { id } nextToken } }`
const seasonAnswer = (ids: string, nextToken: string | null = null) => ({
  episodesBySeason: {__typename: 'EpisodeConnection', items: [...ids].map(id => ({__typename: 'Episode', id})), nextToken},
})
const follow = (show: string) => `{ getFavorite(id: "f") { id series { ${show} } } }`
const follows = (show: string) => `{ favoritesByUser(user: "u") { items { id series { id ${show} } } } }`
const followsAnswer = (id: string, show: object) => ({
  favoritesByUser: {__typename: 'FavoriteConnection', items: [{__typename: 'Favorite', id, series: {__typename: 'Series', id, ...show}}]},
})
const followAnswer = (series: object) => ({getFavorite: {__typename: 'Favorite', id: 'f', series: {__typename: 'Series', ...series}}})

test.each([
  ['pages of one season share their place', season('nextToken: "1"'), seasonAnswer('a'), season('nextToken: "2"'), seasonAnswer('b'), seasonAnswer('b')],
  [
    'newest first and oldest first are lists of their own',
    season('sortDirection: ASC'),
    seasonAnswer('a'),
    season('sortDirection: DESC'),
    seasonAnswer('b'),
    seasonAnswer('a'),
  ],
  [
    'a followed show that is named without its id keeps what was known of it',
    follow('id title'),
    followAnswer({id: 's', title: 'Kiln'}),
    follow('seasonCount'),
    followAnswer({seasonCount: 1}),
    followAnswer({id: 's', title: 'Kiln'}),
  ],
  [
    'a first page that is asked for again leaves the pages after it',
    season('sortDirection: ASC'),
    seasonAnswer('abcd', 'e'),
    season('sortDirection: ASC'),
    seasonAnswer('nab', 'c'),
    seasonAnswer('nabcd', 'e'),
  ],
  [
    'a show that another screen brings into the list leaves the list readable',
    follows('episodes { nextToken }'),
    followsAnswer('s', {episodes: {__typename: 'EpisodeConnection', nextToken: null}}),
    follows('title'),
    followsAnswer('new', {title: 'Kiln'}),
    followsAnswer('new', {episodes: null}),
  ],
])('%s', async (_title, first, firstAnswer, second, secondAnswer, expected) => {
  await ask(first, firstAnswer)
  await ask(second, secondAnswer)
  expect(await stored(first)).toEqual(expected)
  expect(sent).toHaveLength(2)
})

const series = '{ getSeries(id: "1") { id title } }'
const seriesAnswer = (title: string) => ({getSeries: {__typename: 'Series', id: '1', title}})
type SeriesData = {getSeries: {title: string}}

function watch() {
  const heard: string[] = []
  const handlers: LiveQueryHandlers<SeriesData> = {
    onCompleted: data => heard.push(data.getSeries.title),
    onError: failure => heard.push(failure.message),
  }
  const states: string[] = []
  const live = liveQuery<SeriesData>({query: series}, () => handlers)
  const read = () => `${live.read().data?.getSeries.title}${live.read().loading ? ', loading' : ''}${live.read().error ? ', failed' : ''}`
  states.push(read())
  const stop = live.subscribe(() => states.push(read()))
  return {live, heard, states, stop}
}
const settle = () => new Promise(resolve => setTimeout(resolve, 10))

test('a live query shows what is stored, then the answer, and goes on with what other queries bring', async () => {
  await ask(series, seriesAnswer('Stored'))
  answers.push({data: seriesAnswer('Fresh')})
  const {heard, states, stop} = watch()
  await settle()
  await ask('{ getSeries(id: "1") { id title slug } }', {getSeries: {...seriesAnswer('Renamed').getSeries, slug: 'renamed'}})
  await settle()
  stop()
  expect(states).toEqual(['Stored, loading', 'Fresh', 'Renamed'])
  expect(heard).toEqual(['Fresh'])
})

test('what an answer leaves as it was is not drawn again, also where it has moved', async () => {
  const show = (id: string, title = 'Kiln') => ({__typename: 'Series', id, title, keywords: ['clay'], images: [{__typename: 'Image', url: `${id}.png`}]})
  const answer = (...items: object[]) => ({data: {shows: {__typename: 'Shows', items}}})
  answers.push(answer(show('a'), show('b')), answer(show('a'), show('b')), answer(show('c'), show('a'), show('b', 'New title')))
  const live = liveQuery<{shows: {items: object[]}}>({query: '{ shows { items { id title keywords images { url } } } }'}, () => ({}))
  const drawn: (object[] | undefined)[] = []
  const stop = live.subscribe(() => drawn.push(live.read().data?.shows.items))
  await settle()
  await live.refetch()
  await live.refetch()
  stop()
  const [first = [], second = []] = drawn
  expect(drawn).toHaveLength(2)
  expect(second[1]).toBe(first[0])
  expect(second[2]).not.toBe(first[1])
})

test('a refetch does not count as loading, and its failure keeps what is shown, until there is news', async () => {
  answers.push({data: seriesAnswer('First')}, {data: seriesAnswer('Second')})
  const {live, heard, states, stop} = watch()
  await settle()
  await live.refetch()
  await live.refetch() // no answer is left
  await ask(series, seriesAnswer('Third'))
  stop()
  expect(states).toEqual(['undefined, loading', 'First', 'Second', 'Second, failed', 'Third'])
  expect(heard).toEqual(['First', 'Second', 'Failed to fetch'])
})

test('a further page that comes once its screen has gone takes no news back', async () => {
  const query = season('sortDirection: ASC')
  answers.push({data: seasonAnswer('b', 'c')})
  const live = liveQuery({query}, () => ({}))
  const stop = live.subscribe(() => undefined)
  await settle()
  answers.push(settle().then(() => ({data: seasonAnswer('c')})))
  const more = live.fetchMore({nextToken: 'c'})
  stop()
  await ask(query, seasonAnswer('ab', 'c'))
  await more
  expect(await stored(query)).toEqual(seasonAnswer('abc'))
})

test('a screen that asks again does not wait for an answer that was lost', async () => {
  vi.useFakeTimers()
  const lost = new Promise<object>(() => undefined)
  answers.push(lost, {data: seriesAnswer('Fresh')})
  const {live, heard, states, stop} = watch()
  void live.refetch() // at once: both wait for the same answer
  await vi.advanceTimersByTimeAsync(4000)
  expect(sent).toHaveLength(1)
  void live.refetch()
  await vi.advanceTimersByTimeAsync(60_000)
  stop()
  vi.useRealTimers()
  expect([states.at(-1), heard, sent.length]).toEqual(['Fresh', ['Fresh'], 2])
})

test('who asks after a change is not given an answer that left before it', async () => {
  answers.push(new Promise<object>(() => undefined), {data: {updateSeries: null}}, {data: seriesAnswer('Changed')})
  void graphqlClient.query({query: series, fetchPolicy: 'network-only'}).catch(() => undefined)
  await graphqlClient.mutate({mutation: 'mutation { updateSeries { id } }'})
  expect(await graphqlClient.query({query: series, fetchPolicy: 'network-only'})).toEqual({data: seriesAnswer('Changed')})
})

test('a request ends when the last screen that waits for it is left', async () => {
  watch().stop()
  await settle()
  expect(sent).toEqual([])

  answers.push(new Promise<object>(() => undefined), {data: seriesAnswer('Fresh')})
  const [one, other] = [watch(), watch()]
  await settle()
  one.stop()
  expect(signals.map(({aborted}) => aborted)).toEqual([false])
  other.stop()
  const {states, stop} = watch()
  await settle()
  stop()
  expect(signals.map(({aborted}) => aborted)[0]).toBe(true)
  expect(states).toEqual(['undefined, loading', 'Fresh'])
})

test('a lost answer is a failure in the end', async () => {
  vi.useFakeTimers()
  answers.push(new Promise<object>(() => undefined))
  const asked = graphqlClient.query({query: series, fetchPolicy: 'network-only'}).catch(() => 'failed')
  await vi.advanceTimersByTimeAsync(30_000)
  vi.useRealTimers()
  expect(await asked).toBe('failed')
})

test('a slow answer is waited for, and not asked for again while it arrives', async () => {
  vi.useFakeTimers()
  const pieces = JSON.stringify({data: seriesAnswer('Slow')}).match(/.{1,20}/g) ?? []
  const body = new ReadableStream({
    async pull(stream) {
      await new Promise(resolve => setTimeout(resolve, 15_000))
      const piece = pieces.shift()
      if (piece) stream.enqueue(new TextEncoder().encode(piece))
      else stream.close()
    },
  })
  answers.push(new Response(body))
  const {live, heard, stop} = watch()
  await vi.advanceTimersByTimeAsync(10_000)
  void live.refetch()
  await vi.advanceTimersByTimeAsync(120_000)
  stop()
  vi.useRealTimers()
  expect([heard, sent.length]).toEqual([['Slow'], 1])
})

const privateAnswer = {data: seriesAnswer('Private')}
const question = () => graphqlClient.query({query: series})
const change = () => graphqlClient.mutate({mutation: `mutation ${series}`})

test.each([
  ['an answer that arrives after the store was emptied for the next listener', question, graphqlClient.clearStore, 'dropped'],
  ['an answer that arrives while the listener leaves', question, clearCachedUserData, 'dropped'],
  ['what a change answers while the listener leaves, though who made it hears of it,', change, clearCachedUserData, privateAnswer],
])('%s is not stored', async (_answer, send, leave, outcome) => {
  let release: (answer: object) => void = () => undefined
  answers.push(
    new Promise<object>(resolve => {
      release = resolve
    }),
  )
  const late = send().catch(() => 'dropped')
  await settle()
  void leave()
  release(privateAnswer)
  expect(await late).toEqual(outcome)
  expect(JSON.stringify(graphqlClient.extract())).not.toContain('Private')
})
