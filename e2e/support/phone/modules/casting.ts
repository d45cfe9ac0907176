import type {Loose} from '../engine'
import type {Phone} from '../phone'
import type {StandIns} from '../standIns'
import {choose} from './outside'

// Cast receivers at home. They play on without the phones, and several phones can control one. Like the SDK, a phone knows its status only once the
// receiver has answered, loses its session in two steps, and gets it back some time after the application has started.

const RECEIVERS = ['Living Room', 'Kitchen']

const NETWORK_MS = 60
const CONNECT_MS = 150
/** The system first has to find the receiver again. */
const RESUME_MS = 1200
/** After that, a suspended session ends. On real phones this takes longer. */
const SUSPENDED_MS = 2500

const nothing = () => undefined
const events = {addListener: nothing, removeListeners: nothing}

// ---- The receivers

/** There is no player state while the receiver loads. `position` is from the last change, at the time `at`. `start`: since the last load or seek. */
type Media = {request: Loose; start: number; position: number; at: number; rate: number; playerState?: 'playing' | 'paused'}
type Receiver = {name: string; media: Media | null}
type Home = {receivers: Receiver[]; phones: Set<Phone>}

const createHome = (): Home => ({receivers: RECEIVERS.map(name => ({name, media: null})), phones: new Set()})

const secondsOf = ({position, at, rate, playerState}: Media) => (playerState === 'playing' ? position + ((Date.now() - at) / 1000) * rate : position)

const statusOf = ({request: {mediaInfo}, position, rate, playerState}: Media) => {
  const item = {mediaInfo}
  return {playerState, streamPosition: position, playbackRate: rate, mediaInfo, currentQueueItem: item, queueItems: [item]}
}

function play(home: Home, receiver: Receiver, media: Media | null, lastStatus: Loose = media && statusOf(media)) {
  receiver.media = media
  for (const phone of home.phones) if (castingOf(phone).receiver === receiver) report(phone, lastStatus)
}

const change = (home: Home, receiver: Receiver, to: Partial<Media>) => {
  const {media} = receiver
  if (media) play(home, receiver, {...media, start: to.position ?? media.start, position: secondsOf(media), at: Date.now(), ...to})
}

// ---- A phone's session

type State = 'none' | 'connected' | 'suspended' | 'resuming'
/** It survives a restart of the application. */
type Casting = {home: Home; receiver: Receiver | null; state: State; isAnswered: boolean; isInReach: boolean; interval: number; clock: number}

const castings = new WeakMap<Phone, Casting>()
function castingOf(phone: Phone): Casting {
  const cached = castings.get(phone)
  if (cached) return cached
  const casting: Casting = {home: createHome(), receiver: null, state: 'none', isAnswered: false, isInReach: true, interval: 0, clock: 0}
  casting.home.phones.add(phone)
  castings.set(phone, casting)
  return casting
}

/** Brings a second phone into the home of the first one, with the same receivers. */
export function visit(phone: Phone, host: Phone) {
  const {home} = castingOf(host)
  castingOf(phone).home = home
  home.phones.add(phone)
}

const session = {session: {id: 'session'}}

function report(phone: Phone, status: Loose) {
  const casting = castingOf(phone)
  if (casting.state !== 'connected' || !casting.isAnswered) return
  phone.emit('cast.status', status)
  // On iOS the clock only starts with a change of the status.
  if (phone.os === 'ios') startClock(phone)
}

function startClock(phone: Phone) {
  const casting = castingOf(phone)
  phone.engine.cancel(casting.clock)
  const emitProgress = () => {
    const media = mediaOf(phone)
    if (media) phone.emit('cast.progress', [secondsOf(media), media.request.mediaInfo.streamDuration ?? 0])
  }
  if (casting.interval) casting.clock = phone.engine.later(emitProgress, casting.interval * 1000, true)
}

const mediaOf = (phone: Phone) => {
  const {state, isAnswered, receiver} = castingOf(phone)
  return state === 'connected' && isAnswered ? (receiver?.media ?? null) : null
}

/** The receiver tells its status some time after the connection. */
function open(phone: Phone, event: 'cast.started' | 'cast.resumed') {
  const casting = castingOf(phone)
  Object.assign(casting, {state: 'connected', isAnswered: false})
  phone.emit(event, session)
  phone.engine.later(() => void refresh(phone), NETWORK_MS)
}

