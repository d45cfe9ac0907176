import {noteAwake, steadyNow} from '../clock/clock'
import {files} from '../files/files'
import {phone} from '../phone/phone'
import {client, limitStream, offerQualities} from './client'
import type {Handlers, MovedBy, PlayerControlModule, Track, TrackRequest} from './contract'
import {silenceFilms} from './films'
import {keepScreenOn} from './keepScreenOn'
import {clearLockScreen, showOnLockScreen} from './lockScreen'
import {mediaElement} from './mediaElement'
import {playerDevice, playerEvents} from './playerDevice'
import {allowPictureInPictureOnLeaving, enterPictureInPicture, fullScreen, minimize, watchPresentation} from './presentation'
import {type OpenSource, openSource, prepareSource, type Source} from './source'
import {SKIP_SECONDS, stepsBetween, TIME_STEP_SECONDS} from './timeSteps'

const STALL_TIMEOUT_MS = 20_000 // a stream that receives no data for this long counts as broken
const STALLED_BUFFER_SECONDS = 2
const UNPLAYABLE = 'The stream cannot be played'

type Prepared = {source: Source; shown: Pick<TrackRequest, 'title' | 'subtitle' | 'image'>; headers: string}
const prepared = new WeakMap<Track, Prepared>()

let isInitialized = false
let handlers: Handlers | null = null
let track: Track | null = null
let opened: OpenSource | null = null
let state: 'empty' | 'opening' | 'open' | 'failed' = 'empty'
let wantsToPlay = false
let isRemote = false // the last command came from outside the application
let reportedPlaying = false // the last reported state, kept when the track changes
let playedUntil = 0
let isSeeking = false // hls.js also seeks, to skip gaps in a stream
let simulatedBuffer: number | null = null
let stallTimer: ReturnType<typeof setTimeout> | undefined

/** Asynchronous: never calls back during the call that caused the event. */
const emit = (event: (to: Handlers) => void) => queueMicrotask(() => handlers && event(handlers))

// ---- Sources

function close() {
  clearStallTimer()
  opened?.close()
  opened = null
  state = 'empty'
  isSeeking = false
  simulatedBuffer = null
}

function unload() {
  wantsToPlay = false
  track = null
  client.source = null
  if (state === 'empty') return
  close()
  const element = mediaElement()
  element.pause()
  element.removeAttribute('src')
  element.load()
}

function open(from: Track, startSeconds: number) {
  const source: Source = prepared.get(from)?.source ?? {address: from.url}
  close()
  state = 'opening'
  playedUntil = startSeconds
  if (!source.headers) restartStallTimer() // a file that is fetched to memory first causes no progress events
  opened = openSource(mediaElement(), source, startSeconds, {
    onOpen() {
      state = 'open'
      if (wantsToPlay) start()
    },
    onQualities(track) {
      offerQualities(track)
      emit(to => to.onMediaTrackList({subType: 'add', trackType: 'video', track}))
    },
    onQuality(bandwidth) {
      playerDevice.set({quality: bandwidth})
      emit(to => to.onActiveQualityChanged({subType: 'changed', qualities: {bandwidth}}))
    },
    onLanguages: languages => emit(to => to.onLanguagesChange(languages)),
    onError: fail,
  })
  limitStream(opened.stream)
}

function fail(message: string) {
  if (state === 'failed' || state === 'empty') return
  clearStallTimer()
  state = 'failed'
  const wasPlaying = wantsToPlay
  wantsToPlay = false
  mediaElement().pause()
  reportPaused()
  emit(to => to.onError({message, wasPlaying}))
}

function clearStallTimer() {
  clearTimeout(stallTimer)
  stallTimer = undefined
}

function restartStallTimer() {
  clearTimeout(stallTimer)
  // While offline the browser retries by itself and has its own timeout.
  stallTimer = setTimeout(() => (navigator.onLine ? fail('The stream has stopped') : restartStallTimer()), STALL_TIMEOUT_MS)
}

// ---- Playing

function reportPaused(byRemote = false) {
  if (!reportedPlaying) return
  reportedPlaying = false
  emit(to => to.onPause({isRemote: byRemote}))
}

