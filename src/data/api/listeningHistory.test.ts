import {beforeEach, expect, test, vi} from 'vitest'
import {updateCachedUserData} from '#/data/session/currentUser'
import {saveListeningHistory} from './listeningHistory'

let sent: {variables: {input: {items: object[]}}}[]
let stored: object[]

beforeEach(async () => {
  await updateCachedUserData({username: 'ann', signInUserSession: {clockDrift: 0, accessToken: {payload: {exp: 0}}}})
  sent = []
  stored = [{id: 'any', percentageCompleted: 1}]
  vi.stubGlobal('fetch', async (_url: string, {body}: {body: string}) => {
    sent.push(JSON.parse(body))
    return Response.json({data: {setListeningHistories: {items: stored, nextToken: null}}})
  })
})

const episode = {episodeID: 'e', historyEpisodeID: 'h', seriesID: 's'}
const queued = {id: 'ann-q', episodeID: 'q', seriesID: 's', percentageCompleted: 20}

test.each([
  ['a position of 0 is sent', {...episode, percentageCompleted: 0}, [{id: 'ann-e', ...episode, percentageCompleted: 0}]],
  ['an unknown position is not sent', {...episode, percentageCompleted: -1}, undefined],
  ['incomplete entries of a queue are left out', {episodes: [queued, {...queued, seriesID: undefined}]}, [queued]],
  ['a queue takes precedence over a single episode', {...episode, percentageCompleted: 5, episodes: [queued]}, [queued]],
])('%s', async (_title, progress, expected) => {
  await saveListeningHistory(progress)
  expect(sent[0]?.variables.input.items).toEqual(expected)
})

test('rejects when the server has not stored the progress', async () => {
  stored = []
  await expect(saveListeningHistory({...episode, percentageCompleted: 5})).rejects.toThrow('no histories updated - sent 1 histories')
})
