import {afterEach, expect, test, vi} from 'vitest'
import {emptyDisk} from '#/testing/fakeDisk'
import {fakeServer} from '#/testing/fakeWorld'
import {getLife, type Life, live, virtualTime} from '#/testing/virtualTime'

// Randomized test: two users with three phones over several days, with network failures and wrong clocks. Each episode must resume where its
// user left off, and in the end the server must have that position.

// A fixed seed, so that a check never fails by chance. After a change to playback, try others: SEED=12 npx vitest run --project unit place
const {SEED = '8', STEPS = '2000'} = process.env
const USERS = ['ann', 'ben'] as const
const EPISODES = ['a', 'b', 'c'] as const
const LENGTH = 1800
/** Seconds of playback between two records of the user's position. */
const CHUNK = 5
/** Positions are saved about every 30 seconds. A phone that is switched off loses what was played since the last save. */
const UNSAVED = 45
/** Playing for less than this, in seconds, does not make an old position the newest one. */
const PASSING = 10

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
const chance = createRandom(Number(SEED))
const upTo = (end: number) => Math.floor(chance() * end)
const oneOf = <Item>(items: readonly Item[]): Item => items[upTo(items.length)] as Item

// ---- Phones

/** Loads fresh modules, as a phone does when the app starts. */
async function loadApplication() {
  vi.resetModules()
  return {
    ...(await import('#/testing/fakeWorld')),
    ...(await import('#/platform/clock/clock')),
    ...(await import('#/platform/keyValue/keyValue')),
    ...(await import('#/platform/player/playerControl')),
    ...(await import('#/platform/timer/timer')),
    ...(await import('#/data/api/listeningHistory')),
    ...(await import('#/data/session/clearUser')),
    ...(await import('#/data/store/slices/netInfo')),
    ...(await import('#/data/store/slices/screen')),
    ...(await import('#/playback/downloads/commands')),
    ...(await import('#/shows/markAsPlayed')),
    ...(await import('../entry')),
    ...(await import('../media')),
    ...(await import('../queue')),
    ...(await import('../reload')),
    ...(await import('../stateMachine')),
    ...(await import('./historyQueue')),
    ...(await import('./listening')),
    ...(await import('./opening')),
    ...(await import('./place')),
  }
}
type Application = Awaited<ReturnType<typeof loadApplication>>

type Phone = {
  name: number
  texts: Map<string, string>
  files: ReturnType<typeof emptyDisk>
  isOnline: boolean
  isInPocket: boolean
  /** Maximum latency of a request or a response, in milliseconds. */
  slowness: number
  user: string
  life: Life & {phone?: Phone}
  app: Application
  player: ReturnType<Application['fakePlayer']>
  attend: () => void
  /** Seconds played of the loaded episode, too few so far to count. */
  passing: number
}

const server = fakeServer()
for (const episode of server.episodes) {
  const media = [{url: {url: `https://host.example/${episode.id}.mp3`}}]
  Object.assign(episode, {media, mediaPlus: media})
}
const respond = globalThis.fetch
const time = virtualTime('2025-01-01T08:00:00.000Z')
const phoneOfLife = () => getLife<Phone['life']>()?.phone

vi.stubGlobal('navigator', {onLine: true, storage: {getDirectory: async () => phoneOfLife()?.files}})
vi.stubGlobal('fetch', async (url: string, request: RequestInit) => {
  const travel = () => new Promise(resolve => setTimeout(resolve, upTo(phoneOfLife()?.slowness ?? 0)))
  const checkNetwork = () => {
    if (!phoneOfLife()?.isOnline || request?.signal?.aborted) throw new TypeError('Failed to fetch')
  }
  await travel()
  checkNetwork()
  // The server has its own clock.
  const response = await live({isOver: false}, async () => {
    const found = url.startsWith('https://host.example/') ? new Response('sound') : await respond(url, request)
    found.headers.set('Date', new Date().toUTCString())
    return found
  })
  await travel()
  checkNetwork()
  return response
})

const phones: Phone[] = []
const on = <Result>(phone: Phone, work: () => Result) => live(phone.life, work)

