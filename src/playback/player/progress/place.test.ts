import {afterEach, expect, test, vi} from 'vitest'
import {emptyDisk} from '#/testing/fakeDisk'
import {fakeServer} from '#/testing/fakeWorld'
import {getLife, type Life, live, virtualTime} from '#/testing/virtualTime'

// Randomized test: two users with three phones over several days, with network failures and wrong clocks. Each episode must resume where its
// user left off, and in the end the server must have that position.
//
// A user is where they last played for ten seconds, or what they chose. A skip is relative to that, wherever the phone stood. What a phone does
// meanwhile has no influence.

// Fixed seeds, so that a check never fails by chance. After a change to playback, try others: SEEDS=1-100 npx vitest run --project unit place
const {SEEDS = '1-4', STEPS = '2000'} = process.env
const USERS = ['ann', 'ben'] as const
const EPISODES = ['a', 'b', 'c'] as const
const LENGTH = 1800
/** Seconds of playback between two records of the user's position. */
const CHUNK = 5
/** Positions are saved about every 30 seconds. A phone that is switched off loses what was played since the last save. */
const UNSAVED = 45
/** Playing for less than this, in seconds, does not make an old position the newest one. */
const PASSING = 10
/** Skips are much longer than the tolerance, so that one that is lost or counted twice is noticed. */
const SKIPS = {audioplayer_jump_ahead_seconds: 240, audioplayer_skip_back_seconds: 120}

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
let chance = createRandom(0)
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
    ...(await import('#/data/store/slices/config')),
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
    ...(await import('./position')),
    ...(await import('./recentEpisode')),
    ...(await import('./place')),
  }
}
type Application = Awaited<ReturnType<typeof loadApplication>>

type Phone = {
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
  /** Seconds played in one go, without a seek. */
  played: number
  /** Episodes whose latest progress another phone had not sent when playback started, so that this one could not know it. */
  unsent: string[]
}

let server: ReturnType<typeof fakeServer>
let time: ReturnType<typeof virtualTime>
let phones: Phone[] = []
const phoneOfLife = () => getLife<Phone['life']>()?.phone
const on = <Result>(phone: Phone, work: () => Result) => live(phone.life, work)

function startWorld() {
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
}

/** Restarts the app: running work stops, stored data stays. */
async function start(phone: Phone) {
  phone.life.isOver = true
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
  Object.assign(phone, {user, played: 0})
  await welcome(phone)
}

const current = ({player}: Phone) => player.getState().audioPlayer.currentEpisode?.id
const isReady = ({player}: Phone) => player.getState().audioPlayer.playheadStartPosition != null
const canReachServer = (phone: Phone) => phone.isOnline && !phone.isHanging && !server.isBroken
const isQuick = (phone: Phone) => canReachServer(phone) && phone.slowness <= 1000

// ---- Where the users are

type UserPosition = {
  /** The latest positions, newest last, with the seconds played by then. Only the last save counts if the phone is switched off. */
  path: {second: number; played: number}[]
  /** Also right: the user has gone on from an old position on a phone that could not know a newer one. */
  others: number[]
}
/** By user and episode, such as "ann-a". */
let positions: Record<string, UserPosition> = {}
/**
 * Episodes played on two phones that could not reach the server. It dates progress by arrival, so it cannot know which was the latest. The
 * order is decided again once the episode has been played for this many seconds and a phone has saved it.
 */
let undecided: Record<string, number> = {}
let faults: string[] = []
let story: string[] = []
const log = (phone: Phone, event: string) => story.push(`${new Date().toISOString().slice(5, 19)} phone ${phone.name} ${phone.user} ${event}`)

const idOf = (phone: Phone) => `${phone.user}-${current(phone)}`
const latest = (id: string) => positions[id]?.path.at(-1) ?? {second: 0, played: 0}
const isQueued = (phone: Phone, id: string) => {
  const [user, episode] = id.split('-') as [string, string]
  return episode in JSON.parse(phone.texts.get(`listeningHistoryQueue${user}`) ?? '{}')
}
const isQueuedElsewhere = (phone: Phone, id: string) => phones.some(other => other !== phone && isQueued(other, id))
const isUndecided = (id: string) => latest(id).played <= (undecided[id] ?? Number.NEGATIVE_INFINITY) + UNSAVED
/** Call before the user does something with the phone. */
const startSession = (phone: Phone) => {
  if (!phone.player.element.isPlaying) phone.unsent = Object.keys(positions).filter(id => isQueuedElsewhere(phone, id))
}

