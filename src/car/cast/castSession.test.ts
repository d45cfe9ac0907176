import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {CAST_EPISODE_KEY, LAST_SAVE_KEY} from '#/core/storage/keys'
import {setAsyncStorageItem} from '#/core/storage/storage'
import type {Customer} from '#/data/content/records'
import {clearUser} from '#/data/session/clearUser'
import {getPlayerPhase} from '#/data/store/selectors'
import {CUSTOMER_SET_CUSTOMER} from '#/data/store/slices/customer'
import {setToastRenderer} from '#/design/toasts/showToast'
import {reset} from '#/playback/player/commands'
import {setCurrentEpisode} from '#/playback/player/loading'
import {media} from '#/playback/player/media'
import {setSleepTimer} from '#/playback/player/playerState'
import {syncListeningHistory} from '#/playback/player/progress/historyQueue'
import {announceReceiver} from '#/playback/player/receiver'
import {fakeReceiver} from '#/testing/fakeReceiver'
import {fakePlayer, fakeServer, resetDevice} from '#/testing/fakeWorld'
import {followReceiver, loadReceiversEpisode} from './castSession'
import {receiverDevice} from './commands'

let server: ReturnType<typeof fakeServer>
let player: ReturnType<typeof fakePlayer>
let receiver: ReturnType<typeof fakeReceiver>
let toasts: string[]

beforeEach(async () => {
  await resetDevice()
  server = fakeServer()
  player = fakePlayer()
  receiver = fakeReceiver()
  toasts = []
  const stopRendering = setToastRenderer(({text}) => toasts.push(text))
  player.dispatch({type: CUSTOMER_SET_CUSTOMER, payload: {customer: {id: 'ann', entitlement: 'free'} as Customer}})
  announceReceiver(player.dispatch(receiverDevice()))
  const stopTaking = player.subscribe(() => player.dispatch(loadReceiversEpisode()))
  return () => {
    stopTaking()
    stopRendering()
  }
})
afterEach(async () => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  disconnect()
  await syncListeningHistory() // a pending save would affect the next test
  await player.dispatch(reset())
  await player.dispatch(clearUser())
})

let disconnect = () => {}
async function connect() {
  disconnect = player.dispatch(followReceiver(receiver.connect()))
  await expect.poll(() => player.getState().chromecast.connected).toBe(true)
}
const open = async (episodeID: string, autoPlayOnLoad = true) => {
  await player.dispatch(setCurrentEpisode({episodeID, autoPlayOnLoad}))
  await expect.poll(() => player.getState().audioPlayer.playheadStartPosition).toBeTypeOf('number')
}
const openAt = async (episodeID: string, seconds: number) => {
  await open(episodeID)
  player.playTo(seconds)
}
/** Advances both the steady and the system clock. */
function advanceTime(ms: number) {
  const now = performance.now() + ms
  vi.spyOn(performance, 'now').mockImplementation(() => now)
  vi.setSystemTime(Date.now() + ms)
}
const loaded = (id: string) => expect.poll(() => [player.getState().audioPlayer.currentEpisode?.id, getPlayerPhase(player.getState())]).toEqual([id, 'ready'])
const settle = () => new Promise(resolve => setTimeout(resolve, 60))

type Scene = {receiver: string; phone: string; saved?: Record<string, number>; toasts?: number}