async function refresh(phone: Phone) {
  const casting = castingOf(phone)
  const {receiver} = casting
  if (casting.state !== 'connected' || !receiver) throw new Error('No session')
  casting.isAnswered = true
  const {media} = receiver
  if (media) Object.assign(media, {position: secondsOf(media), at: Date.now()})
  report(phone, media && statusOf(media))
}

function startSession(phone: Phone, name: string) {
  phone.emit('cast.starting', session)
  phone.engine.later(() => {
    const casting = castingOf(phone)
    casting.receiver = casting.home.receivers.find(receiver => receiver.name === name) ?? null
    open(phone, 'cast.started')
  }, CONNECT_MS)
}

function resumeSession(phone: Phone, delay: number) {
  phone.engine.later(() => {
    const casting = castingOf(phone)
    if (!casting.isInReach || !['suspended', 'resuming'].includes(casting.state)) return
    phone.emit('cast.resuming', session)
    open(phone, 'cast.resumed')
  }, delay)
}

function endSession(phone: Phone, error: string | null = null) {
  const casting = castingOf(phone)
  if (!casting.receiver) return
  Object.assign(casting, {receiver: null, state: 'none'})
  phone.engine.cancel(casting.clock)
  phone.emit('cast.ending', session)
  phone.emit('cast.ended', {...session, error})
}

/** Also ends the sessions of all other phones. */
function stopReceiver({home, receiver}: Casting) {
  if (!receiver) return
  play(home, receiver, null)
  for (const phone of home.phones) if (castingOf(phone).receiver === receiver) endSession(phone)
}

// ---- What tests do and see

/** The receiver in the living room, and the phone's connection to it. */
export const livingRoom = (phone: Phone) => {
  const casting = castingOf(phone)
  const {home} = casting
  const receiver = home.receivers[0] as Receiver
  return {
    /** Presses a button on the television's remote control. */
    press: (playerState: 'playing' | 'paused') => change(home, receiver, {playerState}),
    /** Seeks with the television's remote control, or lets time pass. */
    moveTo: (position: number) => change(home, receiver, {position}),
    endEpisode() {
      const {media} = receiver
      if (media) play(home, receiver, null, {...statusOf(media), playerState: 'idle', idleReason: 'finished', currentQueueItem: null, queueItems: []})
    },
    /** A guest casts this episode. */
    load(contentId: string, position: number) {
      const mediaInfo = {contentId, contentUrl: 'https://host/sound', streamDuration: 40, customData: {id: contentId}}
      play(home, receiver, {request: {mediaInfo}, start: position, position, at: Date.now(), rate: 1, playerState: 'playing'})
    },
    /** Removes what earlier versions of the application did not send. */
    forgetMark() {
      const {media} = receiver
      if (!media) return
      const {mediaInfo} = media.request
      receiver.media = {...media, request: {...media.request, mediaInfo: {...mediaInfo, customData: {id: mediaInfo.customData.id}}}}
    },
    /** Connects or disconnects the network between phone and receiver. */
    connect(isInReach: boolean) {
      casting.isInReach = isInReach
      if (isInReach) return resumeSession(phone, 2 * CONNECT_MS)
      if (casting.state !== 'connected') return
      casting.state = 'suspended'
      phone.engine.cancel(casting.clock)
      phone.emit('cast.suspended', session)
      const isLost = () => casting.state === 'suspended' && !casting.isInReach
      phone.engine.later(() => isLost() && endSession(phone, phone.os === 'ios' ? 'Network connection error' : 'NETWORK_ERROR'), SUSPENDED_MS)
    },
    isConnected: () => casting.state === 'connected',
    /** The episode and its player state. */
    getPlayed: () => receiver.media && [receiver.media.request.mediaInfo.contentId, receiver.media.playerState],
    /** In seconds. */
    getPosition: () => (receiver.media ? secondsOf(receiver.media) : 0),
    /** The second from which it has played without a jump. */
    getStart: () => receiver.media?.start,
  }
}

/** The episode in the living room and its player state. */
export const playedThere = (phone: Phone) => livingRoom(phone).getPlayed()

/** Presses the system's cast button. */
export async function chooseReceiver(phone: Phone): Promise<void> {
  const casting = castingOf(phone)
  if (casting.receiver) {
    const answer = await choose(phone, 'Connected', ['Stop casting', 'Disconnect', 'Cancel'])
    if (answer === 'Stop casting') stopReceiver(casting)
    if (answer === 'Disconnect') endSession(phone)
    return
  }
  const receiver = await choose(phone, 'Cast to', [...RECEIVERS, 'Cancel'])
  if (receiver !== 'Cancel') startSession(phone, receiver)
}