function start() {
  silenceFilms()
  mediaElement()
    .play()
    .catch((error: DOMException) => {
      // Autoplay is blocked before the first user gesture. Other errors have their own event, or another command has interrupted this one.
      if (error.name !== 'NotAllowedError') return
      wantsToPlay = false
      reportedPlaying = false
      emit(to => to.onPause({isRemote: false}))
    })
}

function play(byRemote = false) {
  if (!track) return
  isRemote = byRemote
  wantsToPlay = true
  simulatedBuffer = null
  if (state === 'open') start()
  if (state === 'failed') open(track, mediaElement().currentTime)
}

function pause(byRemote = false) {
  isRemote = byRemote
  wantsToPlay = false
  if (!track) return
  const element = mediaElement()
  element.pause()
  // The element's own events come later, and not at all when the player is reset next.
  emit(reportTime)
  reportPaused(byRemote)
  if (element.readyState >= element.HAVE_METADATA) clearStallTimer()
}

const remote = {
  play: () => play(true),
  pause() {
    // An episode that is still loading has nothing to pause, but must not start to play.
    if (mediaElement().readyState === HTMLMediaElement.HAVE_NOTHING) reportedPlaying = true
    pause(true)
    reportPaused(true)
  },
}

function seek(seconds: number, by: MovedBy) {
  if (!track) return
  const element = mediaElement()
  const initialSeekVal = element.currentTime
  element.currentTime = seconds
  playedUntil = seconds
  playerDevice.set({position: seconds})
  emit(to => to.onSeeking({initialSeekVal, eventData: {date: steadyNow()}, by}))
  // Several presses are one seek of the element, but each counts.
  if (by === 'app') isSeeking = true
  else emit(to => to.onSeeked({finalSeekValue: seconds}))
}

function skip(seconds: number) {
  const {currentTime, duration} = mediaElement()
  seek(Math.min(Math.max(currentTime + seconds, 0), duration || 0), 'skip')
}

// ---- What the element reports

function reportTime() {
  const {currentTime, seeking} = mediaElement()
  if (seeking || !handlers) return
  for (const time of stepsBetween(playedUntil, currentTime, TIME_STEP_SECONDS[phone.os])) {
    handlers.onTimeChanged({currentTime: time})
    playerDevice.set({position: time / 1000})
  }
  playedUntil = currentTime
}

const reports: {[Name in keyof HTMLMediaElementEventMap]?: (to: Handlers, element: HTMLMediaElement) => void} = {
  loadstart: to => to.onLoadStart(),
  loadeddata: to => to.onLoadedData(),
  canplay: to => to.onCanPlay(),
  // The application starts playing on this event, which must not happen after a failure.
  durationchange: (to, {duration}) => state !== 'failed' && Number.isFinite(duration) && to.onDurationChange({duration: duration * 1000}),
  play(to) {
    reportedPlaying = true
    to.onPlay({isRemote})
  },
  playing(to, {paused}) {
    if (paused) return // reported late: the user has paused meanwhile
    clearStallTimer()
    to.onPlaying()
  },
  waiting(to, {paused}) {
    if (paused) return // a seek right before the pause
    restartStallTimer()
    to.onWaiting()
  },
  // At the end of a track the element fires `pause` too.
  pause: (_, {ended}) => !ended && reportPaused(isRemote),
  ended(to) {
    reportedPlaying = false
    to.onEnd({date: steadyNow()})
  },
  seeked(to, {currentTime}) {
    if (isSeeking) to.onSeeked({finalSeekValue: currentTime})
    isSeeking = false
  },
}

function watchElement() {
  const element = mediaElement()
  for (const [name, report] of Object.entries(reports)) element.addEventListener(name, () => handlers && state !== 'empty' && report(handlers, element))
  for (const name of ['loadedmetadata', 'loadeddata', 'canplay', 'canplaythrough', 'waiting']) {
    element.addEventListener(name, () => handlers?.onReadyStateChange({readyState: element.readyState as 0 | 1 | 2 | 3 | 4}))
  }
  for (const name of ['playing', 'waiting', 'pause', 'ended', 'emptied']) element.addEventListener(name, () => noteAwake(name === 'playing'))
  element.addEventListener('timeupdate', reportTime)
  element.addEventListener('progress', () => stallTimer !== undefined && restartStallTimer())
  element.addEventListener('loadedmetadata', () => element.paused && clearStallTimer())
  element.addEventListener('error', () => !opened?.stream && fail(element.error?.message || UNPLAYABLE))
  element.addEventListener('ratechange', () => playerDevice.set({speed: element.playbackRate}))
  element.addEventListener('volumechange', () => playerDevice.set({volume: element.volume}))
}

