import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import type {Customer} from '#/data/content/records'
import {clearUser} from '#/data/session/clearUser'
import {CUSTOMER_SET_CUSTOMER} from '#/data/store/slices/customer'
import {setToastRenderer} from '#/design/toasts/showToast'
import type {CastClient, MediaStatus} from '#/platform/cast/contract'
import {reset} from '#/playback/player/commands'
import {setCurrentEpisode} from '#/playback/player/loading'
import {announceReceiver, media} from '#/playback/player/media'
import {setSleepTimer} from '#/playback/player/playerState'
import {syncListeningHistory} from '#/playback/player/progress/historyQueue'
import {fakePlayer, fakeServer, takeNewDevice} from '#/testing/fakeWorld'
import {canTakeEpisode, followPosition, followStatus, leaveReceiver, meetReceiver, takeReceiversEpisode} from './castSession'
import {receiverDevice} from './commands'

let server: ReturnType<typeof fakeServer>
let player: ReturnType<typeof fakePlayer>
let receiver: ReturnType<typeof fakeReceiver>
let toasts: string[]
const {warn, error} = console

/** All episodes last 1800 seconds. */
function fakeReceiver() {
  const {dispatch} = player
  const has = {episode: null as string | null, state: 'playing' as MediaStatus['playerState'], position: 0, refuses: false, answersIn: 0}
  function status(idleReason?: 'finished'): MediaStatus | null {
    const {episode: id, state, position: streamPosition} = has
    if (!id) return null
    return {playerState: idleReason ? 'idle' : state, idleReason, streamPosition, mediaInfo: {contentId: id, streamDuration: 1800, customData: {id}}}
  }
  const become = (change: Partial<typeof has>) => {
    Object.assign(has, change)
    dispatch(followStatus(status()))
  }
  const client: CastClient = {
    getMediaStatus: async () => status(),
    async loadMedia(request) {
      const {mediaInfo, autoplay, startTime} = request as {mediaInfo: {contentId: string}; autoplay: boolean; startTime: number}
      await new Promise(resolve => setTimeout(resolve, has.answersIn))
      if (has.refuses) throw new Error('Not today')
      become({episode: mediaInfo.contentId, state: autoplay ? 'playing' : 'paused', position: startTime})
    },
    play: async () => become({state: 'playing'}),
    pause: async () => become({state: 'paused'}),
    async seek({position}) {
      if (!has.episode) throw Object.assign(new Error(), {code: 'No media session is available'})
      become({position})
    },
    setPlaybackRate: async () => undefined,
  }
  return {
    has,
    become,
    connect: () => dispatch(meetReceiver(client)),
    playTo(position: number) {
      has.position = position
      dispatch(followPosition(position))
    },
    finish: () => dispatch(followStatus(status('finished'))),
  }
}

beforeEach(async () => {
  Object.assign(console, {warn: () => undefined, error: () => undefined})
  await takeNewDevice()
  server = fakeServer()
  player = fakePlayer()
  receiver = fakeReceiver()
  toasts = []
  const stopDrawing = setToastRenderer(({text}) => toasts.push(text))
  player.dispatch({type: CUSTOMER_SET_CUSTOMER, payload: {customer: {id: 'ann', entitlement: 'free'} as Customer}})
  announceReceiver(player.dispatch(receiverDevice()))
  const stopTaking = player.subscribe(() => canTakeEpisode(player.getState()) && player.dispatch(takeReceiversEpisode()))
  return () => {
    stopTaking()
    stopDrawing()
  }
})
afterEach(async () => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  player.dispatch(leaveReceiver())
  await syncListeningHistory() // a save that is under way would reach the next test
  await player.dispatch(reset())
  await player.dispatch(clearUser())
  Object.assign(console, {warn, error})
})

const open = async (episodeID: string, autoPlayOnLoad = true) => {
  await player.dispatch(setCurrentEpisode({episodeID, autoPlayOnLoad}))
  await expect.poll(() => player.getState().audioPlayer.playheadStartPosition).toBeTypeOf('number')
}
const openAt = async (episodeID: string, seconds: number) => {
  await open(episodeID)
  player.hearTo(seconds)
}
/** By both clocks. */
function letPass(ms: number) {
  const now = performance.now() + ms
  vi.spyOn(performance, 'now').mockImplementation(() => now)
  vi.setSystemTime(Date.now() + ms)
}
const settle = () => new Promise(resolve => setTimeout(resolve, 60))

