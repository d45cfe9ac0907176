import {serverNow, steadyNow} from '../clock/clock'
import type {CastDeviceState, Device, Played} from '../devices/contract'
import {createDevice} from '../devices/device'
import {createListeners} from '../listeners'
import {playerDevice} from '../player/playerDevice'
import {systemDialog} from '../systemDialog'
import type {CastClient, MediaStatus, ReceiverWatcher} from './contract'
import {currentSession, ended, showSession, startFailed, starting} from './session'

const RECEIVERS = ['Living Room', 'Kitchen'] as const
const NETWORK_DELAY_MS = 400
/** The system takes some time to restore a connection, or to give it up. */
const RESTORE_MS = 1200
const PROGRESS_INTERVAL_MS = 1000
const NO_MEDIA = 'No media session is available'

const pass = (ms: number) => new Promise(resolve => setTimeout(resolve, ms))
const networkDelay = () => pass(NETWORK_DELAY_MS)

// ---- Playback on a receiver, which continues without the phone. Stores nothing else of a load request, because that contains tokens.

function positionOf({position, at, rate, state, length}: Played): number {
  const now = state === 'playing' ? position + ((serverNow() - at) / 1000) * rate : position
  return length ? Math.min(now, length) : now
}

const statusOf = (played: Played): MediaStatus => {
  const {episode, mark, length, rate, state, idleReason} = played
  const mediaInfo = {contentId: episode, streamDuration: length || undefined, customData: {id: episode, mark}}
  return {playerState: state, idleReason, streamPosition: positionOf(played), playbackRate: rate, reportedAt: steadyNow(), mediaInfo}
}

const watchers = createListeners<[report: (watcher: ReceiverWatcher) => void]>()

const playedOn = (device?: string | null) => (device && castDevice.state.played[device]) || null

function setPlayed(device: string, played: Played | null) {
  castDevice.set({played: {...castDevice.state.played, [device]: played}})
  if (device === currentSession()?.deviceId) watchers.notify(({onStatus}) => onStatus(played && statusOf(played)))
  reportProgress()
}

const change = (device: string, played: Played, to: Partial<Played>) => setPlayed(device, {...played, position: positionOf(played), at: serverNow(), ...to})

const finish = (device: string, played: Played) => change(device, played, {state: 'idle', idleReason: 'finished', position: played.length})

let progressTimer: ReturnType<typeof setInterval> | undefined

function reportProgress() {
  clearInterval(progressTimer)
  const device = currentSession()?.deviceId
  const played = playedOn(device)
  if (!device || played?.state !== 'playing') return
  progressTimer = setInterval(() => {
    const position = positionOf(played)
    if (played.length && position >= played.length) return finish(device, played)
    watchers.notify(({onPosition}) => onPosition(position))
    castDevice.rerender()
  }, PROGRESS_INTERVAL_MS)
}

/** Clears an episode that has ended while no phone was connected. */
function clearEnded(device: string) {
  const played = playedOn(device)
  if (played && (played.state === 'idle' || (played.length && positionOf(played) >= played.length))) setPlayed(device, null)
}

// ---- What the application commands

type LoadRequest = {
  mediaInfo?: {contentId?: string; contentUrl?: string; streamDuration?: number; customData?: {mark?: string}}
  autoplay?: boolean
  startTime?: number
  playbackRate?: number
}
let loads = 0

/** True once after a press on "refuse", for the next connection or episode. */
function shouldRefuse(): boolean {
  const {refuses} = castDevice.state
  if (refuses) castDevice.set({refuses: false})
  return refuses
}

async function load(device: string, {mediaInfo, autoplay = true, startTime = 0, playbackRate = 1}: LoadRequest) {
  if (!mediaInfo?.contentId || !mediaInfo.contentUrl) throw new Error('The receiver got no stream')
  loads++
  const own = loads
  setPlayed(device, {
    episode: mediaInfo.contentId,
    mark: mediaInfo.customData?.mark,
    length: mediaInfo.streamDuration ?? 0,
    position: startTime,
    at: serverNow(),
    rate: playbackRate,
    state: 'loading',
  })
  await networkDelay()
  if (own !== loads) throw new Error('Another episode was loaded instead')
  if (shouldRefuse()) {
    setPlayed(device, null)
    throw new Error('The receiver refuses the episode')
  }
  const loaded = playedOn(device)
  if (loaded?.state === 'loading') change(device, loaded, {state: autoplay ? 'playing' : 'paused'})
}

