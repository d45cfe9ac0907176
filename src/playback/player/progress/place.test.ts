import {afterEach, expect, test, vi} from 'vitest'
import type {Episode} from '#/data/content/records'
import {
  canReachServer,
  chance,
  changeUser,
  connect,
  current,
  EPISODES,
  isQuick,
  isReady,
  on,
  oneOf,
  type Phone,
  phones,
  receiver,
  SKIPS,
  SUSPENDED,
  server,
  sound,
  start,
  startWorld,
  time,
  USERS,
  upTo,
} from '#/testing/phones'

// Randomized test: two users with three phones and a cast receiver over several days, with network failures and wrong clocks. Each episode must
// resume where its user left off, and in the end the server must have that position. The phones are in src/testing/phones.ts.
//
// A user is where they last played for ten seconds, or what they chose. A skip is relative to that, wherever the phone stood. What a phone does
// meanwhile has no influence.

// Fixed seeds, so that a check never fails by chance. After a change to playback, try others: SEEDS=1-100 npx vitest run --project unit place
const {SEEDS = '1-4', STEPS = '2000'} = process.env
const LENGTH = 1800
/** Seconds of playback between two records of the user's position. */
const CHUNK = 5
/** Positions are saved about every 30 seconds. A phone that is switched off loses what was played since the last save. */
const UNSAVED = 45
/** Playing for less than this, in seconds, does not make an old position the newest one. */
const PASSING = 10
/** If two phones save the same percentage within this time, such as 0 or 100, the first one takes the other's for its own. */
const SAME_SAVE_MS = 30_000

// ---- Where the users are

