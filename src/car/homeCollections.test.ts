import {beforeEach, expect, test, vi} from 'vitest'
import type {CarCollection} from '#/data/api/rest'
import type {Episode, Season, Series} from '#/data/content/records'
import {SUBSCRIPTION_FREE, SUBSCRIPTION_PLUS} from '#/data/content/tier'
import {setEpisodes} from '#/data/store/actions/episodeList'
import {CUSTOMER_SET_CUSTOMER} from '#/data/store/slices/customer'
import {appStore} from '#/data/store/store'
import {fetchCarHome} from './homeCollections'

const server = vi.hoisted(() => ({
  screen: null as {contentCollections: CarCollection[]} | null,
  dynamic: {} as Record<string, {content: object[]} | null>,
  own: null as {continueListening: {items: object[]}; newEpisodes: {items: object[]}} | null,
}))
vi.mock('#/data/api/rest', () => ({fetchCarplayUserScreen: async () => server.screen}))
vi.mock('#/data/api/dynamicContent', () => ({fetchDynamicContent: async ({id}: {id: string}) => server.dynamic[id] ?? null}))
vi.mock('#/data/api/carScreens', () => ({
  fetchNewEpisodesAndContinueListeningEpisodes: async () => server.own ?? Promise.reject(new Error('The server does not respond')),
}))

const series = (id: string, more: Partial<Series> = {}) => ({id, series: {id, title: id, ...more}})
const season = (id: string, exclusiveSeason = false) => ({id, exclusiveSeason, season: {id, title: id, seasonNumber: 1} as Season})
const episode = (id: string, publishDate: string | null = '2024-01-05', duration = 60): Episode => ({id, title: id, publishDate, duration})
const row = (order: number, type: string, label: string, contentCollectionItems: object[] = []) =>
  ({order, contentCollection: {id: label, type: `homeScreen_${type}`, label, contentCollectionItems}}) as CarCollection

beforeEach(() => {
  server.screen = {
    contentCollections: [
      row(3, 'dynamicContent', 'Popular'),
      row(0, 'hero', 'Hero', [series('hero')]),
      row(2, 'mixedContent', 'Before', [
        {order: 2, ...series('second')},
        {order: 1, ...series('first')},
      ]),
      row(5, 'mixedContent', 'LISTEN in Dolby Atmos', [series('atmos')]),
      row(6, 'dynamicContent', 'Missing'),
      row(7, 'mixedContent', 'Empty', [{id: 'nothing'}]),
      row(8, 'mixedContent', 'Plus', [series('exclusive', {exclusive: true}), season('later', true), {id: 'early', episode: episode('early', null)}]),
      row(9, 'allSeries', 'All'),
    ],
  }
  server.dynamic = {Popular: {content: [series('known'), {id: 'e', objectType: 'episode', episode: episode('free')}]}}
  server.own = {continueListening: {items: [episode('started'), episode('plus', null, 0)]}, newEpisodes: {items: []}}
})

async function listed(entitlement: typeof SUBSCRIPTION_FREE | typeof SUBSCRIPTION_PLUS) {
  appStore.dispatch({type: CUSTOMER_SET_CUSTOMER, payload: {customer: {entitlement}}})
  const home = await appStore.dispatch(fetchCarHome())
  return home && {...home, rows: home.rows.map(({text, items}) => [text, items?.map(({id}) => id).join(' ')])}
}

const SERVER_ROWS = [
  ['Before', 'first second'],
  ['Popular', 'known free'],
] as const

test('a car lists the rows that it can open in the server’s order, including the user’s own rows', async () => {
  const [before, popular] = SERVER_ROWS
  const fresh = ['New Episodes from My Shows', '']
  expect(await listed(SUBSCRIPTION_FREE)).toEqual({isWhole: true, rows: [before, ['Continue Listening', 'started'], popular, fresh]})
  const forPlus = ['Plus', 'exclusive later early']
  expect(await listed(SUBSCRIPTION_PLUS)).toEqual({isWhole: true, rows: [before, ['Continue Listening', 'started plus'], popular, fresh, forPlus]})
})

test('finished episodes disappear from the user’s own rows, even before the server knows', async () => {
  const finished = {listeningHistory: {items: [{percentageCompleted: 100, updatedAt: '2024-01-06'}]}}
  server.own = {
    continueListening: {items: [episode('started'), episode('ended')]},
    newEpisodes: {items: [{...episode('finished'), ...finished}, episode('new')]},
  }
  appStore.dispatch(setEpisodes({currentEpisode: episode('ended'), percentageCompleted: 100, updatedAt: '2024-01-06'}))
  const rows = (await listed(SUBSCRIPTION_FREE))?.rows
  expect(rows).toContainEqual(['Continue Listening', 'started'])
  expect(rows).toContainEqual(['New Episodes from My Shows', 'new'])
})

test('if one request fails, the other rows are listed and the result is marked as incomplete', async () => {
  server.own = null
  expect(await listed(SUBSCRIPTION_FREE)).toMatchObject({isWhole: false, rows: {length: 4}})
  server.screen = null
  expect(await listed(SUBSCRIPTION_FREE)).toBeNull()
})