/** Before the first track: the application may load one before it calls `setup`. */
function initialize() {
  if (isInitialized) return
  isInitialized = true
  watchElement()
  watchPresentation((presentationMode, previousPresentationMode) => {
    playerDevice.set({mode: presentationMode})
    emit(to => to.onPresentationModeChange({presentationMode, previousPresentationMode}))
  })
  Object.assign(playerEvents, {
    ...remote,
    'skip-forward': () => skip(SKIP_SECONDS.forward),
    'skip-back': () => skip(-SKIP_SECONDS.back),
    stall() {
      remote.pause()
      simulatedBuffer = mediaElement().currentTime + STALLED_BUFFER_SECONDS
    },
    fail: () => fail('Broken by the devices panel'),
  })
}

function bufferedUntil({buffered, currentTime, duration}: HTMLMediaElement): number {
  // After a failure nothing more will load, so report everything as buffered.
  if (state === 'failed') return duration || 0
  for (let range = 0; range < buffered.length; range++) {
    if (buffered.start(range) <= currentTime && currentTime <= buffered.end(range)) return buffered.end(range)
  }
  return currentTime
}

// ---- The facility

export const PlayerControl: PlayerControlModule = {
  async setup({playerClient: _, ...to}) {
    initialize()
    const isFirst = !handlers
    handlers = to
    // An episode that was loaded before `setup` has reported neither its duration nor an error yet.
    if (track && isFirst)
      setTimeout(() => (state === 'failed' ? to.onError({message: UNPLAYABLE, wasPlaying: false}) : reports.durationchange?.(to, mediaElement())))
  },
  getPlayer: () => handlers && client,
  async createTrack({id, url, title, subtitle, image, mime, headers}) {
    const [source, artwork] = await Promise.all([prepareSource({url, mime, headers}), files.resolveLocal(image).catch(() => '')])
    const made = {id, url, sources: [{type: mime}]}
    prepared.set(made, {source, shown: {title, subtitle, image: artwork}, headers: Object.keys(headers).join(' ')})
    return made
  },
  load({track: next}) {
    initialize()
    unload()
    track = next
    client.source = next
    const {shown, headers} = prepared.get(next) ?? {}
    playerDevice.set({source: next.url, headers: headers ?? '', position: 0, quality: null})
    if (shown) showOnLockScreen(shown, {...remote, skip, seekTo: seconds => seek(seconds, 'choice')})
    emit(to => to.onSourceChange())
    open(next, 0)
  },
  clearSource() {
    unload()
    reportedPlaying = false
    clearLockScreen()
    playerDevice.set({source: null, headers: ''})
  },
  getCurrentSourceUrl: () => track?.url ?? null,
  play: async () => play(),
  pause: async () => pause(),
  reset: async () => unload(),
  seek: async ({seekToTime}) => seek(seekToTime, 'app'),
  getProgress() {
    if (!track) return {position: 0, buffered: 0, duration: 0}
    const element = mediaElement()
    return {position: element.currentTime, buffered: simulatedBuffer ?? bufferedUntil(element), duration: element.duration || 0}
  },
  getDuration: () => (track && mediaElement().duration) || 0,
  getPlaybackSpeed: () => (handlers ? mediaElement().playbackRate : 1),
  setPlaybackSpeed({speed}) {
    Object.assign(mediaElement(), {defaultPlaybackRate: speed, playbackRate: speed})
  },
  setVolume({volume}) {
    mediaElement().volume = volume
  },
  setLanguage: to => opened?.stream?.setLanguage(to),
  fullScreen,
  minimize,
  enterPictureInPicture,
  setKeepScreenOn: keepScreenOn,
  enablePictureInPictureOnBackground: () => allowPictureInPictureOnLeaving(true),
  disablePictureInPictureOnBackground: () => allowPictureInPictureOnLeaving(false),
}