function clientOf(device: string): CastClient {
  const requireSession = () => {
    if (currentSession()?.client !== client) throw new Error('No session')
  }
  const command = async (to: Partial<Played>) => {
    requireSession()
    const played = playedOn(device)
    if (!played || played.state === 'idle') throw Object.assign(new Error(NO_MEDIA), {code: NO_MEDIA})
    change(device, played, to)
  }
  const client: CastClient = {
    watch: watcher => watchers.add(report => report(watcher)),
    async getMediaStatus() {
      await networkDelay()
      requireSession()
      const played = playedOn(device)
      return played && statusOf(played)
    },
    async loadMedia(request) {
      requireSession()
      await load(device, request)
    },
    play: () => command({state: 'playing'}),
    pause: () => command({state: 'paused'}),
    seek: ({position}) => command({position}),
    setPlaybackRate: rate => command({rate}),
  }
  return client
}

// ---- Sessions

function open() {
  const {device} = castDevice.state
  if (!device) return
  clearEnded(device)
  showSession({deviceId: device, client: clientOf(device)})
  reportProgress()
}

/** Restores the connection after a start of the application, or when the Wi-Fi is back. */
export async function resume() {
  await pass(RESTORE_MS)
  if (!currentSession()) open()
}

/** The Wi-Fi is gone. */
function suspend() {
  showSession(null)
  reportProgress()
}

function end(error?: string) {
  const {device: deviceId} = castDevice.state
  if (!deviceId) return
  castDevice.set({device: null, lockScreen: ''})
  suspend()
  ended.notify({getCastDevice: async () => ({deviceId})}, error)
}

async function drop(error: string) {
  suspend()
  await pass(RESTORE_MS)
  end(error)
}

export async function connect(device: string) {
  if (!RECEIVERS.some(known => known === device)) throw new Error('The cast device is not in reach')
  if (castDevice.state.device === device) return
  end()
  starting.notify()
  await networkDelay()
  if (shouldRefuse()) {
    startFailed.notify()
    throw new Error('The receiver refuses to connect')
  }
  castDevice.set({device})
  open()
}

export function stop() {
  const {device} = castDevice.state
  if (device) setPlayed(device, null)
  end()
}

const connectTo = (device: string) => void connect(device).catch(() => undefined) // the session manager reports the error

/** Simulates the system's device picker. */
export function choose() {
  const {device} = castDevice.state
  const cancel = {text: 'Cancel'}
  if (device) systemDialog({title: device, message: 'Connected', buttons: [{text: 'Stop casting', onPress: stop}, cancel]})
  else systemDialog({title: 'Cast to', buttons: [...RECEIVERS.map(receiver => ({text: receiver, onPress: () => connectTo(receiver)})), cancel]})
}

export const showOnLockScreen = (position: number, rate: number) => castDevice.set({lockScreen: `${Math.round(position)} s at ${rate}`})

// ---- The panel

export const castDevice: Device<CastDeviceState> = createDevice('cast', {
  initial: () => ({device: null, played: {}, refuses: false, lockScreen: '', episode: '1002040', error: 'Network connection error'}),
  outlivesPhone: true,
  shown({device, refuses, lockScreen}) {
    const played = playedOn(device)
    return {
      device: device ?? 'none',
      ...(played && {episode: played.episode, state: played.state, position: Math.round(positionOf(played)), rate: played.rate}),
      'phone volume': playerDevice.state.volume,
      ...(lockScreen ? {'lock screen': lockScreen} : null),
      ...(refuses ? {next: 'refused'} : null),
    }
  },
  controls() {
    const {device, episode, error, refuses} = castDevice.state
    const played = playedOn(device)
    const receiver = device ?? RECEIVERS[0]
    const become = (state: Played['state']) => () => device && played && change(device, played, {state})
    return [
      {word: 'connect', on: device !== null, press: () => connectTo(RECEIVERS[0])},
      {word: 'disconnect', press: () => end()},
      {word: 'refuse', on: refuses, press: () => castDevice.set({refuses: true})},
      {word: 'play', press: become('playing')},
      {word: 'pause', press: become('paused')},
      {word: 'buffer', press: become('buffering')},
      {word: 'finish', press: () => device && played && finish(device, played)},
      {word: 'lose-media', press: () => device && setPlayed(device, null)},
      {word: 'episode', value: episode, type: text => castDevice.set({episode: text})},
      {word: 'load', press: () => setPlayed(receiver, {episode, length: 600, position: 60, at: serverNow(), rate: 1, state: 'playing'})},
      {word: 'error', value: error, type: text => castDevice.set({error: text})},
      {word: 'drop', press: () => void drop(error)},
      {
        word: 'interrupt',
        press() {
          suspend()
          void resume()
        },
      },
    ]
  },
})