/** Restarts the app: running work stops, stored data stays. */
async function start(phone: Phone) {
  phone.life.isOver = true
  const life = {isOver: false, phone, clockAheadMs: phone.life.clockAheadMs}
  Object.assign(phone, {life, isInPocket: false, passing: 0})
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
    // Same as the AudioPlayer component: progress is sent while online, other devices are checked only in the foreground.
    let stopSending = () => {}
    phone.attend = () => {
      const {dispatch} = phone.player
      stopSending()
      dispatch(app.setIsConnectedAndInternetReachable({isConnectedAndInternetReachable: phone.isOnline}))
      dispatch({type: app.SCREEN_SET_APP_STATE, payload: {appState: phone.isInPocket ? 'background' : 'active'}})
      stopSending = phone.isOnline ? app.keepSendingHistory() : () => {}
      if (phone.isInPocket) return
      void dispatch(app.catchUpWithOtherDevices())
      void dispatch(app.repairQueue())
    }
    setInterval(() => phone.isInPocket || void phone.player.dispatch(app.catchUpWithOtherDevices()), 300_000)
  })
  await welcome(phone)
}

/** Signs the user in and opens the app. */
async function welcome(phone: Phone) {
  const {app, player, user} = phone
  await on(phone, async () => {
    const ahead = phone.life.clockAheadMs ?? 0
    app.assumeClockIsAhead(ahead)
    await app.signIn(user, ahead / 1000)
    void player.dispatch(app.restoreWaitingPlaces())
    phone.attend()
    await player.dispatch(app.getDownloadedEpisodes())
    if (phone.isOnline && phone.name > 0 && player.getState().downloads.downloadedEpisodes.length === 0) {
      for (const episodeId of EPISODES) void player.dispatch(app.downloadEpisode({episodeId}))
    }
  })
  await time.pass(10_000)
  void on(phone, () => player.dispatch(app.getDownloadedEpisodes()))
  void on(phone, () => player.dispatch(app.fetchAndSetRecentEpisode()))
  await time.pass(10_000)
}

async function changeUser(phone: Phone, user: string) {
  const leaving = on(phone, () => phone.player.dispatch(phone.app.clearUser(async () => undefined)))
  await time.pass(10_000)
  await leaving
  Object.assign(phone, {user, passing: 0})
  await welcome(phone)
}

// ---- Playback

/** The user's latest positions in each episode, with the seconds played by then. */
const heard: Record<string, {place: number; listened: number}[]> = {}
/**
 * Episodes played on two phones that could not reach the server. It dates progress by arrival, so it cannot know which was the latest. The
 * order is decided again once the episode has been played for this many seconds and a phone has saved it.
 */
const undecided: Record<string, number> = {}
const faults: string[] = []
const story: string[] = []
const log = (phone: Phone, event: string) => story.push(`${new Date().toISOString().slice(5, 19)} phone ${phone.name} ${phone.user} ${event}`)

const current = ({player}: Phone) => player.getState().audioPlayer.currentEpisode?.id
const hasStartPosition = ({player}: Phone) => player.getState().audioPlayer.playheadStartPosition != null
const canReachServer = (phone: Phone) => phone.isOnline && !server.isBroken
const isQueued = (phone: Phone, id: string) => {
  const [user, episode] = id.split('-') as [string, string]
  return episode in JSON.parse(phone.texts.get(`listeningHistoryQueue${user}`) ?? '{}')
}
const isQueuedElsewhere = (phone: Phone, id: string) => phones.some(other => other !== phone && isQueued(other, id))
const isUndecided = (id: string) => (heard[id]?.at(-1)?.listened ?? 0) <= (undecided[id] ?? Number.NEGATIVE_INFINITY) + UNSAVED
const findUnsent = (phone: Phone) => Object.keys(heard).filter(id => isQueuedElsewhere(phone, id))

/** The user's position has changed: they have seeked there or played for long enough. */
function recordPosition(phone: Phone, seconds = 0) {
  const id = `${phone.user}-${current(phone)}`
  const previous = heard[id] ?? []
  const listened = (previous.at(-1)?.listened ?? 0) + seconds
  heard[id] = [...previous.filter(each => each.listened >= listened - UNSAVED), {place: phone.player.element.position, listened}]
  if (isQueuedElsewhere(phone, id) && (isUndecided(id) || !canReachServer(phone))) undecided[id] = listened
}

/** Short playback does not change the position for other devices, unless the server has none for the episode. */
function recordChunk(phone: Phone) {
  const id = `${phone.user}-${current(phone)}`
  phone.passing += CHUNK
  if (phone.passing >= PASSING || !heard[id] || !(id in server.progress)) recordPosition(phone, CHUNK)
}

/** True if the user was at this position since the save before last. A finished episode starts over, unless it is still at its end. */
function isPlace(id: string, second: number): boolean {
  return (heard[id] ?? [{place: 0}]).some(({place}) =>
    place >= 0.95 * LENGTH && (second <= PASSING + CHUNK || second >= 0.95 * LENGTH) ? true : Math.abs(place - second) <= 2 * CHUNK + PASSING,
  )
}

