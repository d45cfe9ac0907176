import {createHash} from 'node:crypto'
import {vi} from 'vitest'
import type {Customer} from '#/data/content/records'
import {emptyDisk} from './fakeDisk'
import {fakeReceiver} from './fakeReceiver'
import {fakeServer} from './fakeWorld'
import {getLife, type Life, live, virtualTime} from './virtualTime'

// Several phones with the whole application, a server, and a cast receiver at home, for randomized tests. Each phone has its own clock, storage
// and network.

export const USERS = ['ann', 'ben'] as const
export const EPISODES = ['a', 'b', 'c'] as const
/** Skips are much longer than the tolerance, so that one that is lost or counted twice is noticed. */
export const SKIPS = {audioplayer_jump_ahead_seconds: 240, audioplayer_skip_back_seconds: 120}

// ---- Chance

/** A seeded random number generator. */
function createRandom(seed: number) {
  let state = seed
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
}
export let chance = createRandom(0)
export const upTo = (end: number) => Math.floor(chance() * end)
export const oneOf = <Item>(items: readonly Item[]): Item => items[upTo(items.length)] as Item

// ---- Phones

/** Loads fresh modules, as a phone does when the app starts. */
async function loadApplication() {
  vi.resetModules()
  // The real one takes time that these tests don't measure.
  vi.doMock('#/platform/sha256', () => ({sha256: async (data: Uint8Array) => createHash('sha256').update(data).digest()}))
  return {
    ...(await import('#/testing/fakeWorld')),
    ...(await import('#/car/cast/castSession')),
    ...(await import('#/car/cast/commands')),
    ...(await import('#/platform/cast/cast')),
    ...(await import('#/platform/clock/clock')),
    ...(await import('#/platform/keyValue/keyValue')),
    ...(await import('#/platform/player/playerControl')),
    ...(await import('#/platform/timer/timer')),
    ...(await import('#/data/api/listeningHistory')),
    ...(await import('#/data/session/clearUser')),
    ...(await import('#/data/store/slices/config')),
    ...(await import('#/data/store/slices/customer')),
    ...(await import('#/data/store/slices/netInfo')),
    ...(await import('#/data/store/slices/screen')),
    ...(await import('#/playback/downloads/commands')),
    ...(await import('#/shows/markAsPlayed')),
    ...(await import('#/playback/player/commands')),
    ...(await import('#/playback/player/entry')),
    ...(await import('#/playback/player/firstEpisode')),
    ...(await import('#/playback/player/media')),
    ...(await import('#/playback/player/queue')),
    ...(await import('#/playback/player/receiver')),
    ...(await import('#/playback/player/reload')),
    ...(await import('#/playback/player/progress/historyQueue')),
    ...(await import('#/playback/player/progress/position')),
    ...(await import('#/playback/player/progress/place')),
  }
}
type Application = Awaited<ReturnType<typeof loadApplication>>

export type Phone = {
  name: number
  texts: Map<string, string>
  files: ReturnType<typeof emptyDisk>
  isOnline: boolean
  /** Requests and responses are stuck until the network works again or the app gives up. */
  isHanging: boolean
  isInPocket: boolean
  /** Maximum latency of a request or a response, in milliseconds. */
  slowness: number
  user: string
  life: Life & {phone?: Phone}
  app: Application
  player: ReturnType<Application['fakePlayer']>
  attend: () => void
  /** Set while connected to the receiver. An error tells that the connection was lost. */
  disconnect: ((error?: string) => void) | null
  /** Seconds played in one go, without a seek. */
  played: number
  /** Episodes whose latest progress another phone had not sent when playback started, so that this one could not know it. */
  unsent: string[]
}

export let server: ReturnType<typeof fakeServer>
export let receiver: ReturnType<typeof fakeReceiver>
export let time: ReturnType<typeof virtualTime>
export let phones: Phone[] = []
const phoneOfLife = () => getLife<Phone['life']>()?.phone
/** Runs code of the app on this phone. */
export const on = <Result>(phone: Phone, work: () => Result) => live(phone.life, work)

