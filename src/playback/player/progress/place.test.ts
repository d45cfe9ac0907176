import {afterEach, expect, test, vi} from 'vitest'
import {emptyDisk} from '#/testing/fakeDisk'
import {fakeServer} from '#/testing/fakeWorld'
import {getLife, type Life, live, virtualTime} from '#/testing/virtualTime'

// Two users with three phones, for some days. Whatever they do, and whatever becomes of the network and of the phones' clocks, each of them
// finds an episode where they left it, and in the end the server knows that place. SEED=<number> repeats a run.

const {SEED = String(Date.now() % 1_000_000), STEPS = '2000'} = process.env
const USERS = ['ann', 'ben'] as const
const EPISODES = ['a', 'b', 'c'] as const
const LENGTH = 1800
/** The user's place is noted this often, in seconds. */
const CHUNK = 5
/** Saves are half a minute apart, give or take a tick. A phone that is switched off loses what was heard since the last one. */
const UNSAVED = 45
/** Less than this, in seconds, does not make an old place the newest one. */
const PASSING = 10

/** Numbers from 0 to 1, the same ones for the same seed. */
function createChance(seed: number) {
  let state = seed
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
}
const chance = createChance(Number(SEED))
const upTo = (end: number) => Math.floor(chance() * end)
const oneOf = <Item>(items: readonly Item[]): Item => items[upTo(items.length)] as Item

// ---- Phones

/** The modules of the application as a phone loads them when it starts. */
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
  /** Milliseconds that a request or an answer may take. */
  slowness: number
  user: string
  life: Life & {phone?: Phone}
  app: Application
  player: ReturnType<Application['fakePlayer']>
  attend: () => void
  /** Heard of the loaded episode in passing, in seconds. */
  passing: number
}

const server = fakeServer()
for (const episode of server.episodes) {
  const media = [{url: {url: `https://host.example/${episode.id}.mp3`}}]
  Object.assign(episode, {media, mediaPlus: media})
}
const answer = globalThis.fetch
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
  // The server has a clock of its own.
  const response = await live({isOver: false}, async () => {
    const found = url.startsWith('https://host.example/') ? new Response('sound') : await answer(url, request)
    found.headers.set('Date', new Date().toUTCString())
    return found
  })
  await travel()
  checkNetwork()
  return response
})

const phones: Phone[] = []
const on = <Result>(phone: Phone, work: () => Result) => live(phone.life, work)

/** Whatever ran before is gone; what was written stays. */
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
    // Once in ten seconds is often enough to look whether a save is due.
    const {setInterval: repeat} = app.timer
    Object.assign(app.timer, {setInterval: (tick: () => void, ms: number) => repeat(tick, 10 * ms)})
    phone.player = app.fakePlayer()
    // As the player's manager does: what was heard is sent while there is a network, the other devices are asked about only in front.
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

/** The user is signed in, and the application opens. */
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

// ---- What they hear

/** The user's latest places in each episode, and how much of it they had heard by then, in seconds. */
const heard: Record<string, {place: number; listened: number}[]> = {}
/**
 * Heard on two phones that could not tell the server: it dates each by its arrival, so nobody can say later which was the last. What is
 * heard of the episode after this many seconds decides, once a phone has saved it.
 */
const undecided: Record<string, number> = {}
const faults: string[] = []
const story: string[] = []
const tell = (phone: Phone, event: string) => story.push(`${new Date().toISOString().slice(5, 19)} phone ${phone.name} ${phone.user} ${event}`)

const current = ({player}: Phone) => player.getState().audioPlayer.currentEpisode?.id
const isTakenUp = ({player}: Phone) => player.getState().audioPlayer.playheadStartPosition != null
const canTell = (phone: Phone) => phone.isOnline && !server.isBroken
const waits = (phone: Phone, id: string) => {
  const [user, episode] = id.split('-') as [string, string]
  return episode in JSON.parse(phone.texts.get(`listeningHistoryQueue${user}`) ?? '{}')
}
const waitsElsewhere = (phone: Phone, id: string) => phones.some(other => other !== phone && waits(other, id))
const isUndecided = (id: string) => (heard[id]?.at(-1)?.listened ?? 0) <= (undecided[id] ?? Number.NEGATIVE_INFINITY) + UNSAVED
const findUntold = (phone: Phone) => Object.keys(heard).filter(id => waitsElsewhere(phone, id))

