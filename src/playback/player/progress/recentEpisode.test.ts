import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {MOST_RECENT_HISTORY_KEY} from '#/core/storage/keys'
import {setAsyncStorageItem} from '#/core/storage/storage'
import {type AppMode, SET_APPMODE} from '#/data/store/slices/appMode'
import {fakePlayer, fakeServer, resetDevice} from '#/testing/fakeWorld'
import {reset} from '../commands'
import {navigateToPlayerWithEpisodeId} from '../entry'
import {setCurrentEpisode} from '../loading'
import {saveProgress} from './historyQueue'
import {applyModeToPlayer, fetchAndSetRecentEpisode} from './recentEpisode'

let server: ReturnType<typeof fakeServer>
let player: ReturnType<typeof fakePlayer>

beforeEach(async () => {
  await resetDevice()
  server = fakeServer()
  player = fakePlayer()
})
afterEach(async () => {
  await player.dispatch(reset())
  vi.unstubAllGlobals()
})

const saveOnDevice = async (episodeID: string, percentageCompleted: number, updatedAt: string) => {
  await setAsyncStorageItem(MOST_RECENT_HISTORY_KEY, {episodeID, percentageCompleted, updatedAt})
  await saveProgress(episodeID, {percentageCompleted, updatedAt, historyEpisodeID: null}, {sendNow: false})
}

test.each<[string, () => unknown, string | undefined, number]>([
  ['shows the episode played last on another device', () => Object.assign(server.progress, {'ann-a': 50, 'ann-b': 30}), 'b', 540],
  [
    'resumes at this device’s position if it is newer than the server’s',
    () => {
      server.progress['ann-a'] = 20
      return saveOnDevice('a', 40, '2024-02-02T00:00:00.000Z')
    },
    'a',
    720,
  ],
  [
    'resumes at another device’s position if that is newer',
    () => {
      server.progress['ann-a'] = 60
      return saveOnDevice('a', 40, '2024-01-31T00:00:00.000Z')
    },
    'a',
    1080,
  ],
  [
    'is empty if the last episode was marked as played here, even before the server knows',
    () => {
      server.progress['ann-a'] = 20
      return saveProgress('a', {percentageCompleted: 100, updatedAt: '2024-02-02T00:00:00.000Z', historyEpisodeID: null}, {sendNow: false})
    },
    undefined,
    0,
  ],
  ['is empty after a finished episode', () => Object.assign(server.progress, {'ann-b': 96}), undefined, 0],
  ['is empty for a new user', () => undefined, undefined, 0],
])('at app start the player %s', async (_title, prepare, episodeID, seconds) => {
  await prepare()
  await player.dispatch(fetchAndSetRecentEpisode())
  await expect.poll(() => player.element.position).toBe(seconds)
  expect(player.getState().audioPlayer.currentEpisode?.id).toBe(episodeID)
  expect(player.element.isPlaying).toBe(false)
})

test('loading the last episode does not replace one that the user opens meanwhile, or one that is loaded already', async () => {
  server.progress['ann-a'] = 50
  server.delays = [20]
  const opening = player.dispatch(fetchAndSetRecentEpisode())
  await player.dispatch(setCurrentEpisode({episodeID: 'c', autoPlayOnLoad: true}))
  await opening
  expect(player.getState().audioPlayer.currentEpisode?.id).toBe('c')
  await player.dispatch(fetchAndSetRecentEpisode())
  expect(player.getState().audioPlayer.currentEpisode?.id).toBe('c')
})

const getQueue = () => player.getState().playlist.playlistEpisodes.map(({id}) => id)

test('in kids mode, a mix that keeps playing loses the episodes that are not for children', async () => {
  for (const id of ['c', 'b']) Object.assign(server.episodes.find(episode => episode.id === id) ?? {}, {series: {id, childFriendly: true}})
  await player.dispatch(setCurrentEpisode({episodeID: 'c', autoPlayOnLoad: true, isCuratedMix: true, curatedMixId: 'm'}))
  await expect.poll(getQueue).toEqual(['a', 'b'])
  player.dispatch({type: SET_APPMODE, payload: {enabled: true, mode: 'KIDS_MODE'}})
  expect(await player.dispatch(applyModeToPlayer())).toBe(false)
  await expect.poll(getQueue).toEqual(['b'])
})

const switchTo = (mode: AppMode) => {
  player.dispatch({type: SET_APPMODE, payload: {enabled: true, mode}})
  return player.dispatch(applyModeToPlayer()).then(() => player.dispatch(fetchAndSetRecentEpisode()))
}

test('an episode that is loading when kids mode starts is not shown, and the last episode returns when kids mode ends', async () => {
  server.progress['ann-a'] = 50
  server.delays = [5, 20]
  const opening = player.dispatch(fetchAndSetRecentEpisode())
  const pressed = player.dispatch(navigateToPlayerWithEpisodeId({episodeID: 'b'}))
  await switchTo('KIDS_MODE')
  await Promise.all([opening, pressed])
  await new Promise(resolve => setTimeout(resolve, 30))
  expect(player.getState().audioPlayer).toMatchObject({currentEpisode: null, playerVisible: false})

  await switchTo('DEFAULT_MODE')
  expect(player.getState().audioPlayer.currentEpisode?.id).toBe('a')

  // The car's list of the next episodes is emptied too.
  await expect.poll(getQueue).not.toEqual([])
  await switchTo('KIDS_MODE')
  expect(getQueue()).toEqual([])
})

test('after kids mode an episode returns that was in the player without ever being played', async () => {
  await player.dispatch(setCurrentEpisode({episodeID: 'b', autoPlayOnLoad: false}))
  await switchTo('KIDS_MODE')
  await switchTo('DEFAULT_MODE')
  expect(player.getState().audioPlayer.currentEpisode?.id).toBe('b')
})

test('after kids mode the last unfinished episode returns, even if a finished one was opened again before', async () => {
  Object.assign(server.progress, {'ann-a': 50, 'ann-b': 100})
  await saveOnDevice('a', 50, '2024-02-02T00:00:00.000Z')
  await player.dispatch(setCurrentEpisode({episodeID: 'b', autoPlayOnLoad: false}))
  await switchTo('KIDS_MODE')
  await switchTo('DEFAULT_MODE')
  expect(player.getState().audioPlayer.currentEpisode?.id).toBe('a')
})

test('an episode that has followed by itself is shown at the next start, even if the app was closed before its first save', async () => {
  await player.dispatch(setCurrentEpisode({episodeID: 'a', autoPlayOnLoad: true}))
  await expect.poll(getQueue).not.toEqual([])
  const [next] = getQueue()
  player.report('playback-active-track-changed')
  await expect.poll(() => player.element.isPlaying && player.getState().audioPlayer.currentEpisode?.id).toBe(next)

  player = fakePlayer()
  await player.dispatch(fetchAndSetRecentEpisode())
  expect(player.getState().audioPlayer.currentEpisode?.id).toBe(next)
})
