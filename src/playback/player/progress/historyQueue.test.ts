import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {keyOf, LISTENING_HISTORY_KEY} from '#/core/storage/keys'
import {setAsyncStorageItem} from '#/core/storage/storage'
import type {PlayerEpisode} from '#/data/content/records'
import {getProgress} from '#/data/store/selectors'
import {serverDate} from '#/platform/clock/clock'
import {fakePlayer, fakeServer, resetDevice, signIn} from '#/testing/fakeWorld'
import {getLocalListeningHistory, getWaitingHistory, saveProgress, syncListeningHistory} from './historyQueue'
import {getStartPlace, prefetchStartPlace, restoreWaitingPlaces} from './place'

let server: ReturnType<typeof fakeServer>

beforeEach(async () => {
  await resetDevice()
  server = fakeServer()
})
afterEach(() => {
  vi.unstubAllGlobals()
})

const progress = (percentageCompleted: number) => ({percentageCompleted, seriesID: 's', historyEpisodeID: null, updatedAt: '2024-03-01T00:00:00.000Z'})
const offline = (episodeID: string, percentage: number) => saveProgress(episodeID, progress(percentage), {sendNow: false})
const live = (episodeID: string, percentage: number) => saveProgress(episodeID, progress(percentage), {sendNow: true})
const delayNextResponse = () => server.delays.push(20)
const shortDelay = () => new Promise(resolve => setTimeout(resolve, 5))

test.each<[string, () => Promise<unknown>, [string, number][][]]>([
  [
    'offline progress is sent in one request, with the latest percentage of each episode',
    async () => {
      await Promise.all([offline('a', 20), offline('b', 30), offline('a', 25)])
      await Promise.all([syncListeningHistory(), syncListeningHistory()])
    },
    [
      [
        ['a', 25],
        ['b', 30],
      ],
    ],
  ],
  [
    'progress saved while the queue is being sent is sent after it',
    async () => {
      await offline('a', 20)
      delayNextResponse()
      const sync = syncListeningHistory()
      await shortDelay()
      await Promise.all([sync, live('a', 40)])
    },
    [[['a', 20]], [['a', 40]]],
  ],
  [
    'a queue that is sent between two saves of an episode does not include that episode',
    async () => {
      await offline('b', 30)
      delayNextResponse()
      const save = live('a', 40)
      await shortDelay()
      const sync = syncListeningHistory()
      await shortDelay()
      await Promise.all([save, sync, live('a', 41)])
    },
    [[['a', 40]], [['b', 30]], [['a', 41]]],
  ],
  [
    'a save replaces the queued progress of the same episode',
    async () => {
      await offline('a', 20)
      await live('a', 40)
    },
    [[['a', 40]]],
  ],
  [
    'a slow request with an old percentage cannot undo "played", and percentages in between are not sent',
    async () => {
      delayNextResponse()
      const first = live('a', 40)
      await shortDelay()
      await Promise.all([first, live('a', 41), live('a', 100)])
    },
    [[['a', 40]], [['a', 100]]],
  ],
  [
    'progress that the server rejected stays in the queue',
    async () => {
      server.isBroken = true
      await live('a', 40)
      server.isBroken = false
      expect(await getLocalListeningHistory('a')).toMatchObject(progress(40))
      await syncListeningHistory()
    },
    [[['a', 40]]],
  ],
  [
    'an invalid stored queue does not block saving',
    async () => {
      await setAsyncStorageItem(keyOf(LISTENING_HISTORY_KEY, 'ann'), null)
      await live('a', 40)
      await setAsyncStorageItem(keyOf(LISTENING_HISTORY_KEY, 'ann'), {b: null})
      await live('a', 50)
      expect(await getWaitingHistory()).toEqual({})
    },
    [[['a', 40]], [['a', 50]]],
  ],
  [
    'newer progress from another device is kept, and progress is not sent again if only the response was lost',
    async () => {
      for (const [episodeID, percentage] of [
        ['a', 20],
        ['b', 30],
        ['c', 40],
      ] as const)
        await offline(episodeID, percentage)
      // The first seconds of an episode that was new to this device
      await saveProgress('d', {...progress(1), updatedAt: null}, {sendNow: false})
      const soon = new Date(Date.now() + 10_000).toISOString()
      Object.assign(server.progress, {'ann-a': 80, 'ann-b': 30, 'ann-d': 60})
      Object.assign(server.dates, {'ann-a': soon, 'ann-b': soon, 'ann-d': '2024-01-01T00:00:00.000Z'})
      await syncListeningHistory()
    },
    [[['c', 40]]],
  ],
  [
    'queued progress is neither sent nor shown for another user, and is sent once its own user signs in again',
    async () => {
      delayNextResponse()
      const first = live('a', 20)
      await shortDelay()
      const waiting = live('a', 30)
      await signIn('ben')
      await Promise.all([first, waiting, syncListeningHistory()])
      expect(await getLocalListeningHistory('a')).toBeNull()
      expect(server.progress).toEqual({'ann-a': 20})
      await signIn('ann')
      await syncListeningHistory()
    },
    [[['a', 20]], [['a', 30]]],
  ],
])('%s', async (_title, save, expected) => {
  await save()
  expect(server.saves).toEqual(expected)
  await syncListeningHistory()
  expect(server.saves).toEqual(expected)
})

test('progress from a phone whose clock was a day ahead does not replace newer progress of another device', async () => {
  const respond = globalThis.fetch
  const now = Date.now()
  vi.stubGlobal('fetch', async (url: string, request: RequestInit) => {
    const response = await respond(url, request)
    response.headers.set('Date', new Date(now).toUTCString())
    return response
  })
  vi.useFakeTimers({toFake: ['Date'], now: now + 86_400_000})
  await saveProgress('a', {...progress(8), updatedAt: serverDate()}, {sendNow: false})
  server.progress['ann-a'] = 49
  server.dates['ann-a'] = new Date(now + 5000).toISOString()
  await syncListeningHistory()
  vi.useRealTimers()
  expect(server.saves).toEqual([])
})

test.each([
  ['before its progress reached the server', {percentageCompleted: 10, updatedAt: '2024-02-01T00:00:00.000Z'}],
  ['between two saves of its progress', {percentageCompleted: 30, updatedAt: new Date().toISOString()}],
])('an episode that was fetched %s still resumes at the latest progress', async (_title, entry) => {
  const episode = {...server.episodes[0], listeningHistory: {items: [entry]}} as PlayerEpisode
  await offline('a', 30)
  await syncListeningHistory()
  await live('a', 40)
  fakePlayer().dispatch(prefetchStartPlace(episode, true))
  expect(await getStartPlace(episode)).toMatchObject({place: {percentageCompleted: 40}})
})

test('after a restart, cards show offline progress that has not been sent yet', async () => {
  await offline('a', 40)
  const {dispatch, getState} = fakePlayer()
  await dispatch(restoreWaitingPlaces())
  const card = {id: 'a', listeningHistory: {items: [{percentageCompleted: 10, updatedAt: '2024-02-01T00:00:00.000Z'}]}}
  expect(getProgress(getState(), card)).toBe(40)
})
