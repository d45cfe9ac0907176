import {afterEach, expect, test, vi} from 'vitest'
import {emptyDisk} from '#/testing/fakeDisk'
import {fakeServer} from '#/testing/fakeWorld'
import {getLife, type Life, live, virtualTime} from '#/testing/virtualTime'

// Two listeners with three phones, for some days. Whatever they do, and whatever becomes of the network, each of them finds an episode
// where they left it, and in the end the server knows that place. SEED=<number> repeats a run.

const {SEED = String(Date.now() % 1_000_000), STEPS = '2000'} = process.env
const LISTENERS = ['ann', 'ben'] as const
const EPISODES = ['a', 'b', 'c'] as const
const LENGTH = 1800
/** The listener's place is noted this often, in seconds. */
const CHUNK = 5
/** Saves are half a minute apart, give or take a tick. A phone that is switched off loses what was heard since the last one. */
const UNSAVED = 45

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
    ...(await import('#/platform/keyValue/keyValue')),
    ...(await import('#/platform/timer/timer')),
    ...(await import('#/data/session/forgetListener')),
    ...(await import('#/data/store/slices/netInfo')),
    ...(await import('#/playback/downloads/commands')),
    ...(await import('../entry')),
    ...(await import('../loading')),
    ...(await import('../media')),
    ...(await import('../queue')),
    ...(await import('./historyQueue')),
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
  /** Milliseconds that a request or an answer may take. */
  slowness: number
  listener: string
  life: Life & {phone?: Phone}
  app: Application
  player: ReturnType<Application['fakePlayer']>
  attend: () => void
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
  const response = url.startsWith('https://host.example/') ? new Response('sound') : await answer(url, request)
  await travel()
  checkNetwork()
  return response
})

const phones: Phone[] = []
const on = <Result>(phone: Phone, work: () => Result) => live(phone.life, work)

/** Whatever ran before is gone; what was written stays. */
async function start(phone: Phone) {
  phone.life.isOver = true
  const life = {isOver: false, phone}
  phone.life = life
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
    // As the player's manager does while the application is in front.
    let stopSending = () => {}
    phone.attend = () => {
      stopSending()
      phone.player.dispatch(app.setIsConnectedAndInternetReachable({isConnectedAndInternetReachable: phone.isOnline}))
      stopSending = phone.isOnline ? app.keepSendingHistory() : () => {}
      void phone.player.dispatch(app.catchUpWithOtherDevices())
      void phone.player.dispatch(app.repairQueue())
    }
    setInterval(() => void phone.player.dispatch(app.catchUpWithOtherDevices()), 300_000)
  })
  await welcome(phone)
}