test.each<[string, () => Promise<unknown>, Scene]>([
  [
    'playback continues on the receiver, and the phone is silent',
    async () => {
      await openAt('a', 720)
      await connect()
    },
    {receiver: 'a playing 720', phone: 'a silent 720', saved: {'ann-a': 40}},
  ],
  [
    'a paused episode is loaded on the receiver, paused',
    async () => {
      server.progress['ann-a'] = 40
      await open('a', false)
      await connect()
    },
    {receiver: 'a paused 720', phone: 'a silent 720', saved: {'ann-a': 40}},
  ],
  [
    'an episode that is still loading starts at the user’s position',
    async () => {
      server.progress['ann-a'] = 40
      player.element.metadataDelay = 20
      void player.dispatch(setCurrentEpisode({episodeID: 'a', autoPlayOnLoad: true}))
      await connect()
    },
    {receiver: 'a playing 720', phone: 'a silent 720', saved: {'ann-a': 40}},
  ],
  [
    'an episode that another user casts is shown on the phone, but its position is not saved',
    async () => {
      receiver.update({episode: 'b', position: 900})
      await openAt('a', 720)
      await connect()
      await loaded('b')
      receiver.playTo(950)
      await player.dispatch(media()).pause()
    },
    {receiver: 'b paused 950', phone: 'b silent 950', saved: {'ann-a': 40}},
  ],
  [
    'once this user presses play, the position is saved',
    async () => {
      receiver.update({episode: 'b', position: 900, state: 'paused'})
      await connect()
      await loaded('b')
      await player.dispatch(media()).play()
      receiver.playTo(990)
      await player.dispatch(media()).pause()
    },
    {receiver: 'b paused 990', phone: 'b silent 990', saved: {'ann-b': 55}},
  ],
  [
    'when another phone casts a new episode, this one shows it',
    async () => {
      await openAt('a', 720)
      await connect()
      receiver.update({episode: 'c', position: 30})
    },
    {receiver: 'c playing 30', phone: 'c silent 30', saved: {'ann-a': 40}},
  ],
  [
    'opening another episode replaces the receiver’s previous one for good',
    async () => {
      await openAt('a', 720)
      await connect()
      receiver.has.delay = 30
      await open('b')
      await settle()
    },
    {receiver: 'b playing 0', phone: 'b silent 0', saved: {'ann-a': 40}},
  ],
  [
    'a pause on the receiver’s remote control also holds for the next episode, which is still being fetched',
    async () => {
      await openAt('a', 720)
      await connect()
      server.delays.push(30)
      const opened = open('b')
      receiver.update({state: 'paused'})
      await opened
    },
    {receiver: 'b paused 0', phone: 'b silent 0', saved: {'ann-a': 40}},
  ],
  [
    'two quick presses on skip both count, but leave the last second to play',
    async () => {
      await openAt('a', 1750)
      await connect()
      player.dispatch(media()).skipForward()
      player.dispatch(media()).skipForward()
    },
    {receiver: 'a playing 1799', phone: 'a silent 1799', saved: {'ann-a': 100}},
  ],
  [
    'the position after a skip is saved, even if the user pauses right away',
    async () => {
      server.progress['ann-a'] = 40
      await open('a')
      await connect()
      player.dispatch(media()).skipForward()
      await settle()
      await player.dispatch(media()).pause()
    },
    {receiver: 'a paused 750', phone: 'a silent 750', saved: {'ann-a': 41.67}},
  ],
  [
    'what it has played before a pause is saved, even if the phone was asleep meanwhile',
    async () => {
      await openAt('a', 720)
      await connect()
      advanceTime(360_000)
      receiver.update({position: 1080, state: 'paused'})
    },
    {receiver: 'a paused 1080', phone: 'a silent 1080', saved: {'ann-a': 60}},
  ],
  [
    'an episode that ends on the receiver is marked as finished, and the next one plays',
    async () => {
      await openAt('a', 720)
      await connect()
      receiver.playTo(1799)
      receiver.finish()
    },
    {receiver: 'b playing 0', phone: 'b silent 0', saved: {'ann-a': 100}},
  ],
  [
    'an episode that was last controlled by another phone is not followed at once, since that phone goes first',
    async () => {
      await openAt('a', 720)
      await connect()
      advanceTime(60_000)
      receiver.update({position: 1799})
      receiver.finish()
    },
    {receiver: 'null playing 1799', phone: 'a silent 1799', saved: {'ann-a': 100}},
  ],
  [
    'a sleep timer that expired while paused does not stop playback when it resumes',
    async () => {
      await openAt('a', 720)
      await connect()
      player.dispatch(setSleepTimer(5))
      await player.dispatch(media()).pause()
      vi.setSystemTime(Date.now() + 360_000)
      receiver.update({state: 'buffering'})
      receiver.playTo(720)
    },
    {receiver: 'a buffering 720', phone: 'a silent 720', saved: {'ann-a': 40}},
  ],
  [
    'nor when the receiver has unloaded the episode meanwhile',
    async () => {
      await openAt('a', 720)
      await connect()
      player.dispatch(setSleepTimer(5))
      await player.dispatch(media()).pause()
      receiver.update({episode: null})
      vi.setSystemTime(Date.now() + 360_000)
      await player.dispatch(media()).play()
      receiver.playTo(720)
    },
    {receiver: 'a playing 720', phone: 'a silent 720', saved: {'ann-a': 40}},
  ],
  [
    'nor when the user opens another episode then',
    async () => {
      await openAt('a', 720)
      await connect()
      player.dispatch(setSleepTimer(5))
      await player.dispatch(media()).pause()
      receiver.update({episode: null})
      vi.setSystemTime(Date.now() + 360_000)
      await open('b')
      await settle()
      receiver.playTo(0)
    },
    {receiver: 'b playing 0', phone: 'b silent 0', saved: {'ann-a': 40}},
  ],
  [
    'a sleep timer that expires between two episodes keeps the second one paused',
    async () => {
      await openAt('a', 720)
      await connect()
      player.dispatch(setSleepTimer(5))
      vi.setSystemTime(Date.now() + 360_000)
      receiver.finish()
    },
    {receiver: 'b paused 0', phone: 'b silent 0', saved: {'ann-a': 100}},
  ],
  [
    'started with its own remote control the next day, the receiver resumes at newer progress from another phone',
    async () => {
      server.progress['ann-a'] = 40
      await open('a')
      await connect()
      await player.dispatch(media()).pause()
      advanceTime(8 * 3_600_000)
      server.progress['ann-a'] = 80
      server.dates['ann-a'] = new Date(Date.now() - 60_000).toISOString()
      receiver.update({state: 'playing'})
      receiver.playTo(721)
    },
    {receiver: 'a playing 1440', phone: 'a silent 1440', saved: {'ann-a': 80}},
  ],
  [
    'so does a receiver that stayed paused while the app was restarted',
    async () => {
      const lastSave = {episodeID: 'a', percentageCompleted: 40, updatedAt: new Date(Date.now() - 600_000).toISOString()}
      await Promise.all([setAsyncStorageItem(CAST_EPISODE_KEY, 'a'), setAsyncStorageItem(LAST_SAVE_KEY, lastSave)])
      server.progress['ann-a'] = 80
      server.dates['ann-a'] = new Date(Date.now() - 60_000).toISOString()
      receiver.update({episode: 'a', position: 720, state: 'paused'})
      await connect()
      await loaded('a')
      await player.dispatch(media()).play()
    },
    {receiver: 'a playing 1440', phone: 'a silent 1440', saved: {'ann-a': 80}},
  ],
  ...(['playing', 'paused'] as const).map((state): [string, () => Promise<unknown>, Scene] => [
    `what a receiver has played while the app was closed is saved, even if it is paused at once: ${state}`,
    async () => {
      const lastSave = {episodeID: 'a', percentageCompleted: 40, updatedAt: new Date(Date.now() - 720_000).toISOString()}
      await Promise.all([setAsyncStorageItem(CAST_EPISODE_KEY, 'a'), setAsyncStorageItem(LAST_SAVE_KEY, lastSave)])
      server.progress['ann-a'] = 40
      server.dates['ann-a'] = lastSave.updatedAt
      receiver.update({episode: 'a', position: 1440, state})
      await connect()
      await loaded('a')
      await player.dispatch(media()).pause()
    },
    {receiver: 'a paused 1440', phone: 'a silent 1440', saved: {'ann-a': 80}},
  ]),
  [
    'but not an old position there, once the user has played the episode on the phone',
    async () => {
      await setAsyncStorageItem(CAST_EPISODE_KEY, 'a')
      receiver.update({episode: 'a', position: 1440, state: 'paused'})
      await openAt('a', 720)
      await connect()
      await player.dispatch(media()).play()
    },
    {receiver: 'a playing 720', phone: 'a silent 720', saved: {'ann-a': 40}},
  ],
  [
    'an episode that was finished on another phone starts over after a skip, and stays finished',
    async () => {
      server.progress['ann-a'] = 40
      await open('a', false)
      await connect()
      advanceTime(8 * 3_600_000)
      server.progress['ann-a'] = 100
      server.dates['ann-a'] = new Date(Date.now() - 60_000).toISOString()
      player.dispatch(media()).skipForward()
    },
    {receiver: 'a paused 0', phone: 'a silent 0', saved: {'ann-a': 100}},
  ],
  [
    'newer progress from another phone that arrives while the receiver loads the episode is not lost',
    async () => {
      server.progress['ann-a'] = 40
      await open('a', false)
      advanceTime(8 * 3_600_000)
      server.progress['ann-a'] = 80
      server.dates['ann-a'] = new Date(Date.now() - 60_000).toISOString()
      receiver.has.delay = 60
      server.delays.push(30)
      await player.dispatch(media()).play()
      await connect()
    },
    {receiver: 'a playing 1440', phone: 'a silent 1440', saved: {'ann-a': 80}},
  ],
  [
    'a finished episode that is opened on the receiver starts over',
    async () => {
      server.progress['ann-b'] = 100
      await openAt('a', 720)
      await connect()
      await open('b')
    },
    {receiver: 'b playing 0', phone: 'b silent 0', saved: {'ann-a': 40, 'ann-b': 100}},
  ],
  [
    'an episode that another user has paused on the receiver continues where this user left off',
    async () => {
      server.progress['ann-b'] = 80
      receiver.update({episode: 'b', position: 900, state: 'paused'})
      await connect()
      await loaded('b')
      await player.dispatch(media()).play()
    },
    {receiver: 'b playing 1440', phone: 'b silent 1440', saved: {'ann-b': 80}},
  ],
  [
    'so does the phone after disconnecting from it',
    async () => {
      server.progress['ann-b'] = 80
      receiver.update({episode: 'b', position: 900})
      await connect()
      await loaded('b')
      disconnect()
    },
    {receiver: 'b playing 900', phone: 'b silent 1440', saved: {'ann-b': 80}},
  ],
  [
    'a rejected episode shows a toast, and the next press on play retries',
    async () => {
      await openAt('a', 720)
      receiver.has.refuses = true
      await connect()
      await player.dispatch(media()).play()
      receiver.has.refuses = false
      await player.dispatch(media()).play()
    },
    {receiver: 'a playing 720', phone: 'a silent 720', saved: {'ann-a': 40}, toasts: 2},
  ],
  [
    'skipping after the receiver has unloaded a paused episode loads it again at the new position, paused',
    async () => {
      await openAt('a', 735)
      await connect()
      await player.dispatch(media()).pause()
      receiver.update({episode: null})
      player.dispatch(media()).skipBackward()
    },
    {receiver: 'a paused 720', phone: 'a silent 720', saved: {'ann-a': 40}},
  ],
  [
    'a receiver that reconnects quickly without its episode continues playback',
    async () => {
      await openAt('a', 720)
      await connect()
      disconnect()
      receiver.has.episode = null
      vi.setSystemTime(Date.now() + 20_000)
      await connect()
    },
    {receiver: 'a playing 720', phone: 'a silent 720', saved: {'ann-a': 40}},
  ],
  [
    'a receiver that reconnects an hour later stays paused',
    async () => {
      await openAt('a', 720)
      await connect()
      disconnect()
      receiver.has.episode = null
      vi.setSystemTime(Date.now() + 3_600_000)
      await connect()
    },
    {receiver: 'a paused 720', phone: 'a silent 720', saved: {'ann-a': 40}},
  ],
  ...(['a', 'b'] as const).map((episode): [string, () => Promise<unknown>, Scene] => [
    `a receiver that was paused after the user left it continues with the phone’s episode and position: ${episode}`,
    async () => {
      await openAt('a', 720)
      await connect()
      disconnect()
      Object.assign(receiver.has, {position: 760, state: 'paused'})
      await open(episode)
      player.dispatch(media()).seek(1440)
      await connect()
    },
    {receiver: `${episode} playing 1440`, phone: `${episode} silent 1440`, saved: {'ann-a': 40, [`ann-${episode}`]: 80}},
  ]),
  [
    'after disconnecting, the phone is paused at the receiver’s position',
    async () => {
      await openAt('a', 720)
      await connect()
      receiver.playTo(1080)
      disconnect()
    },
    {receiver: 'a playing 1080', phone: 'a silent 1080', saved: {'ann-a': 60}},
  ],
])('%s', async (_title, run, scene) => {
  await run()
  const getScene = () => {
    const {episode, state, position} = receiver.has
    const {currentEpisode, position: shown} = player.getState().audioPlayer
    return {
      receiver: `${episode} ${state} ${position}`,
      phone: `${currentEpisode?.id} ${player.element.isPlaying ? 'sounds' : 'silent'} ${shown}`,
      saved: server.progress,
      toasts: toasts.length,
    }
  }
  await expect.poll(getScene).toEqual({saved: {}, toasts: 0, ...scene})
  await settle()
  expect(getScene()).toEqual({saved: {}, toasts: 0, ...scene})
})
