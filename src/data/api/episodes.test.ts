import {beforeEach, expect, test, vi} from 'vitest'
import type {Episode} from '#/data/content/records'
import {updateCachedUserData} from '#/data/session/currentUser'
import {fetchAllEpisodesForSeries, getEpisodeList, getNextEpisodeIdWithEntitlementCheck} from './episodes'

type Sent = {operationName: string; variables: Record<string, unknown>}
let sent: Sent[]
let respond: (request: Sent) => object | undefined

beforeEach(async () => {
  await updateCachedUserData({username: 'ann', signInUserSession: {clockDrift: 0, accessToken: {payload: {exp: 0}}}})
  sent = []
  vi.stubGlobal('fetch', async (_url: string, {body}: {body: string}) => {
    const request: Sent = JSON.parse(body)
    sent.push(request)
    const data = respond(request)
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
  ['free users skip plus-only episodes', 'a', false, 'c'],
  ['plus users skip nothing', 'a', true, 'b'],
  ['there is no next episode after the last one', 'c', true, undefined],
  ['there is no next episode after one of another show', 'x', false, undefined],
])('%s', (_title, episodeID, isEntitled, next) => {
  expect(getNextEpisodeIdWithEntitlementCheck({allEpisodes, episodeID, isEntitled})).toBe(next)
})

test.each([
  ['returns all pages of a show', ['1', '2'], ['start', '1', '2']],
  ['returns the pages before one that fails', ['1', 'lost'], ['start', '1']],
])('%s', async (_title, tokens, expected) => {
  respond = ({variables: {nextToken = 'start'}}) => {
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
  ['newest first by default', page, {sortDirection: 'desc', from: 40}],
  ["by the user's choice for this show", {...page, ...oldestFirst}, {sortDirection: 'asc'}],
  ["by the screen's override", {...page, ...oldestFirst, sortDirectionOverride: 'DESC'}, {sortDirection: 'desc'}],
])('a page of a show is sorted %s', async (_title, options, expected) => {
  respond = ({operationName}) =>
    operationName === 'SearchEpisodes'
      ? {searchEpisodes: {items: [], nextToken: null, total: 7}}
      : {getSeries: {__typename: 'Series', id: '12ab', title: 'Kiln', images: null, order: null}}
  expect((await getEpisodeList(options)).total).toBe(7)
  const search = sent.find(({operationName}) => operationName === 'SearchEpisodes')
  expect(search?.variables).toMatchObject({...expected, filter: {seriesID: {eq: 12}, seasonID: {eq: '0'}}})
})

test('a page that fails to load is empty and reports a technical error', async () => {
  respond = () => undefined
  const setTechnicalError = vi.fn()
  expect(await getEpisodeList({...page, setTechnicalError})).toEqual({items: [], nextToken: null, total: 0})
  expect(setTechnicalError).toHaveBeenCalledWith(true)
})