/** The user is there now: they chose the place, or have heard enough. */
function note(phone: Phone, seconds = 0) {
  const id = `${phone.user}-${current(phone)}`
  const former = heard[id] ?? []
  const listened = (former.at(-1)?.listened ?? 0) + seconds
  heard[id] = [...former.filter(each => each.listened >= listened - UNSAVED), {place: phone.player.element.position, listened}]
  if (waitsElsewhere(phone, id) && (isUndecided(id) || !canTell(phone))) undecided[id] = listened
}

/** Heard in passing, this changes nothing for the other devices, unless it is the first that the server hears of the episode. */
function noteChunk(phone: Phone) {
  const id = `${phone.user}-${current(phone)}`
  phone.passing += CHUNK
  if (phone.passing >= PASSING || !heard[id] || !(id in server.progress)) note(phone, CHUNK)
}

/** Whether the user was there since the save before last. A finished episode starts over, unless it still stands at its end. */
function isPlace(id: string, second: number): boolean {
  return (heard[id] ?? [{place: 0}]).some(({place}) =>
    place >= 0.95 * LENGTH && (second <= PASSING + CHUNK || second >= 0.95 * LENGTH) ? true : Math.abs(place - second) <= 2 * CHUNK + PASSING,
  )
}

/** Sound has begun. `untold` are the episodes that another phone could not tell of by then. */
function checkPlace(phone: Phone, untold: string[]) {
  const id = `${phone.user}-${current(phone)}`
  const {position} = phone.player.element
  tell(phone, `finds ${current(phone)} at ${position}`)
  if (!canTell(phone) || phone.slowness > 1000 || isUndecided(id) || untold.includes(id) || isPlace(id, position)) return
  faults.push(`phone ${phone.name} takes ${id} up at ${position}, not at ${heard[id]?.at(-1)?.place}`)
}

async function listen(phone: Phone, seconds: number) {
  const {element, hearTo, report} = phone.player
  for (let left = seconds; left > 0 && element.isPlaying; left -= CHUNK) {
    await time.pass(CHUNK * 1000)
    if (!element.isPlaying) break
    on(phone, () => hearTo(Math.min(element.position + CHUNK, LENGTH)))
    noteChunk(phone)
    if (element.position < LENGTH) continue
    note(phone)
    element.isPlaying = false
    const ended = current(phone)
    const untold = findUntold(phone)
    phone.passing = 0
    void on(phone, () => report('playback-active-track-changed'))
    await time.pass(12_000)
    if (current(phone) && current(phone) !== ended) checkPlace(phone, untold)
  }
  if (current(phone)) tell(phone, `heard ${current(phone)} to ${element.position}`)
}

// ---- A step

const media = (phone: Phone) => on(phone, () => phone.player.dispatch(phone.app.media()))

async function openAny(phone: Phone) {
  const episodeID = oneOf(EPISODES)
  const isCuratedMix = chance() < 0.2
  const untold = findUntold(phone)
  const playedAlready = current(phone) === episodeID && phone.player.element.isPlaying
  if (current(phone) !== episodeID) phone.passing = 0
  void on(phone, () => phone.player.dispatch(phone.app.navigateToPlayerWithEpisodeId({episodeID, ...(isCuratedMix && {isCuratedMix, curatedMixId: 'm'})})))
  await time.pass(12_000)
  if (current(phone) === episodeID && !playedAlready) checkPlace(phone, untold)
  await listen(phone, oneOf([0, CHUNK, 100, 100]))
}

/** With the button, on the lock screen or with headphones. */
async function playOn(phone: Phone) {
  if (!current(phone) || !isTakenUp(phone)) return
  const untold = findUntold(phone)
  const {isPlaying} = phone.player.element
  void on(phone, () => (chance() < 0.5 ? media(phone).play() : phone.app.PlayerControl.play()))
  const isInPassing = chance() < 0.4
  await time.pass(isInPassing ? upTo(1500) : 3000)
  if (isInPassing) return void on(phone, () => media(phone).pause())
  if (!isPlaying) checkPlace(phone, untold)
  await listen(phone, upTo(300))
}