export async function startWorld(seed: number) {
  chance = createRandom(seed)
  receiver = fakeReceiver()
  receiver.has.delay = 300
  server = fakeServer()
  for (const episode of server.episodes) {
    const media = [{url: {url: `https://host.example/${episode.id}.mp3`}}]
    Object.assign(episode, {media, mediaPlus: media})
  }
  const respond = globalThis.fetch
  time = virtualTime('2025-01-01T08:00:00.000Z')
  vi.stubGlobal('navigator', {onLine: true, storage: {getDirectory: async () => phoneOfLife()?.files}})
  vi.stubGlobal('fetch', async (url: string, request: RequestInit) => {
    const phone = phoneOfLife()
    const travel = async () => {
      await new Promise(resolve => setTimeout(resolve, upTo(phone?.slowness ?? 0)))
      while (phone?.isHanging && !request?.signal?.aborted) await new Promise(resolve => setTimeout(resolve, 1000))
      if (!phone?.isOnline || request?.signal?.aborted) throw new TypeError('Failed to fetch')
    }
    // A network that hangs may still deliver the request, and only lose the response.
    if (!phone?.isHanging || chance() < 0.5) await travel()
    // The server has its own clock.
    const response = await live({isOver: false}, async () => {
      const found = url.startsWith('https://host.example/') ? new Response('sound') : await respond(url, request)
      found.headers.set('Date', new Date().toUTCString())
      return found
    })
    await travel()
    return response
  })
  phones = []
  for (const name of [0, 1, 2]) {
    const added = {name, texts: new Map(), files: emptyDisk(), isOnline: true, slowness: 50, user: oneOf(USERS), life: {isOver: false}} as unknown as Phone
    phones.push(added)
    await start(added)
  }
}

/** Restarts the app: running work stops, stored data stays. `whileClosed` runs before it starts again. */
export async function start(phone: Phone, whileClosed: () => unknown = () => {}) {
  phone.life.isOver = true
  const wasConnected = Boolean(phone.disconnect)
  phone.disconnect?.()
  await whileClosed()
  const life = {isOver: false, phone, clockAheadMs: phone.life.clockAheadMs}
  Object.assign(phone, {life, isInPocket: false, played: 0, unsent: []})
  await on(phone, async () => {
    const app = await loadApplication()
    phone.app = app
    Object.assign(app.keyValue, {
      read: async (key: string) => phone.texts.get(key) ?? null,
      write: async (key: string, text: string) => void (life.isOver || phone.texts.set(key, text)),
      remove: async (key: string) => void (life.isOver || phone.texts.delete(key)),
      keys: async () => [...phone.texts.keys()],
    })
    // Checking every ten seconds whether a save is due is enough here, and faster.
    const {setInterval: repeat} = app.timer
    Object.assign(app.timer, {setInterval: (tick: () => void, ms: number) => repeat(tick, 10 * ms)})
    phone.player = app.fakePlayer()
    phone.player.dispatch(app.setConfig(SKIPS))
    // Same as the AudioPlayer component: progress is sent while online, other devices are checked only in the foreground.
    let stopSending = () => {}
    phone.attend = () => {
      const {dispatch} = phone.player
      stopSending()
      dispatch(app.setIsConnectedAndInternetReachable({isConnectedAndInternetReachable: phone.isOnline}))
      dispatch({type: app.SCREEN_SET_APP_STATE, payload: {appState: phone.isInPocket ? 'background' : 'active'}})
      stopSending = phone.isOnline ? app.keepSendingHistory() : () => {}
      if (phone.isOnline) void dispatch(app.catchUpWithOtherDevices())
      if (!phone.isInPocket) void dispatch(app.repairQueue())
    }
    setInterval(() => phone.isInPocket || void phone.player.dispatch(app.catchUpWithOtherDevices()), 300_000)
    watchReceiver(phone)
  })
  await welcome(phone, wasConnected)
}