type UserPosition = {
  /** The latest positions, newest last, with the seconds played by then. Only the last save counts if the phone is switched off. */
  path: {second: number; played: number}[]
  /** Also right: the user has gone on from an old position on a phone that could not know a newer one. */
  others: number[]
  /** The phone that has saved the position. No other can know whether it came from a receiver. */
  phone?: Phone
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
const log = (phone: Phone, event: string) =>
  story.push(
    `${new Date().toISOString().slice(5, 19)} phone ${phone.name} ${phone.user}${phone.disconnect ? ' (casting)' : ''} ${event} [${receiver.has.user} ${receiver.has.episode} ${receiver.has.state} ${Math.round(receiver.has.position)}]`,
  )

const idOf = (phone: Phone) => `${phone.user}-${current(phone)}`
const latest = (id: string) => positions[id]?.path.at(-1) ?? {second: 0, played: 0}
const isQueued = (phone: Phone, id: string) => {
  const [user, episode] = id.split('-') as [string, string]
  return episode in JSON.parse(phone.texts.get(`listeningHistoryQueue${user}`) ?? '{}')
}
const isQueuedElsewhere = (phone: Phone, id: string) => phones.some(other => other !== phone && isQueued(other, id))
const isUndecided = (id: string) => latest(id).played <= (undecided[id] ?? Number.NEGATIVE_INFINITY) + UNSAVED
const findUnsent = (phone: Phone) => Object.keys(positions).filter(id => isQueuedElsewhere(phone, id))
/** Call before the user does something with the phone. */
async function startSession(phone: Phone) {
  if (!isHeard(phone)) phone.unsent = findUnsent(phone)
  if (phone.disconnect) takeReceiver(phone)
  else await leaveRoom(phone)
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
  positions[id] = {path: [...path, {second, played: total}], others, phone}
  // A network that hangs may still deliver a request.
  const isOnItsWay = phones.some(other => other !== phone && isQueued(other, id) && other.isOnline)
  if (isOnItsWay || (isQueuedElsewhere(phone, id) && (isUndecided(id) || !canReachServer(phone)))) undecided[id] = total
}

/** Call when playback is paused or another episode is opened: the position is saved then, so no earlier one is right any more. */
function settle(phone: Phone) {
  // The phone that has followed the receiver until now may have been switched off since the last save.
  if (phone.played === 0) return
  const position = positions[idOf(phone)]
  if (position?.path.at(-1)?.second === sound(phone).position) position.path = position.path.slice(-1)
}

/** A finished episode starts over, unless it is still at its end. Its last seconds may have been played too briefly to count. */
const isNear = (place: number, second: number) =>
  Math.abs(place - second) <= 2 * CHUNK + PASSING || (place >= 0.95 * LENGTH - PASSING && (second <= PASSING + 2 * CHUNK || second >= 0.95 * LENGTH))

const nowhere: UserPosition = {path: [{second: 0, played: 0}], others: []}

const isPlace = (id: string, second: number) => {
  const {path, others} = positions[id] ?? nowhere
  return [...path.map(each => each.second), ...others].some(place => isNear(place, second))
}

/** Call some seconds after playback has started. */
function checkPlace(phone: Phone) {
  const id = idOf(phone)
  const {position} = sound(phone)
  log(phone, `resumes ${current(phone)} at ${position}`)
  // A paused receiver may show another position until the user presses play.
  if (phone.disconnect && !sound(phone).isPlaying) return
  if (!areQuick(phone) || isUndecided(id) || phone.unsent.includes(id) || isPlace(id, position)) return
  faults.push(`phone ${phone.name} resumes ${id} at ${position}, not at ${latest(id).second}`)
}

// ---- Playback

/** Five seconds have been played. */
function recordChunk(phone: Phone, from: number) {
  const id = idOf(phone)
  const {position} = sound(phone)
  phone.played += CHUNK
  const isNew = !positions[id] || !(id in server.progress)
  const isElsewhere = !isPlace(id, from)
  if (phone.played < PASSING && !isNew) {
    // Several short plays may add up, also if this phone cannot know that another one has played in between.
    if (!isElsewhere || phone.unsent.includes(id)) positions[id]?.others.push(position)
    return
  }
  if (isElsewhere && (phone.disconnect ? areQuick(phone) : canReachServer(phone)) && !phone.unsent.includes(id) && !isUndecided(id)) {
    if (phone.played * 1000 < 30_000 + 4 * phone.slowness) return
    faults.push(`phone ${phone.name} plays ${id} at ${position}, although the user is at ${latest(id).second}`)
  }
  // A phone that has been offline for long cannot know better. With a network that hangs, the response may still come.
  // The first seconds that a user hears together with another one may not count yet.
  const isWaiting = phone.isOnline && phone.isHanging
  const isSure = !isWaiting && (phone.disconnect ? phone.played >= 2 * PASSING : canReachServer(phone) || (!phone.isOnline && phone.played >= UNSAVED))
  const others = isSure ? [] : [...(positions[id]?.others ?? []), latest(id).second]
  moveUser(phone, position, {played: CHUNK, others})
}

/** What the receiver plays meanwhile is heard too, unless `phone` is controlling it. */
async function pass(seconds: number, phone?: Phone) {
  const isHeardThere = () => listener && listener !== phone && listener.disconnect && isHeard(listener) && receiver.has.position < 0.9 * LENGTH
  let left = seconds
  for (; left >= CHUNK && isHeardThere(); left -= CHUNK) {
    await time.pass(CHUNK * 1000)
    const {position} = receiver.has
    if (!listener || !isHeardThere()) continue
    receiver.playTo(position + CHUNK)
    recordChunk(listener, position)
  }
  await time.pass(left * 1000)
}

async function listen(phone: Phone, seconds: number) {
  let before = sound(phone).position
  for (let left = seconds; left > 0 && isHeard(phone); left -= CHUNK) {
    await pass(CHUNK, phone)
    if (!isHeard(phone)) break
    const from = sound(phone).position
    if (from !== before) {
      log(phone, `moves to ${from} in ${current(phone)}`)
      phone.played = 0
    }
    const to = Math.min(from + CHUNK, LENGTH)
    if (phone.disconnect) receiver.playTo(to)
    else on(phone, () => phone.player.playTo(to))
    recordChunk(phone, from)
    before = to
    if (to < LENGTH) continue
    moveUser(phone, LENGTH, {isChosen: true})
    const ended = current(phone)
    phone.player.element.isPlaying = false
    await startSession(phone)
    phone.played = 0
    if (phone.disconnect) receiver.finish()
    else void on(phone, () => phone.player.report('playback-active-track-changed'))
    await time.pass(12_000)
    before = sound(phone).position
    if (current(phone) && current(phone) !== ended) checkPlace(phone)
  }
  if (current(phone)) log(phone, `played ${current(phone)} to ${sound(phone).position}`)
}

// ---- The receiver

/** The phone with which the receiver was controlled last. Its user listens there. */
let listener: Phone | null = null
/** The user and episode, if the user has left the room while it played on. */
let left: string | null = null

/** Another user has loaded the receiver's episode. */
const isForeign = (phone: Phone) => receiver.has.user !== phone.user
/** There is nothing to play, and what they hear does not count as theirs. */
const isListeningAlong = (phone: Phone) => Boolean(phone.disconnect) && isForeign(phone) && sound(phone).isPlaying
const isHeard = (phone: Phone) => sound(phone).isPlaying && (!phone.disconnect || listener === phone)
const isShared = () => phones.filter(({disconnect}) => disconnect).length > 1
/** Any of the phones at a receiver can load an episode there. */
const areQuick = (phone: Phone) => phones.filter(other => other === phone || (phone.disconnect && other.disconnect)).every(isQuick)
const receiversID = () => `${receiver.has.user}-${receiver.has.episode}`

/** Call when the user plays or moves the receiver's episode. */
function takeReceiver(phone: Phone) {
  if (isForeign(phone)) acceptReceiversPosition(phone)
  listener = phone
  left = null
}

/** Someone who takes over another user's episode may have listened along, and go on from there. */
function acceptReceiversPosition(phone: Phone) {
  const {episode, position} = receiver.has
  const id = `${phone.user}-${episode ?? current(phone)}`
  positions[id] = {...nowhere, ...positions[id], others: [...(positions[id]?.others ?? []), position]}
}

/** Call after a command: another phone may have replaced the episode, or this one could not load its own. */
function checkListener(phone: Phone) {
  if (phone.disconnect && receiver.has.episode !== current(phone)) listener = null
}

/** The receiver has played without any phone. Its user has heard that, unless they had left the room. */
function hearAlone(seconds: number) {
  const id = receiversID()
  const {position} = receiver.has
  if (left === id) return
  const {path, others} = positions[id] ?? nowhere
  const played = latest(id).played + seconds
  if (isUndecided(id)) undecided[id] = played
  // If the receiver ends or loses the episode before a phone is back, none knows this.
  if (seconds < PASSING) positions[id] = {path, others: [...others, position]}
  else positions[id] = {path: [{second: position, played}], others: [...others, ...path.map(({second}) => second)]}
}

/** The user goes on elsewhere. They pause the receiver with its remote control, or it plays on in an empty room. */
async function leaveRoom(phone: Phone) {
  if (isForeign(phone) || !receiver.has.episode || receiver.has.state !== 'playing') return
  receiver.catchUp()
  const isFollowed = phones.some(({disconnect}) => disconnect)
  if (isFollowed || chance() < 0.5) {
    receiver.update({state: 'paused'})
    if (isFollowed) await letSavesArrive()
    return
  }
  receiver.leave()
  left = receiversID()
}

function leaveReceiver(phone: Phone, error?: string) {
  if (!phone.disconnect) return
  settle(phone)
  log(phone, `leaves the receiver ${error ?? ''}`)
  phone.disconnect(error)
}

async function joinReceiver(phone: Phone) {
  for (const other of phones) if (other.user !== phone.user || chance() < 0.5) leaveReceiver(other)
  await time.pass(2000)
  // One that had lost the connection may be back.
  for (const other of phones) if (other.user !== phone.user) leaveReceiver(other)
  receiver.catchUp()
  if (canReachServer(phone)) settle(phone)
  const {isPlaying} = sound(phone)
  const {episode, mark, position, state, user} = receiver.has
  if (listener !== phone) listener = null
  const known = latest(receiversID()).second
  const isAhead = position > known || known >= 0.95 * LENGTH
  // The receiver may have played on from there. A few seconds on the phone don't count.
  if ((positions[receiversID()]?.phone !== phone || phone.played <= PASSING) && isAhead) acceptReceiversPosition(phone)
  phone.unsent = findUnsent(phone)
  const before = current(phone)
  if (isQueuedElsewhere(phone, receiversID())) undecided[receiversID()] = latest(receiversID()).played
  connect(phone)
  phone.played = 0
  await time.pass(12_000)
  log(phone, `connects to the receiver, which has ${episode} of ${user}, ${state} at ${position}`)
  if (episode && position < 0.95 * LENGTH && user !== phone.user && receiver.has.mark !== mark && receiver.has.episode === before)
    faults.push(`phone ${phone.name} replaces ${episode} of ${user}`)
  if (!isForeign(phone)) takeReceiver(phone)
  if ((isPlaying || state === 'playing') && isHeard(phone)) checkPlace(phone)
  await listen(phone, upTo(100))
}

/** The network fails for some seconds, while the receiver plays on. The connection is restored by the system, or by the app after the session has ended. */
async function loseReceiver(phone: Phone) {
  const isSuspended = chance() < 0.5
  phone.isOnline = false
  on(phone, phone.attend)
  leaveReceiver(phone, isSuspended ? SUSPENDED : 'Network connection error')
  await time.pass(upTo(10) * 1000)
  phone.isOnline = true
  on(phone, phone.attend)
  if (isSuspended) connect(phone, {isChosen: false})
  await time.pass(12_000)
  log(phone, phone.disconnect ? 'has reconnected' : 'has not reconnected')
  if (isHeard(phone)) checkPlace(phone)
  await listen(phone, upTo(100))
}

async function useReceiver(phone: Phone) {
  if (!phone.disconnect) return phone.isOnline ? joinReceiver(phone) : undefined
  if (chance() < 0.3) return loseReceiver(phone)
  // It stops, stays paused with its episode, or plays on.
  const choice = chance()
  if (choice < 0.3) receiver.update({episode: null})
  else if (choice < 0.6 && !isForeign(phone) && receiver.has.episode) receiver.update({state: 'paused'})
  leaveReceiver(phone)
  await time.pass(2000)
}

// ---- A step

const media = (phone: Phone) => on(phone, () => phone.player.dispatch(phone.app.media()))

async function openAny(phone: Phone) {
  const episodeID = oneOf(EPISODES)
  const isCuratedMix = chance() < 0.2
  // It only opens the player.
  if (phone.disconnect && isForeign(phone) && receiver.has.episode === episodeID && receiver.has.state === 'playing') return
  const former = listener
  await startSession(phone)
  if (current(phone) !== episodeID) phone.unsent = findUnsent(phone)
  const before = current(phone)
  const place = positions[idOf(phone)]
  const path = place?.path
  if (before && before !== episodeID) settle(phone)
  const playedAlready = before === episodeID && sound(phone).isPlaying
  void on(phone, () => phone.player.dispatch(phone.app.navigateToPlayerWithEpisodeId({episodeID, ...(isCuratedMix && {isCuratedMix, curatedMixId: 'm'})})))
  await time.pass(12_000)
  checkListener(phone)
  // It could not be opened, so the previous one plays on.
  if (current(phone) !== episodeID) {
    if (phone.disconnect) listener = former
    if (place && path) place.path = path
  }
  if (current(phone) !== before || phone.played >= PASSING) phone.played = 0
  if (current(phone) === episodeID && !playedAlready) checkPlace(phone)
  await listen(phone, oneOf([0, CHUNK, 100, 100]))
}

/** With the play button, the lock screen or headphones. */
async function resume(phone: Phone) {
  if (!current(phone) || !isReady(phone) || isListeningAlong(phone)) return
  await startSession(phone)
  const {isPlaying} = sound(phone)
  void on(phone, () => (phone.disconnect || chance() < 0.5 ? media(phone).play() : phone.app.PlayerControl.play()))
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
  const former = listener
  await startSession(phone)
  checkListener(phone)
  const id = idOf(phone)
  const {position} = sound(phone)
  const isForward = chance() < 0.5
  const seconds = isForward ? SKIPS.audioplayer_jump_ahead_seconds : -SKIPS.audioplayer_skip_back_seconds
  const isCertain = !isUndecided(id) && !phone.unsent.includes(id)
  // Any of the latest positions may be the one that was saved.
  const {path, others} = positions[id] ?? nowhere
  const starts = [...path.map(({second}) => second), ...others, ...(isCertain ? [] : [position])]
  // At its ends an episode leaves no room for a whole skip.
  if ([position, ...starts].some(from => from + seconds < 0 || from + seconds > 0.9 * LENGTH || from > 0.9 * LENGTH)) {
    listener = former
    return
  }
  on(phone, () => media(phone)[isForward ? 'skipForward' : 'skipBackward']())
  await time.pass(12_000)
  phone.played = 0
  const targets = starts.map(start => start + seconds)
  // On a receiver that has not followed the user yet, the phone may stand where a skip has no room. It then only goes to the newest position.
  if (phone.disconnect) targets.push(...starts)
  // Another episode may have finished loading meanwhile.
  const reached = idOf(phone) === id ? sound(phone).position : position + seconds
  log(phone, `skips ${seconds} from ${position} to ${reached} in ${id}`)
  const isHidden = phone.disconnect && reached === 0
  if (idOf(phone) === id && isCertain && areQuick(phone) && !isHidden) {
    if (!targets.some(target => isNear(target, reached))) faults.push(`phone ${phone.name} skips ${seconds} in ${id} to ${reached}, not to ${targets.at(-1)}`)
    moveUser(phone, reached, {id, isChosen: true})
  } else moveUser(phone, reached, {id, others: [...targets, ...(isPlace(id, position) && canReachServer(phone) && !phone.disconnect ? [] : starts)]})
  await listen(phone, upTo(20))
}

async function drag(phone: Phone) {
  if (!current(phone) || !isReady(phone)) return
  await startSession(phone)
  checkListener(phone)
  const to = oneOf([0, upTo(LENGTH - 100), LENGTH - 40])
  // Another episode may finish loading meanwhile.
  const id = idOf(phone)
  on(phone, () => media(phone).seek(to))
  await time.pass(upTo(1500))
  phone.played = PASSING
  moveUser(phone, to, {id, isChosen: true})
  log(phone, `goes to ${to} in ${id}`)
  await listen(phone, upTo(20))
  if (to === 0 || to === LENGTH - 40) await time.pass(SAME_SAVE_MS)
}

/** Happens after a broken stream, or a switch to video or another tier; the user must not notice. */
async function reload(phone: Phone) {
  const episode = current(phone)
  if (!episode || !isReady(phone) || !canReachServer(phone)) return
  const {position} = sound(phone)
  const id = idOf(phone)
  const {disconnect} = phone
  // A paused receiver may show another position until the user presses play.
  const wasThere =
    position < 0.95 * LENGTH &&
    (!phone.disconnect || isHeard(phone)) &&
    latest(id).second === position &&
    positions[id]?.others.length === 0 &&
    !isUndecided(id)
  // The app then plays along with the other user.
  if (phone.disconnect && isForeign(phone)) acceptReceiversPosition(phone)
  void on(phone, () => phone.player.dispatch(phone.app.reloadEpisode({isFetchedAgain: chance() < 0.5})))
  await time.pass(12_000)
  log(phone, `reloads ${episode} at ${sound(phone).position}`)
  if (wasThere && phone.disconnect === disconnect && current(phone) === episode && Math.abs(sound(phone).position - position) > 1)
    faults.push(`phone ${phone.name} reloads ${episode} at ${sound(phone).position}, not at ${position}`)
}

async function mark(phone: Phone) {
  const episode = oneOf(server.episodes)
  const isPlayed = chance() < 0.5
  const wasLoaded = current(phone) === episode.id
  // A receiver that plays for someone else is not restarted.
  if (wasLoaded && phone.disconnect && !isForeign(phone)) takeReceiver(phone)
  const id = `${phone.user}-${episode.id}`
  // Other phones there would save the position where this one pauses it first.
  if (receiversID() === id && isShared()) return
  if (isQueuedElsewhere(phone, id)) undecided[id] = latest(id).played
  // Without a phone the receiver plays on, but its user is elsewhere now.
  receiver.catchUp()
  if (receiversID() === id && (isPlayed || !wasLoaded)) left = id
  void on(phone, () => phone.player.dispatch(phone.app.markAsPlayed(episode, isPlayed)))
  await time.pass(SAME_SAVE_MS)
  moveUser(phone, isPlayed ? LENGTH : 0, {id, isChosen: true})
  if (wasLoaded) phone.played = isPlayed ? 0 : PASSING
  log(phone, `marks ${episode.id} as ${isPlayed ? 'played' : 'unplayed'}`)
}

const HOUR = 3_600_000
const steps: ((phone: Phone) => unknown)[] = [
  resume,
  resume,
  useReceiver,
  skip,
  drag,
  async phone => {
    if (!current(phone)) return
    on(phone, () => media(phone).pause())
    await time.pass(100)
    settle(phone)
  },
  () => pass(upTo(600)),
  reload,
  phone => (chance() < 0.3 ? mark(phone) : undefined),
  phone => {
    phone.isInPocket = !phone.isInPocket
    on(phone, phone.attend)
  },
  async phone => {
    // What has been sent must still arrive before the user goes on elsewhere.
    await time.pass(2 * phone.slowness)
    phone.isOnline = !phone.isOnline || chance() < 0.6
    phone.isHanging = chance() < 0.2
    phone.slowness = oneOf([50, 300, 300, 4000])
    if (!phone.isOnline) leaveReceiver(phone, 'Network connection error')
    log(phone, phone.isOnline ? `is online, ${phone.isHanging ? 'hanging' : `${phone.slowness} ms`}` : 'is offline')
    on(phone, phone.attend)
    await time.pass(100)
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
    // The receiver still has to follow the last command.
    await time.pass(1000)
    log(phone, 'restarts')
    const wasConnected = Boolean(phone.disconnect)
    await start(phone, async () => {
      if (!wasConnected) return
      // The receiver plays on, and may be paused with its remote control.
      await time.pass(chance() < 0.5 ? upTo(600_000) : 0)
      if (chance() < 0.7) return
      receiver.catchUp()
      if (receiver.has.episode) receiver.update({state: 'paused'})
    })
    phone.unsent = findUnsent(phone)
  },
  async phone => {
    if (chance() < 0.7 || !canReachServer(phone)) return
    await changeUser(phone, oneOf(USERS))
    if (listener === phone) listener = null
    for (const position of Object.values(positions)) if (position.phone === phone) position.phone = undefined
    log(phone, 'is signed in')
    await switchTo(phone)
  },
]

/** A user listens on one phone at a time: pauses their others. */
async function switchTo(phone: Phone) {
  // Short plays only add up if no other phone has played in between.
  if (!isHeard(phone)) phone.played = 0
  for (const other of phones) {
    if (other.user !== phone.user || other === phone || !isHeard(other) || (other.disconnect && phone.disconnect)) continue
    void on(other, () => media(other).pause())
    settle(other)
  }
  await letSavesArrive()
}

/** The server dates progress by its arrival, so a slow request has to arrive before the user goes on with another phone, or several at one receiver. */
function letSavesArrive() {
  const slowest = Math.max(...phones.map(({slowness}) => slowness))
  return pass(Math.max((2 * slowest) / 1000, oneOf([2, 12, 60])))
}

const {warn, error} = console
afterEach(() => {
  vi.unstubAllGlobals()
  Object.assign(console, {warn, error})
})

const [firstSeed = 0, lastSeed = firstSeed] = SEEDS.split('-').map(Number)
const seeds = Array.from({length: lastSeed - firstSeed + 1}, (_, index) => firstSeed + index)

test.each(seeds)('every episode resumes where its user left off (seed %i)', {timeout: 120_000}, async seed => {
  // The log would be long, and slow the test down.
  Object.assign(console, {warn: () => undefined, error: () => undefined})
  positions = {}
  undecided = {}
  listener = null
  left = null
  faults = []
  story = []
  await startWorld(seed)
  receiver.onPlayedAlone = hearAlone
  let phone = oneOf(phones)
  for (let step = 0; step < Number(STEPS) && faults.length === 0; step++) {
    if (chance() < 0.5) {
      phone = oneOf(phones)
      await switchTo(phone)
    } else if (isShared()) await letSavesArrive()
    await (chance() < 0.25 ? openAny : oneOf(steps))(phone)
    // A phone that follows the receiver has its position too.
    const hasProgress = (each: Phone, id: string) => isQueued(each, id) || (each.disconnect && receiversID() === id)
    for (const id of Object.keys(positions)) {
      if (phones.some(each => isQueued(each, id)) && phones.filter(each => hasProgress(each, id)).length > 1) undecided[id] = latest(id).played
    }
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
  if (faults.length > 0) process.stdout.write(`Seed ${seed}:\n${story.slice(-60).join('\n')}\n`)
  expect(faults).toEqual([])
})

test.each<[string, (phone: Phone) => Promise<unknown>]>([
  ['has just been sent there', async () => {}],
  [
    'was played on there after it had been continued on the phone',
    async phone => {
      phone.disconnect?.()
      await time.pass(3000)
      on(phone, () => media(phone).play())
      await time.pass(3000)
      on(phone, () => phone.player.playTo(620))
      on(phone, () => media(phone).pause())
      await time.pass(3000)
      connect(phone)
      await time.pass(3000)
      on(phone, () => media(phone).play())
    },
  ],
  [
    'had been finished before and started over',
    async phone => {
      void on(phone, () => phone.player.dispatch(phone.app.markAsPlayed(server.episodes[0] as Episode, true)))
      await time.pass(3000)
      void on(phone, () => phone.player.dispatch(phone.app.navigateToPlayerWithEpisodeId({episodeID: 'a'})))
    },
  ],
])('what a receiver plays while the app is closed counts, also if the episode %s', async (_, cast) => {
  Object.assign(console, {warn: () => undefined, error: () => undefined})
  await startWorld(1)
  const [phone] = phones as [Phone]
  void on(phone, () => phone.player.dispatch(phone.app.navigateToPlayerWithEpisodeId({episodeID: 'a'})))
  await time.pass(12_000)
  on(phone, () => media(phone).seek(600))
  await time.pass(3000)
  connect(phone)
  await time.pass(3000)
  await cast(phone)
  await time.pass(3000)
  expect(sound(phone).isPlaying).toBe(true)

  await start(phone, async () => {
    await time.pass(900_000)
    receiver.catchUp()
    receiver.update({state: 'paused'})
  })
  const heard = receiver.has.position
  expect(heard).toBeGreaterThanOrEqual(900)
  await time.pass(3000)
  on(phone, () => media(phone).play())
  await time.pass(3000)
  const percentage = server.progress[`${phone.user}-a`]
  expect([sound(phone), percentage]).toEqual([{isPlaying: true, position: heard}, expect.closeTo((heard / LENGTH) * 100, 0)])
})