async function choosePlace(phone: Phone) {
  if (!current(phone) || !isTakenUp(phone)) return
  const {seek, skipForward, skipBackward} = media(phone)
  const to = oneOf([0, upTo(LENGTH - 100), LENGTH - 40])
  on(phone, oneOf([() => seek(to), () => seek(to), () => skipForward(), () => skipBackward()]))
  await time.pass(1)
  phone.passing = PASSING
  note(phone)
  tell(phone, `goes to ${phone.player.element.position} in ${current(phone)}`)
  await listen(phone, upTo(20))
}

/** A broken stream, the film instead of the sound, another tier: nobody notices. */
async function reload(phone: Phone) {
  const episode = current(phone)
  if (!episode || !isTakenUp(phone) || !phone.isOnline || server.isBroken) return
  const {position} = phone.player.element
  const id = `${phone.user}-${episode}`
  const isNewest = heard[id]?.at(-1)?.place === position && !isUndecided(id)
  void on(phone, () => phone.player.dispatch(phone.app.reloadEpisode({isFetchedAgain: chance() < 0.5})))
  await time.pass(12_000)
  tell(phone, `has ${episode} loaded again at ${phone.player.element.position}`)
  if (isNewest && current(phone) === episode && phone.player.element.position !== position)
    faults.push(`phone ${phone.name} loads ${episode} again at ${phone.player.element.position}, not at ${position}`)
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
  if (waitsElsewhere(phone, id) && (isUndecided(id) || !canTell(phone))) undecided[id] = listened
  tell(phone, `marks ${episode.id} as ${isPlayed ? 'played' : 'unplayed'}`)
}

const HOUR = 3_600_000
const steps: ((phone: Phone) => unknown)[] = [
  playOn,
  playOn,
  choosePlace,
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
    tell(phone, phone.isOnline ? `is online, ${phone.slowness} ms` : 'is offline')
    on(phone, phone.attend)
  },
  phone => {
    server.isBroken = !server.isBroken && chance() < 0.2
    tell(phone, `server ${server.isBroken ? 'out of order' : 'well'}`)
  },
  async phone => {
    // Without a network nothing tells a phone that its clock was set.
    if (chance() < 0.7 || !canTell(phone)) return
    phone.life.clockAheadMs = oneOf([0, 0, HOUR, -HOUR, 24 * HOUR, -24 * HOUR])
    tell(phone, `has a clock that is ${phone.life.clockAheadMs / HOUR} hours ahead`)
    await Promise.all([on(phone, () => phone.app.getListeningHistoryByEpisodeMinimal({episodeID: 'a'})), time.pass(12_000)])
  },
  async phone => {
    if (chance() < 0.7) return
    tell(phone, 'starts again')
    await start(phone)
  },
  async phone => {
    if (chance() < 0.7 || !canTell(phone)) return
    await changeUser(phone, oneOf(USERS))
    tell(phone, 'is signed in')
    await takeUp(phone)
  },
]

/** A user has one pair of ears. */
async function takeUp(phone: Phone) {
  for (const other of phones) {
    if (other.user === phone.user && other !== phone && other.player.element.isPlaying) void on(other, () => media(other).pause())
  }
  await time.pass(oneOf([2000, 12_000, 60_000]))
}

const {warn, error} = console
afterEach(() => {
  vi.unstubAllGlobals()
  Object.assign(console, {warn, error})
})

test(`nobody loses their place (SEED=${SEED})`, {timeout: 120_000}, async () => {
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
      await takeUp(phone)
    }
    await (chance() < 0.25 ? openAny : oneOf(steps))(phone)
    for (const id of Object.keys(heard)) if (phones.filter(each => waits(each, id)).length > 1) undecided[id] = heard[id]?.at(-1)?.listened ?? 0
  }

  // Everything is online again, and everybody comes back to every phone.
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