type Scene = {receiver: string; phone: string; saved?: Record<string, number>; toasts?: number}

test.each<[string, () => Promise<unknown>, Scene]>([
  [
    'what the phone plays goes on at the receiver, and the phone is silent',
    async () => {
      await openAt('a', 720)
      await receiver.connect()
    },
    {receiver: 'a playing 720', phone: 'a silent 720', saved: {'ann-a': 40}},
  ],
  [
    'what waits on the phone waits there too',
    async () => {
      server.progress['ann-a'] = 40
      await open('a', false)
      await receiver.connect()
    },
    {receiver: 'a paused 720', phone: 'a silent 720', saved: {'ann-a': 40}},
  ],
  [
    'an episode that still loads starts at its place',
    async () => {
      server.progress['ann-a'] = 40
      player.element.metadataDelay = 20
      void player.dispatch(setCurrentEpisode({episodeID: 'a', autoPlayOnLoad: true}))
      await receiver.connect()
    },
    {receiver: 'a playing 720', phone: 'a silent 720', saved: {'ann-a': 40}},
  ],
  [
    'somebody else’s episode is shown where it is, and is no place of this listener',
    async () => {
      receiver.become({episode: 'b', position: 900})
      await openAt('a', 720)
      await receiver.connect()
      await settle()
      receiver.playTo(950)
      await player.dispatch(media()).pause()
    },
    {receiver: 'b paused 950', phone: 'b silent 950', saved: {'ann-a': 40}},
  ],
  [
    'once the listener plays it, it is',
    async () => {
      receiver.become({episode: 'b', position: 900, state: 'paused'})
      await receiver.connect()
      await settle()
      await player.dispatch(media()).play()
      receiver.playTo(990)
      await player.dispatch(media()).pause()
    },
    {receiver: 'b paused 990', phone: 'b silent 990', saved: {'ann-b': 55}},
  ],
  [
    'another phone takes the receiver over, and this one follows',
    async () => {
      await openAt('a', 720)
      await receiver.connect()
      receiver.become({episode: 'c', position: 30})
    },
    {receiver: 'c playing 30', phone: 'c silent 30', saved: {'ann-a': 40}},
  ],
  [
    'the listener chooses another episode, and the receiver’s former one does not come back',
    async () => {
      await openAt('a', 720)
      await receiver.connect()
      receiver.has.answersIn = 30
      await open('b')
      await settle()
    },
    {receiver: 'b playing 0', phone: 'b silent 0', saved: {'ann-a': 40}},
  ],
  [
    'two quick presses on skip count twice, and the last second is left to play',
    async () => {
      await openAt('a', 1750)
      await receiver.connect()
      player.dispatch(media()).skipForward()
      player.dispatch(media()).skipForward()
    },
    {receiver: 'a playing 1799', phone: 'a silent 1799', saved: {'ann-a': 100}},
  ],
  [
    'a skip counts at once, also when a pause follows',
    async () => {
      server.progress['ann-a'] = 40
      await open('a')
      await receiver.connect()
      player.dispatch(media()).skipForward()
      await settle()
      await player.dispatch(media()).pause()
    },
    {receiver: 'a paused 750', phone: 'a silent 750', saved: {'ann-a': 41.67}},
  ],
  [
    'an episode that ends there is heard, and the next one follows',
    async () => {
      await openAt('a', 720)
      await receiver.connect()
      receiver.playTo(1799)
      receiver.finish()
    },
    {receiver: 'b playing 0', phone: 'b silent 0', saved: {'ann-a': 100}},
  ],
  [
    'unless another phone has steered it since: that one has the first turn',
    async () => {
      await openAt('a', 720)
      await receiver.connect()
      letPass(60_000)
      receiver.become({position: 1799})
      receiver.finish()
    },
    {receiver: 'a playing 1799', phone: 'a silent 1799', saved: {'ann-a': 100}},
  ],
  [
    'a sleep timer that ran out in a pause stops nobody who plays on',
    async () => {
      await openAt('a', 720)
      await receiver.connect()
      player.dispatch(setSleepTimer(5))
      await player.dispatch(media()).pause()
      vi.setSystemTime(Date.now() + 360_000)
      receiver.become({state: 'buffering'})
      receiver.playTo(720)
    },
    {receiver: 'a buffering 720', phone: 'a silent 720', saved: {'ann-a': 40}},
  ],
  [
    'nor whoever plays what a receiver has dropped meanwhile',
    async () => {
      await openAt('a', 720)
      await receiver.connect()
      player.dispatch(setSleepTimer(5))
      await player.dispatch(media()).pause()
      receiver.become({episode: null})
      vi.setSystemTime(Date.now() + 360_000)
      await player.dispatch(media()).play()
      receiver.playTo(720)
    },
    {receiver: 'a playing 720', phone: 'a silent 720', saved: {'ann-a': 40}},
  ],
  [
    'nor whoever chooses another episode then',
    async () => {
      await openAt('a', 720)
      await receiver.connect()
      player.dispatch(setSleepTimer(5))
      await player.dispatch(media()).pause()
      receiver.become({episode: null})
      vi.setSystemTime(Date.now() + 360_000)
      await open('b')
      await settle()
      receiver.playTo(0)
    },
    {receiver: 'b playing 0', phone: 'b silent 0', saved: {'ann-a': 40}},
  ],
  [
    'but one that runs out between two episodes keeps the second one silent',
    async () => {
      await openAt('a', 720)
      await receiver.connect()
      player.dispatch(setSleepTimer(5))
      vi.setSystemTime(Date.now() + 360_000)
      receiver.finish()
    },
    {receiver: 'b paused 0', phone: 'b silent 0', saved: {'ann-a': 100}},
  ],
  [
    'the next morning its own remote control starts it where the user listened last, on another phone',
    async () => {
      server.progress['ann-a'] = 40
      await open('a')
      await receiver.connect()
      await player.dispatch(media()).pause()
      letPass(8 * 3_600_000)
      server.progress['ann-a'] = 80
      server.dates['ann-a'] = new Date(Date.now() - 60_000).toISOString()
      receiver.become({state: 'playing'})
      receiver.playTo(721)
    },
    {receiver: 'a playing 1440', phone: 'a silent 1440', saved: {'ann-a': 80}},
  ],
  [
    'a refused episode is one word, and the next press on play tries again',
    async () => {
      await openAt('a', 720)
      receiver.has.refuses = true
      await receiver.connect().catch(() => undefined)
      await player.dispatch(media()).play()
      receiver.has.refuses = false
      await player.dispatch(media()).play()
    },
    {receiver: 'a playing 720', phone: 'a silent 720', saved: {'ann-a': 40}, toasts: 2},
  ],
  [
    'who skips in what a receiver has dropped during a pause hears nothing yet',
    async () => {
      await openAt('a', 720)
      await receiver.connect()
      await player.dispatch(media()).pause()
      receiver.become({episode: null})
      player.dispatch(media()).skipBackward()
    },
    {receiver: 'a paused 720', phone: 'a silent 720', saved: {'ann-a': 40}},
  ],
  [
    'a receiver that was out of reach for a moment and comes back empty plays on',
    async () => {
      await openAt('a', 720)
      await receiver.connect()
      player.dispatch(leaveReceiver())
      receiver.has.episode = null
      vi.setSystemTime(Date.now() + 20_000)
      await receiver.connect()
    },
    {receiver: 'a playing 720', phone: 'a silent 720', saved: {'ann-a': 40}},
  ],
  [
    'one that comes back when the listener comes home begins nothing by itself',
    async () => {
      await openAt('a', 720)
      await receiver.connect()
      player.dispatch(leaveReceiver())
      receiver.has.episode = null
      vi.setSystemTime(Date.now() + 3_600_000)
      await receiver.connect()
    },
    {receiver: 'a paused 720', phone: 'a silent 720', saved: {'ann-a': 40}},
  ],
  [
    'when the receiver is gone the phone stands where it was, and is silent',
    async () => {
      await openAt('a', 720)
      await receiver.connect()
      receiver.playTo(1080)
      player.dispatch(leaveReceiver())
    },
    {receiver: 'a playing 1080', phone: 'a silent 1080', saved: {'ann-a': 60}},
  ],
])('%s', async (_promise, happen, scene) => {
  await happen()
  const look = () => {
    const {episode, state, position} = receiver.has
    const {currentEpisode, position: shown} = player.getState().audioPlayer
    return {
      receiver: `${episode} ${state} ${position}`,
      phone: `${currentEpisode?.id} ${player.element.isPlaying ? 'sounds' : 'silent'} ${shown}`,
      saved: server.progress,
      toasts: toasts.length,
    }
  }
  await expect.poll(look).toEqual({saved: {}, toasts: 0, ...scene})
  await settle()
  expect(look()).toEqual({saved: {}, toasts: 0, ...scene})
})
