import {beforeEach, expect, test, vi} from 'vitest'
import type {Episode} from '#/data/content/records'
import {updateCachedUserData} from '#/data/session/currentUser'
import {fetchAllEpisodesForSeries, getEpisodeList, getNextEpisodeIdWithEntitlementCheck} from './episodes'

type Sent = {operationName: string; variables: Record<string, unknown>}
let sent: Sent[]
let answer: (request: Sent) => object | undefined

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  vi.spyOn(console, 'error').mockReturnValue()
  await updateCachedUserData({username: 'ann', signInUserSession: {clockDrift: 0, accessToken: {payload: {exp: 0}}}})
  sent = []
  vi.stubGlobal('fetch', async (_url: string, {body}: {body: string}) => {
    const request: Sent = JSON.parse(body)
    sent.push(request)
    const data = answer(request)
    if (!data) throw new TypeError('Failed to fetch')
    return Response.json({data})
  })
})

const free = {media: [{url: {url: 'free.mp3'}}], mediaPlus: [{url: {url: 'plus.mp3'}}]}
const plusOnly = {media: [], mediaPlus: [{url: {url: 'plus.mp3'}}]}
const allEpisodes: Episode[] = [
  {id: 'a', ...free},
  {id: 'b', ...plusOnly},
  {id: 'c', ...free},
]

test.each([
  ['a free listener passes over what only plus listeners can play', 'a', false, 'c'],
  ['a plus listener hears every episode', 'a', true, 'b'],
  ['nothing follows the last one', 'c', true, undefined],
  ['nothing follows an episode of another show', 'x', false, undefined],
])('%s', (_title, episodeID, isEntitled, next) => {
  expect(getNextEpisodeIdWithEntitlementCheck({allEpisodes, episodeID, isEntitled})).toBe(next)
})

test.each([
  ['all pages of a show are gathered', ['1', '2'], ['start', '1', '2']],
  ['when a page fails, the ones before it remain', ['1', 'lost'], ['start', '1']],
])('%s', async (_title, tokens, expected) => {
  answer = ({variables: {nextToken = 'start'}}) => {
    if (nextToken === 'lost') return undefined
    const following = tokens[sent.length - 1] ?? null
    return {episodesBySeries: {items: [{id: nextToken, mediaFeatureKeywords: null, ...blank}], nextToken: following}}
  }
  expect((await fetchAllEpisodesForSeries({seriesID: '1'})).map(({id}) => id)).toEqual(expected)
})
const blank = {episodeNumber: null, explicit: null, historyEpisodeId: null, media: null, mediaPlus: null, season: null}

const page = {limit: 20, pageCount: 2, seriesID: '12ab'}
const oldestFirst = {currentSortFilter: {'12ab': {'Sort By': 'SortOld'}}}

test.each([
  ['newest first when the listener has not chosen', page, {sortDirection: 'desc', from: 40}],
  ['as the listener chose for this show', {...page, ...oldestFirst}, {sortDirection: 'asc'}],
  ['as the screen says, whatever was chosen', {...page, ...oldestFirst, sortDirectionOverride: 'DESC'}, {sortDirection: 'desc'}],
])('a page of a show comes %s', async (_title, options, expected) => {
  answer = ({operationName}) =>
    operationName === 'SearchEpisodes'
      ? {searchEpisodes: {items: [], nextToken: null, total: 7}}
      : {getSeries: {__typename: 'Series', id: '12ab', title: 'Kiln', images: null, order: null}}
  expect((await getEpisodeList(options)).total).toBe(7)
  const search = sent.find(({operationName}) => operationName === 'SearchEpisodes')
  expect(search?.variables).toMatchObject({...expected, filter: {seriesID: {eq: 12}, seasonID: {eq: '0'}}})
})

test('a page that cannot be had tells the screen', async () => {
  answer = () => undefined
  const setTechnicalError = vi.fn()
  expect(await getEpisodeList({...page, setTechnicalError})).toEqual({items: [], nextToken: null, total: 0})
  expect(setTechnicalError).toHaveBeenCalledWith(true)
})