/** Call when playback has started. `unsent` lists the episodes whose latest progress another phone had not sent by then. */
function checkPlace(phone: Phone, unsent: string[]) {
  const id = `${phone.user}-${current(phone)}`
  const {position} = phone.player.element
  log(phone, `resumes ${current(phone)} at ${position}`)
  if (!canReachServer(phone) || phone.slowness > 1000 || isUndecided(id) || unsent.includes(id) || isPlace(id, position)) return
  faults.push(`phone ${phone.name} resumes ${id} at ${position}, not at ${heard[id]?.at(-1)?.place}`)
}

async function listen(phone: Phone, seconds: number) {
  const {element, playTo, report} = phone.player
  for (let left = seconds; left > 0 && element.isPlaying; left -= CHUNK) {
    await time.pass(CHUNK * 1000)
    if (!element.isPlaying) break
    on(phone, () => playTo(Math.min(element.position + CHUNK, LENGTH)))
    recordChunk(phone)
    if (element.position < LENGTH) continue
    recordPosition(phone)
    element.isPlaying = false
    const ended = current(phone)
    const unsent = findUnsent(phone)
    phone.passing = 0
    void on(phone, () => report('playback-active-track-changed'))
    await time.pass(12_000)
    if (current(phone) && current(phone) !== ended) checkPlace(phone, unsent)
  }
  if (current(phone)) log(phone, `played ${current(phone)} to ${element.position}`)
}

// ---- A step

const media = (phone: Phone) => on(phone, () => phone.player.dispatch(phone.app.media()))

async function openAny(phone: Phone) {
  const episodeID = oneOf(EPISODES)
  const isCuratedMix = chance() < 0.2
  const unsent = findUnsent(phone)
  const before = current(phone)
  const playedAlready = before === episodeID && phone.player.element.isPlaying
  void on(phone, () => phone.player.dispatch(phone.app.navigateToPlayerWithEpisodeId({episodeID, ...(isCuratedMix && {isCuratedMix, curatedMixId: 'm'})})))
  await time.pass(12_000)
  if (current(phone) !== before) phone.passing = 0
  if (current(phone) === episodeID && !playedAlready) checkPlace(phone, unsent)
  await listen(phone, oneOf([0, CHUNK, 100, 100]))
}

/** With the play button, the lock screen or headphones. */
async function resume(phone: Phone) {
  if (!current(phone) || !hasStartPosition(phone)) return
  const unsent = findUnsent(phone)
  const {isPlaying} = phone.player.element
  void on(phone, () => (chance() < 0.5 ? media(phone).play() : phone.app.PlayerControl.play()))
  const isBrief = chance() < 0.4
  await time.pass(isBrief ? upTo(1500) : 3000)
  if (isBrief) return void on(phone, () => media(phone).pause())
  if (!isPlaying) checkPlace(phone, unsent)
  await listen(phone, upTo(300))
}

async function seekOrSkip(phone: Phone) {
  if (!current(phone) || !hasStartPosition(phone)) return
  const {seek, skipForward, skipBackward} = media(phone)
  const to = oneOf([0, upTo(LENGTH - 100), LENGTH - 40])
  on(phone, oneOf([() => seek(to), () => seek(to), () => skipForward(), () => skipBackward()]))
  await time.pass(1)
  phone.passing = PASSING
  recordPosition(phone)
  log(phone, `goes to ${phone.player.element.position} in ${current(phone)}`)
  await listen(phone, upTo(20))
}

/** Happens after a broken stream, or a switch to video or another tier; the user must not notice. */
async function reload(phone: Phone) {
  const episode = current(phone)
  if (!episode || !hasStartPosition(phone) || !phone.isOnline || server.isBroken) return
  const {position} = phone.player.element
  const id = `${phone.user}-${episode}`
  const isNewest = heard[id]?.at(-1)?.place === position && !isUndecided(id)
  void on(phone, () => phone.player.dispatch(phone.app.reloadEpisode({isFetchedAgain: chance() < 0.5})))
  await time.pass(12_000)
  log(phone, `reloads ${episode} at ${phone.player.element.position}`)
  if (isNewest && current(phone) === episode && phone.player.element.position !== position)
    faults.push(`phone ${phone.name} reloads ${episode} at ${phone.player.element.position}, not at ${position}`)
}