type Move = {
  id?: string
  /** Seconds played to get there. */
  played?: number
  others?: number[]
  /** A drag, or a skip with a good network: saved at once, so no earlier position is right any more. */
  isChosen?: boolean
}
function moveUser(phone: Phone, second: number, {id = idOf(phone), played = 0, others = [], isChosen = false}: Move = {}) {
  const total = latest(id).played + played
  const path = isChosen ? [] : (positions[id]?.path ?? []).filter(each => each.played >= total - UNSAVED)
  positions[id] = {path: [...path, {second, played: total}], others}
  if (isQueuedElsewhere(phone, id) && (isUndecided(id) || !canReachServer(phone))) undecided[id] = total
}

/** Call when playback is paused or another episode is opened: the position is saved then, so no earlier one is right any more. */
function settle(phone: Phone) {
  const position = positions[idOf(phone)]
  if (position?.path.at(-1)?.second === phone.player.element.position) position.path = position.path.slice(-1)
}

/** A finished episode starts over, unless it is still at its end. */
const isNear = (place: number, second: number) =>
  place >= 0.95 * LENGTH && (second <= PASSING + CHUNK || second >= 0.95 * LENGTH) ? true : Math.abs(place - second) <= 2 * CHUNK + PASSING

const nowhere: UserPosition = {path: [{second: 0, played: 0}], others: []}

const isPlace = (id: string, second: number) => {
  const {path, others} = positions[id] ?? nowhere
  return [...path.map(each => each.second), ...others].some(place => isNear(place, second))
}

/** Call some seconds after playback has started. */
function checkPlace(phone: Phone) {
  const id = idOf(phone)
  const {position} = phone.player.element
  log(phone, `resumes ${current(phone)} at ${position}`)
  if (!isQuick(phone) || isUndecided(id) || phone.unsent.includes(id) || isPlace(id, position)) return
  faults.push(`phone ${phone.name} resumes ${id} at ${position}, not at ${latest(id).second}`)
}

// ---- Playback

/** Five seconds have been played. */
function recordChunk(phone: Phone, from: number) {
  const id = idOf(phone)
  const {position} = phone.player.element
  phone.played += CHUNK
  const isNew = !positions[id] || !(id in server.progress)
  if (phone.played < PASSING && !isNew) return
  const isElsewhere = !isPlace(id, from)
  if (isElsewhere && canReachServer(phone) && !phone.unsent.includes(id) && !isUndecided(id)) {
    if (phone.played * 1000 < 30_000 + 4 * phone.slowness) return
    faults.push(`phone ${phone.name} plays ${id} at ${position}, although the user is at ${latest(id).second}`)
  }
  // A phone that has been offline for long cannot know better. With a network that hangs, the response may still come.
  const isSure = canReachServer(phone) || (!phone.isOnline && phone.played >= UNSAVED)
  const others = isSure ? [] : [...(positions[id]?.others ?? []), latest(id).second]
  moveUser(phone, position, {played: CHUNK, others})
}

async function listen(phone: Phone, seconds: number) {
  const {element, playTo, report} = phone.player
  let before = element.position
  for (let left = seconds; left > 0 && element.isPlaying; left -= CHUNK) {
    await time.pass(CHUNK * 1000)
    if (!element.isPlaying) break
    const from = element.position
    if (from !== before) {
      log(phone, `moves to ${from} in ${current(phone)}`)
      phone.played = 0
    }
    on(phone, () => playTo(Math.min(from + CHUNK, LENGTH)))
    recordChunk(phone, from)
    before = element.position
    if (element.position < LENGTH) continue
    moveUser(phone, LENGTH, {isChosen: true})
    element.isPlaying = false
    const ended = current(phone)
    startSession(phone)
    phone.played = 0
    void on(phone, () => report('playback-active-track-changed'))
    await time.pass(12_000)
    before = element.position
    if (current(phone) && current(phone) !== ended) checkPlace(phone)
  }
  if (current(phone)) log(phone, `played ${current(phone)} to ${element.position}`)
}