// ---- The native modules

function sessions(phone: Phone) {
  const casting = castingOf(phone)
  // The application has been closed while casting.
  if (casting.receiver) {
    casting.state = 'resuming'
    resumeSession(phone, RESUME_MS)
  }
  const getSession = () => {
    if (casting.state === 'connected') return session.session
    // Android already has an object for the session that it looks for, but nothing works with it.
    return phone.os === 'android' && casting.state === 'resuming' ? {id: null} : null
  }
  return {
    ...events,
    SESSION_STARTING: 'cast.starting',
    SESSION_STARTED: 'cast.started',
    SESSION_START_FAILED: 'cast.startFailed',
    SESSION_SUSPENDED: 'cast.suspended',
    SESSION_RESUMING: 'cast.resuming',
    SESSION_RESUMED: 'cast.resumed',
    SESSION_ENDING: 'cast.ending',
    SESSION_ENDED: 'cast.ended',
    getCurrentCastSession: () => phone.engine.promise(Promise.resolve(getSession())),
    async startSession(device: string) {
      const isInReach = casting.isInReach && RECEIVERS.includes(device)
      if (isInReach) startSession(phone, device)
      return isInReach
    },
    async endCurrentSession(isStopped: boolean) {
      if (isStopped) stopReceiver(casting)
      else endSession(phone)
    },
  }
}

function remoteMedia(phone: Phone) {
  const casting = castingOf(phone)
  const sendCommand = async (to: Partial<Media>) => {
    requireSession()
    await new Promise(resolve => setTimeout(resolve, NETWORK_MS / 2))
    if (!casting.receiver?.media) throw new Error('No media session is available')
    change(casting.home, casting.receiver, to)
  }
  function requireSession() {
    if (casting.state !== 'connected') throw new Error('No session')
  }
  const asEnginePromise =
    <Args extends unknown[], Value>(work: (...args: Args) => Promise<Value>) =>
    (...args: Args) =>
      phone.engine.promise(work(...args))
  return {
    ...events,
    MEDIA_STATUS_UPDATED: 'cast.status',
    MEDIA_PROGRESS_UPDATED: 'cast.progress',
    setProgressUpdateInterval(seconds: number) {
      casting.interval = seconds
      if (!seconds) phone.engine.cancel(casting.clock)
      else if (phone.os === 'android') startClock(phone)
    },
    requestStatus: asEnginePromise(async () => {
      requireSession()
      await new Promise(resolve => setTimeout(resolve, NETWORK_MS))
      await refresh(phone)
    }),
    getMediaStatus: asEnginePromise(async () => {
      requireSession()
      const media = mediaOf(phone)
      return media && statusOf(media)
    }),
    getStreamPosition: asEnginePromise(async () => {
      requireSession()
      const media = mediaOf(phone)
      return media && secondsOf(media)
    }),
    loadMedia: asEnginePromise(async (mediaRequest: Loose) => {
      requireSession()
      const {home, receiver} = casting
      if (!receiver) return
      const {startTime = 0, playbackRate = 1, autoplay = true} = mediaRequest
      const request = JSON.parse(JSON.stringify(mediaRequest))
      const media: Media = {request, start: startTime, position: startTime, at: Date.now(), rate: playbackRate}
      play(home, receiver, media)
      await new Promise(resolve => setTimeout(resolve, NETWORK_MS))
      if (receiver.media?.request !== media.request) throw new Error('The request was aborted')
      change(home, receiver, {playerState: autoplay ? 'playing' : 'paused'})
    }),
    play: asEnginePromise(() => sendCommand({playerState: 'playing'})),
    pause: asEnginePromise(() => sendCommand({playerState: 'paused'})),
    seek: asEnginePromise(({position}: {position: number}) => sendCommand({position})),
    setPlaybackRate: asEnginePromise((rate: number) => sendCommand({rate})),
  }
}

export const casting: StandIns = {
  RNGCSessionManager: sessions,
  RNGCRemoteMediaClient: remoteMedia,
  RNGCCastSession: phone => ({...events, getCastDevice: () => phone.engine.promise(Promise.resolve({deviceId: castingOf(phone).receiver?.name}))}),
  RNGCCastContext: () => events,
  RNGCDiscoveryManager: () => events,
  RNGCCastChannel: () => events,
}