/** Signs the user in and opens the app. */
async function welcome(phone: Phone, wasConnected = false) {
  const {app, player, user} = phone
  await on(phone, async () => {
    const ahead = phone.life.clockAheadMs ?? 0
    app.assumeClockIsAhead(ahead)
    await app.signIn(user, ahead / 1000)
    player.dispatch({type: app.CUSTOMER_SET_CUSTOMER, payload: {customer: {id: user, entitlement: 'free'} as Customer}})
    void player.dispatch(app.restoreWaitingPlaces())
    phone.attend()
    await player.dispatch(app.getDownloadedEpisodes())
    if (phone.isOnline && phone.name > 0 && player.getState().downloads.downloadedEpisodes.length === 0) {
      for (const episodeId of EPISODES) void player.dispatch(app.downloadEpisode({episodeId}))
    }
  })
  const openFirstEpisode = async () => {
    if (!(await player.dispatch(app.fetchAndOrSetInitialEpisode()))) setTimeout(openFirstEpisode, 60_000)
  }
  // The system restores a cast session while the app is starting.
  on(phone, () => {
    setTimeout(openFirstEpisode, upTo(4000))
    if (wasConnected) setTimeout(() => phone.isOnline && connect(phone, {isChosen: false}), 1000 + upTo(2000))
  })
  await time.pass(10_000)
  void on(phone, () => player.dispatch(app.getDownloadedEpisodes()))
  await time.pass(10_000)
}

export async function changeUser(phone: Phone, user: string) {
  const leaving = on(phone, () => phone.player.dispatch(phone.app.clearUser(async () => undefined)))
  await time.pass(10_000)
  await leaving
  Object.assign(phone, {user, played: 0})
  await welcome(phone)
}

// ---- The receiver

/** Same as the CastManager component on Android. */
function watchReceiver(phone: Phone) {
  const {app, player} = phone
  const {dispatch, getState} = player
  app.announceReceiver(dispatch(app.receiverDevice()))
  Object.assign(app.cast, {
    sessionManager: () => ({
      async startSession() {
        if (!phone.isOnline || phones.some(({disconnect}) => disconnect)) throw new Error('Not reachable')
        connect(phone)
      },
    }),
    async stop() {
      receiver.update({episode: null})
      phone.disconnect?.()
    },
  })
  let playedToo = false
  player.subscribe(() => {
    const playsToo = getState().chromecast.connected && !getState().audioPlayer.paused
    const hasStarted = playsToo && !playedToo
    playedToo = playsToo
    if (hasStarted) void on(phone, () => dispatch(app.mirrorReceiver('pause')))
    on(phone, () => dispatch(app.loadReceiversEpisode()))
  })
}

/** The connection is lost, but its session has not ended yet. */
export const SUSPENDED = 'suspended'

/** `isChosen`: the user has chosen the receiver. Otherwise the system restores the connection. */
export function connect(phone: Phone, {isChosen = true} = {}) {
  if (phone.disconnect) return
  const {app, player} = phone
  receiver.catchUp()
  const client = receiver.connect(phone.user)
  let stopWatching = () => {}
  const watch: typeof client.watch = ({onStatus, onPosition}) => {
    stopWatching = client.watch({
      onStatus: status => on(phone, () => onStatus(status)),
      onPosition: position => on(phone, () => onPosition(position)),
    })
    return stopWatching
  }
  if (isChosen) on(phone, app.onSessionStarting)
  const leave = on(phone, () => player.dispatch(app.followReceiver({...client, watch})))
  phone.disconnect = error => {
    phone.disconnect = null
    stopWatching()
    receiver.leave()
    // Nobody tells an app that has been closed.
    if (phone.life.isOver) return
    on(phone, leave)
    if (error === SUSPENDED) return
    void on(phone, () => player.dispatch(app.onSessionEnded({getCastDevice: async () => ({deviceId: 'home'})}, error)))
  }
}

// ---- What a phone does now

export const current = ({player}: Phone) => player.getState().audioPlayer.currentEpisode?.id
export const isReady = ({player}: Phone) => player.getState().audioPlayer.playheadStartPosition != null
export const canReachServer = (phone: Phone) => phone.isOnline && !phone.isHanging && !server.isBroken
export const isQuick = (phone: Phone) => canReachServer(phone) && phone.slowness <= 1000

/** What the user hears: the receiver while the phone is connected to it, otherwise the phone. */
export function sound(phone: Phone): {isPlaying: boolean; position: number} {
  if (!phone.disconnect) return phone.player.element
  const {episode, position, state} = receiver.has
  // Another phone has replaced the episode, and this one could not follow.
  if (episode !== current(phone)) return {isPlaying: false, position: phone.player.getState().audioPlayer.position}
  return {isPlaying: state === 'playing', position}
}