// ---- A step

const media = (phone: Phone) => on(phone, () => phone.player.dispatch(phone.app.media()))

async function openAny(phone: Phone) {
  const episodeID = oneOf(EPISODES)
  const isCuratedMix = chance() < 0.2
  startSession(phone)
  const before = current(phone)
  if (before && before !== episodeID) settle(phone)
  const playedAlready = before === episodeID && phone.player.element.isPlaying
  void on(phone, () => phone.player.dispatch(phone.app.navigateToPlayerWithEpisodeId({episodeID, ...(isCuratedMix && {isCuratedMix, curatedMixId: 'm'})})))
  await time.pass(12_000)
  if (current(phone) !== before || phone.played >= PASSING) phone.played = 0
  if (current(phone) === episodeID && !playedAlready) checkPlace(phone)
  await listen(phone, oneOf([0, CHUNK, 100, 100]))
}

/** With the play button, the lock screen or headphones. */
async function resume(phone: Phone) {
  if (!current(phone) || !isReady(phone)) return
  startSession(phone)
  const {isPlaying} = phone.player.element
  void on(phone, () => (chance() < 0.5 ? media(phone).play() : phone.app.PlayerControl.play()))
  const isBrief = chance() < 0.4
  await time.pass(isBrief ? upTo(1500) : 3000)
  if (isBrief) return void on(phone, () => media(phone).pause())
  if (!isPlaying) {
    // Several short plays in a row count like a long one.
    if (phone.played >= PASSING) phone.played = 0
    checkPlace(phone)
  }
  await listen(phone, upTo(300))
}

/** While playing or paused, on a phone that may stand anywhere in the episode. */
async function skip(phone: Phone) {
  if (!current(phone) || !isReady(phone)) return
  const id = idOf(phone)
  const {position} = phone.player.element
  const isForward = chance() < 0.5
  const seconds = isForward ? SKIPS.audioplayer_jump_ahead_seconds : -SKIPS.audioplayer_skip_back_seconds
  startSession(phone)
  const isCertain = !isUndecided(id) && !phone.unsent.includes(id)
  // Any of the latest positions may be the one that was saved.
  const {path, others} = positions[id] ?? nowhere
  const starts = [...path.map(({second}) => second), ...others, ...(isCertain ? [] : [position])]
  // At its ends an episode leaves no room for a whole skip.
  if ([position, ...starts].some(from => from + seconds < 0 || from + seconds > 0.9 * LENGTH || from > 0.9 * LENGTH)) return
  on(phone, () => media(phone)[isForward ? 'skipForward' : 'skipBackward']())
  await time.pass(12_000)
  phone.played = 0
  const targets = starts.map(start => start + seconds)
  // Another episode may have finished loading meanwhile.
  const reached = idOf(phone) === id ? phone.player.element.position : position + seconds
  log(phone, `skips ${seconds} from ${position} to ${reached} in ${id}`)
  if (idOf(phone) === id && isCertain && isQuick(phone)) {
    if (!targets.some(target => isNear(target, reached))) faults.push(`phone ${phone.name} skips ${seconds} in ${id} to ${reached}, not to ${targets.at(-1)}`)
    moveUser(phone, reached, {id, isChosen: true})
  } else moveUser(phone, reached, {id, others: [...targets, ...(isPlace(id, position) ? [] : starts)]})
  await listen(phone, upTo(20))
}

async function drag(phone: Phone) {
  if (!current(phone) || !isReady(phone)) return
  const to = oneOf([0, upTo(LENGTH - 100), LENGTH - 40])
  // Another episode may finish loading meanwhile.
  const id = idOf(phone)
  on(phone, () => media(phone).seek(to))
  await time.pass(upTo(1500))
  phone.played = PASSING
  moveUser(phone, to, {id, isChosen: true})
  log(phone, `goes to ${to} in ${id}`)
  await listen(phone, upTo(20))
}

