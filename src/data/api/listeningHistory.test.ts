import {beforeEach, expect, test, vi} from 'vitest'
import {updateCachedUserData} from '#/data/session/currentUser'
import {saveListeningHistory} from './listeningHistory'

let sent: {variables: {input: {items: object[]}}}[]
let stored: object[]

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  vi.spyOn(console, 'error').mockReturnValue()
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
  ['an episode that was only just begun counts', {...episode, percentageCompleted: 0}, [{id: 'ann-e', ...episode, percentageCompleted: 0}]],
  ['an unknown position is not sent', {...episode, percentageCompleted: -1}, undefined],
  ['of a queue, incomplete entries are left out', {episodes: [queued, {...queued, seriesID: undefined}]}, [queued]],
  ['a queue goes before the single episode', {...episode, percentageCompleted: 5, episodes: [queued]}, [queued]],
])('%s', async (_title, progress, expected) => {
  await saveListeningHistory(progress)
  expect(sent[0]?.variables.input.items).toEqual(expected)
})

test('progress that the server did not store is reported, so that it can be kept', async () => {
  stored = []
  await expect(saveListeningHistory({...episode, percentageCompleted: 5})).rejects.toThrow('no histories updated - sent 1 histories')
})