/** The listener is signed in, and the application opens. */
async function welcome(phone: Phone) {
  const {app, player, listener} = phone
  await on(phone, async () => {
    await app.signIn(listener)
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

async function changeListener(phone: Phone, listener: string) {
  const leaving = on(phone, () => phone.player.dispatch(phone.app.forgetListener(async () => undefined)))
  await time.pass(10_000)
  await leaving
  phone.listener = listener
  await welcome(phone)
}

// ---- What they hear

/** The listener's latest places in each episode, and how much of it they had heard by then, in seconds. */
const heard: Record<string, {place: number; listened: number}[]> = {}
/**
 * Heard on two phones that could not tell the server: it dates each by its arrival, so nobody can say later which was the last. What is
 * heard of the episode after this many seconds decides, once a phone has saved it.
 */
const undecided: Record<string, number> = {}
const faults: string[] = []
const story: string[] = []
const tell = (phone: Phone, event: string) => story.push(`${new Date().toISOString().slice(5, 19)} phone ${phone.name} ${phone.listener} ${event}`)

const current = ({player}: Phone) => player.getState().audioPlayer.currentEpisode?.id
const canTell = (phone: Phone) => phone.isOnline && !server.isBroken
const waits = (phone: Phone, id: string) => {
  const [listener, episode] = id.split('-') as [string, string]
  return episode in JSON.parse(phone.texts.get(`listeningHistoryQueue${listener}`) ?? '{}')
}
const waitsElsewhere = (phone: Phone, id: string) => phones.some(other => other !== phone && waits(other, id))
const isUndecided = (id: string) => (heard[id]?.at(-1)?.listened ?? 0) <= (undecided[id] ?? Number.NEGATIVE_INFINITY) + UNSAVED
const findUntold = (phone: Phone) => Object.keys(heard).filter(id => waitsElsewhere(phone, id))

function note(phone: Phone, seconds = 0) {
  const id = `${phone.listener}-${current(phone)}`
  const former = heard[id] ?? []
  const listened = (former.at(-1)?.listened ?? 0) + seconds
  heard[id] = [...former.filter(each => each.listened >= listened - UNSAVED), {place: phone.player.element.position, listened}]
  if (waitsElsewhere(phone, id) && (isUndecided(id) || !canTell(phone))) undecided[id] = listened
}

/** Whether the listener was there since the save before last. A finished episode starts over. */
function isPlace(id: string, second: number): boolean {
  return (heard[id] ?? [{place: 0}]).some(({place}) => (place >= 0.95 * LENGTH ? second === 0 || second === LENGTH : Math.abs(place - second) <= 2 * CHUNK))
}

/** An episode has just been opened, or has followed by itself. `untold` are those that another phone could not tell of by then. */
function checkStart(phone: Phone, untold: string[]) {
  const id = `${phone.listener}-${current(phone)}`
  const {position} = phone.player.element
  tell(phone, `finds ${current(phone)} at ${position}`)
  if (!canTell(phone) || phone.slowness > 1000 || isUndecided(id) || untold.includes(id) || isPlace(id, position)) return
  faults.push(`phone ${phone.name} takes ${id} up at ${position}, not at ${heard[id]?.at(-1)?.place}`)
}

async function listen(phone: Phone, seconds: number) {
  const {element, hearTo, report} = phone.player
  if (element.isPlaying) note(phone) // also when it is paused at once
  for (let left = seconds; left > 0 && element.isPlaying; left -= CHUNK) {
    await time.pass(CHUNK * 1000)
    if (!element.isPlaying) break
    on(phone, () => hearTo(Math.min(element.position + CHUNK, LENGTH)))
    note(phone, CHUNK)
    if (element.position < LENGTH) continue
    element.isPlaying = false
    const ended = current(phone)
    const untold = findUntold(phone)
    void on(phone, () => report('playback-active-track-changed'))
    await time.pass(12_000)
    if (current(phone) && current(phone) !== ended) checkStart(phone, untold)
    if (element.isPlaying) note(phone)
  }
  if (current(phone)) tell(phone, `heard ${current(phone)} to ${element.position}`)
}

// ---- A step

const media = (phone: Phone) => on(phone, () => phone.player.dispatch(phone.app.media()))

async function openAny(phone: Phone) {
  const episodeID = oneOf(EPISODES)
  const isOther = current(phone) !== episodeID
  const untold = findUntold(phone)
  void on(phone, () => phone.player.dispatch(phone.app.navigateToPlayerWithEpisodeId({episodeID})))
  await time.pass(12_000)
  if (current(phone) === episodeID && isOther) checkStart(phone, untold)
  await listen(phone, upTo(100))
}

const steps: ((phone: Phone) => Promise<unknown> | undefined)[] = [
  async phone => {
    if (!current(phone)) return
    void on(phone, () => media(phone).play())
    await time.pass(3000)
    await listen(phone, upTo(300))
  },
  async phone => {
    if (!current(phone) || phone.player.getState().audioPlayer.playheadStartPosition == null) return
    on(phone, () => media(phone).seek(oneOf([0, upTo(LENGTH - 100), LENGTH - 40])))
    await time.pass(1)
    note(phone)
    tell(phone, `goes to ${phone.player.element.position} in ${current(phone)}`)
    await listen(phone, upTo(20))
  },
  async phone => current(phone) && on(phone, () => media(phone).pause()),
  () => time.pass(upTo(600_000)),
  async phone => {
    phone.isOnline = !phone.isOnline || chance() < 0.6
    phone.slowness = oneOf([50, 300, 300, 4000])
    tell(phone, phone.isOnline ? `is online, ${phone.slowness} ms` : 'is offline')
    on(phone, phone.attend)
  },
  async phone => {
    server.isBroken = !server.isBroken && chance() < 0.2
    tell(phone, `server ${server.isBroken ? 'out of order' : 'well'}`)
  },
  async phone => {
    if (chance() < 0.7) return
    tell(phone, 'starts again')
    await start(phone)
  },
  async phone => {
    if (chance() < 0.7 || !canTell(phone)) return
    await changeListener(phone, oneOf(LISTENERS))
    tell(phone, 'is signed in')
  },
]

/** A listener has one pair of ears, and needs a moment to change phones. */
async function takeUp(phone: Phone) {
  for (const other of phones) {
    if (other.listener === phone.listener && other !== phone && other.player.element.isPlaying) void on(other, () => media(other).pause())
  }
  await time.pass(12_000)
}

const {warn, error} = console
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  Object.assign(console, {warn, error})
})

test(`nobody loses their place (SEED=${SEED})`, {timeout: 120_000}, async () => {
  Object.assign(console, {warn: () => undefined, error: () => undefined})
  for (const name of [0, 1, 2]) {
    const added = {
      name,
      texts: new Map(),
      files: emptyDisk(),
      isOnline: true,
      slowness: 50,
      listener: oneOf(LISTENERS),
      life: {isOver: false},
    } as unknown as Phone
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
  for (const each of phones) for (const listener of LISTENERS) await changeListener(each, listener)
  await time.pass(600_000)

  for (const id of Object.keys(heard)) {
    const second = ((server.progress[id] ?? 0) / 100) * LENGTH
    if (!isUndecided(id) && !isPlace(id, second)) faults.push(`the server has ${id} at ${second}, not at ${heard[id]?.at(-1)?.place}`)
  }
  if (faults.length > 0) process.stdout.write(`${story.slice(-60).join('\n')}\n`)
  expect(faults).toEqual([])
})