/** Happens after a broken stream, or a switch to video or another tier; the user must not notice. */
async function reload(phone: Phone) {
  const episode = current(phone)
  if (!episode || !isReady(phone) || !canReachServer(phone)) return
  const {position} = phone.player.element
  const id = idOf(phone)
  const wasThere = latest(id).second === position && positions[id]?.others.length === 0 && !isUndecided(id)
  void on(phone, () => phone.player.dispatch(phone.app.reloadEpisode({isFetchedAgain: chance() < 0.5})))
  await time.pass(12_000)
  log(phone, `reloads ${episode} at ${phone.player.element.position}`)
  if (wasThere && current(phone) === episode && phone.player.element.position !== position)
    faults.push(`phone ${phone.name} reloads ${episode} at ${phone.player.element.position}, not at ${position}`)
}

async function mark(phone: Phone) {
  const episode = oneOf(server.episodes)
  const isPlayed = chance() < 0.5
  const wasLoaded = current(phone) === episode.id
  await Promise.all([on(phone, () => phone.player.dispatch(phone.app.markAsPlayed(episode, isPlayed))), time.pass(12_000)])
  moveUser(phone, isPlayed ? LENGTH : 0, {id: `${phone.user}-${episode.id}`, isChosen: true})
  if (wasLoaded) phone.played = isPlayed ? 0 : PASSING
  log(phone, `marks ${episode.id} as ${isPlayed ? 'played' : 'unplayed'}`)
}

const HOUR = 3_600_000
const steps: ((phone: Phone) => unknown)[] = [
  resume,
  resume,
  skip,
  drag,
  async phone => {
    if (!current(phone)) return
    on(phone, () => media(phone).pause())
    await time.pass(100)
    settle(phone)
  },
  () => time.pass(upTo(600_000)),
  reload,
  phone => (chance() < 0.3 ? mark(phone) : undefined),
  phone => {
    phone.isInPocket = !phone.isInPocket
    on(phone, phone.attend)
  },
  phone => {
    phone.isOnline = !phone.isOnline || chance() < 0.6
    phone.isHanging = chance() < 0.2
    phone.slowness = oneOf([50, 300, 300, 4000])
    log(phone, phone.isOnline ? `is online, ${phone.isHanging ? 'hanging' : `${phone.slowness} ms`}` : 'is offline')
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
    if (other.user !== phone.user || other === phone || !other.player.element.isPlaying) continue
    void on(other, () => media(other).pause())
    settle(other)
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

const [firstSeed = 0, lastSeed = firstSeed] = SEEDS.split('-').map(Number)
const seeds = Array.from({length: lastSeed - firstSeed + 1}, (_, index) => firstSeed + index)

test.each(seeds)('every episode resumes where its user left off (seed %i)', {timeout: 120_000}, async seed => {
  Object.assign(console, {warn: () => undefined, error: () => undefined})
  chance = createRandom(seed)
  phones = []
  positions = {}
  undecided = {}
  faults = []
  story = []
  startWorld()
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
    for (const id of Object.keys(positions)) if (phones.filter(each => isQueued(each, id)).length > 1) undecided[id] = latest(id).played
  }

  // In the end everything is online, and both users sign in on every phone.
  if (faults.length === 0) {
    server.isBroken = false
    for (const each of phones) {
      Object.assign(each, {isOnline: true, isHanging: false, slowness: 50})
      on(each, each.attend)
    }
    await time.pass(600_000)
    for (const each of phones) for (const user of USERS) await changeUser(each, user)
    await time.pass(600_000)
    for (const id of Object.keys(positions)) {
      const second = ((server.progress[id] ?? 0) / 100) * LENGTH
      if (!isUndecided(id) && !isPlace(id, second)) faults.push(`the server has ${id} at ${second}, not at ${latest(id).second}`)
    }
  }
  if (faults.length > 0) process.stdout.write(`${story.slice(-60).join('\n')}\n`)
  expect(faults).toEqual([])
})