async function mark(phone: Phone) {
  const episode = oneOf(server.episodes)
  const isPlayed = chance() < 0.5
  const wasLoaded = current(phone) === episode.id
  await Promise.all([on(phone, () => phone.player.dispatch(phone.app.markAsPlayed(episode, isPlayed))), time.pass(12_000)])
  const id = `${phone.user}-${episode.id}`
  const listened = heard[id]?.at(-1)?.listened ?? 0
  heard[id] = [{place: isPlayed ? LENGTH : 0, listened}]
  if (wasLoaded) phone.passing = isPlayed ? 0 : PASSING
  if (isQueuedElsewhere(phone, id) && (isUndecided(id) || !canReachServer(phone))) undecided[id] = listened
  log(phone, `marks ${episode.id} as ${isPlayed ? 'played' : 'unplayed'}`)
}

const HOUR = 3_600_000
const steps: ((phone: Phone) => unknown)[] = [
  resume,
  resume,
  seekOrSkip,
  phone => void (current(phone) && on(phone, () => media(phone).pause())),
  () => time.pass(upTo(600_000)),
  reload,
  phone => (chance() < 0.3 ? mark(phone) : undefined),
  phone => {
    phone.isInPocket = !phone.isInPocket
    on(phone, phone.attend)
  },
  phone => {
    phone.isOnline = !phone.isOnline || chance() < 0.6
    phone.slowness = oneOf([50, 300, 300, 4000])
    log(phone, phone.isOnline ? `is online, ${phone.slowness} ms` : 'is offline')
    on(phone, phone.attend)
  },
  phone => {
    server.isBroken = !server.isBroken && chance() < 0.2
    log(phone, `server ${server.isBroken ? 'fails' : 'works'}`)
  },
  async phone => {
    // A phone only notices its wrong clock while online.
    if (chance() < 0.7 || !canReachServer(phone)) return
    phone.life.clockAheadMs = oneOf([0, 0, HOUR, -HOUR, 24 * HOUR, -24 * HOUR])
    log(phone, `has a clock that is ${phone.life.clockAheadMs / HOUR} hours ahead`)
    await Promise.all([on(phone, () => phone.app.getListeningHistoryByEpisodeMinimal({episodeID: 'a'})), time.pass(12_000)])
  },
  async phone => {
    if (chance() < 0.7) return
    log(phone, 'restarts')
    await start(phone)
  },
  async phone => {
    if (chance() < 0.7 || !canReachServer(phone)) return
    await changeUser(phone, oneOf(USERS))
    log(phone, 'is signed in')
    await switchTo(phone)
  },
]

/** A user listens on one phone at a time: pauses their others. */
async function switchTo(phone: Phone) {
  for (const other of phones) {
    if (other.user === phone.user && other !== phone && other.player.element.isPlaying) void on(other, () => media(other).pause())
  }
  // The server dates progress by its arrival, so a slow request has to arrive before the user goes on elsewhere.
  const slowest = Math.max(...phones.map(({slowness}) => slowness))
  await time.pass(Math.max(2 * slowest, oneOf([2000, 12_000, 60_000])))
}

const {warn, error} = console
afterEach(() => {
  vi.unstubAllGlobals()
  Object.assign(console, {warn, error})
})

test(`every episode resumes where its user left off (SEED=${SEED})`, {timeout: 120_000}, async () => {
  Object.assign(console, {warn: () => undefined, error: () => undefined})
  for (const name of [0, 1, 2]) {
    const added = {name, texts: new Map(), files: emptyDisk(), isOnline: true, slowness: 50, user: oneOf(USERS), life: {isOver: false}} as unknown as Phone
    phones.push(added)
    await start(added)
  }
  let phone = oneOf(phones)
  for (let step = 0; step < Number(STEPS) && faults.length === 0; step++) {
    if (chance() < 0.5) {
      phone = oneOf(phones)
      await switchTo(phone)
    }
    await (chance() < 0.25 ? openAny : oneOf(steps))(phone)
    for (const id of Object.keys(heard)) if (phones.filter(each => isQueued(each, id)).length > 1) undecided[id] = heard[id]?.at(-1)?.listened ?? 0
  }

  // In the end everything is online, and both users sign in on every phone.
  server.isBroken = false
  for (const each of phones) {
    Object.assign(each, {isOnline: true, slowness: 50})
    on(each, each.attend)
  }
  await time.pass(600_000)
  for (const each of phones) for (const user of USERS) await changeUser(each, user)
  await time.pass(600_000)

  for (const id of Object.keys(heard)) {
    const second = ((server.progress[id] ?? 0) / 100) * LENGTH
    if (!isUndecided(id) && !isPlace(id, second)) faults.push(`the server has ${id} at ${second}, not at ${heard[id]?.at(-1)?.place}`)
  }
  if (faults.length > 0) process.stdout.write(`${story.slice(-60).join('\n')}\n`)
  expect(faults).toEqual([])
})
