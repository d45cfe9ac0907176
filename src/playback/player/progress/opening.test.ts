import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {MOST_RECENT_HISTORY_KEY} from '#/core/storage/keys'
import {setAsyncStorageItem} from '#/core/storage/storage'
import {type AppMode, SET_APPMODE} from '#/data/store/slices/appMode'
import {fakePlayer, fakeServer, takeNewDevice} from '#/testing/fakeWorld'
import {reset} from '../commands'
import {navigateToPlayerWithEpisodeId} from '../entry'
import {setCurrentEpisode} from '../loading'
import {saveProgress} from './historyQueue'
import {fetchAndSetRecentEpisode, makeRoomForMode} from './opening'

let server: ReturnType<typeof fakeServer>
let player: ReturnType<typeof fakePlayer>

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  await takeNewDevice()
  server = fakeServer()
  player = fakePlayer()
})
afterEach(async () => {
  await player.dispatch(reset())
  vi.unstubAllGlobals()
})

const heardHere = async (episodeID: string, percentageCompleted: number, updatedAt: string) => {
  await setAsyncStorageItem(MOST_RECENT_HISTORY_KEY, {episodeID, percentageCompleted, updatedAt})
  await saveProgress(episodeID, {percentageCompleted, updatedAt, historyEpisodeID: null}, {sendNow: false})
}

test.each<[string, () => unknown, string | undefined, number]>([
  ['goes on with what was heard last on another device', () => Object.assign(server.progress, {'ann-a': 50, 'ann-b': 30}), 'b', 540],
  [
    'goes on where this device was when the server is behind',
    () => {
      server.progress['ann-a'] = 20
      return heardHere('a', 40, '2024-02-02T00:00:00.000Z')
    },
    'a',
    720,
  ],
  [
    'goes on where another device was when this one is behind',
    () => {
      server.progress['ann-a'] = 60
      return heardHere('a', 40, '2024-01-31T00:00:00.000Z')
    },
    'a',
    1080,
  ],
  [
    'is empty after one that was marked as played here, though the server is behind',
    () => {
      server.progress['ann-a'] = 20
      return saveProgress('a', {percentageCompleted: 100, updatedAt: '2024-02-02T00:00:00.000Z', historyEpisodeID: null}, {sendNow: false})
    },
    undefined,
    0,
  ],
  ['is empty after a finished episode', () => Object.assign(server.progress, {'ann-b': 96}), undefined, 0],
  ['is empty for a new listener', () => undefined, undefined, 0],
])('the player %s', async (_promise, listen, episodeID, seconds) => {
  await listen()
  await player.dispatch(fetchAndSetRecentEpisode())
  await expect.poll(() => player.element.position).toBe(seconds)
  expect(player.getState().audioPlayer.currentEpisode?.id).toBe(episodeID)
  expect(player.element.isPlaying).toBe(false)
})

test('what the listener opens meanwhile stays, and so does what plays already', async () => {
  server.progress['ann-a'] = 50
  server.delays = [20]
  const opening = player.dispatch(fetchAndSetRecentEpisode())
  await player.dispatch(setCurrentEpisode({episodeID: 'c', autoPlayOnLoad: true}))
  await opening
  expect(player.getState().audioPlayer.currentEpisode?.id).toBe('c')
  await player.dispatch(fetchAndSetRecentEpisode())
  expect(player.getState().audioPlayer.currentEpisode?.id).toBe('c')
})

test('a mix that plays on among the children’s shows leaves out what is not for them', async () => {
  const isQueued = () => player.getState().playlist.playlistEpisodes.map(({id}) => id)
  for (const id of ['c', 'b']) Object.assign(server.episodes.find(episode => episode.id === id) ?? {}, {series: {id, childFriendly: true}})
  await player.dispatch(setCurrentEpisode({episodeID: 'c', autoPlayOnLoad: true, isCuratedMix: true, curatedMixId: 'm'}))
  await expect.poll(isQueued).toEqual(['a', 'b'])
  player.dispatch({type: SET_APPMODE, payload: {enabled: true, mode: 'KIDS_MODE'}})
  expect(await player.dispatch(makeRoomForMode())).toBe(false)
  await expect.poll(isQueued).toEqual(['b'])
})

test('what is on its way when the children get the phone does not reach them, and what waits for everybody does not stay away', async () => {
  const turnTo = (mode: AppMode) => {
    player.dispatch({type: SET_APPMODE, payload: {enabled: true, mode}})
    return player.dispatch(makeRoomForMode()).then(() => player.dispatch(fetchAndSetRecentEpisode()))
  }
  server.progress['ann-a'] = 50
  server.delays = [5, 20]
  const opening = player.dispatch(fetchAndSetRecentEpisode())
  const pressed = player.dispatch(navigateToPlayerWithEpisodeId({episodeID: 'b'}))
  await turnTo('KIDS_MODE')
  await Promise.all([opening, pressed])
  await new Promise(resolve => setTimeout(resolve, 30))
  expect(player.getState().audioPlayer).toMatchObject({currentEpisode: null, playerVisible: false})

  await turnTo('DEFAULT_MODE')
  expect(player.getState().audioPlayer.currentEpisode?.id).toBe('a')
})
