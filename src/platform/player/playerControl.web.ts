import {steadyNow} from '../clock/clock'
import {files} from '../files/files'
import {phone} from '../phone/phone'
import {client, limitStream, offerQualities} from './client'
import type {Handlers, PlayerControlModule, Track, TrackRequest} from './contract'
import {silenceFilms} from './films'
import {keepScreenOn} from './keepScreenOn'
import {clearLockScreen, showOnLockScreen} from './lockScreen'
import {mediaElement} from './mediaElement'
import {playerDevice, playerEvents} from './playerDevice'
import {allowPictureInPictureOnLeaving, enterPictureInPicture, fullScreen, minimize, watchPresentation} from './presentation'
import {type OpenSource, openSource, prepareSource, type Source} from './source'
import {SKIP_SECONDS, stepsBetween, TIME_STEP_SECONDS} from './timeSteps'

const SILENT_MS = 20_000 // without a single byte a stream that is waited for counts as broken
const STALLED_BUFFER_SECONDS = 2

type Prepared = {source: Source; shown: Pick<TrackRequest, 'title' | 'subtitle' | 'image'>; headers: string}
const prepared = new WeakMap<Track, Prepared>()

let handlers: Handlers | null = null
let track: Track | null = null
let opened: OpenSource | null = null
let state: 'empty' | 'opening' | 'open' | 'failed' = 'empty'
let wantsToPlay = false
let isRemote = false // the latest command came from outside the application
let toldPlaying = false // what the application knows; it outlives the track
let heardUntil = 0
let seeksFrom: number[] = [] // an element that reports a seek has moved already
let toldSeeking = false
let pretendedBuffer: number | null = null
let silence: ReturnType<typeof setTimeout> | undefined

/** Never within the command that caused it. */
const tell = (event: (to: Handlers) => void) => queueMicrotask(() => handlers && event(handlers))

// ---- Sources

function close() {
  stopListeningForSilence()
  opened?.close()
  opened = null
  state = 'empty'
  seeksFrom = []
  toldSeeking = false
  pretendedBuffer = null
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
  heardUntil = startSeconds
  if (!source.headers) listenForSilence() // what is fetched first arrives unseen
  opened = openSource(mediaElement(), source, startSeconds, {
    onOpen() {
      state = 'open'
      if (wantsToPlay) start()
    },
    onQualities(track) {
      offerQualities(track)
      tell(to => to.onMediaTrackList({subType: 'add', trackType: 'video', track}))
    },
    onQuality(bandwidth) {
      playerDevice.set({quality: bandwidth})
      tell(to => to.onActiveQualityChanged({subType: 'changed', qualities: {bandwidth}}))
    },
    onLanguages: languages => tell(to => to.onLanguagesChange(languages)),
    onError: fail,
  })
  limitStream(opened.stream)
}

function fail(message: string) {
  if (state === 'failed' || state === 'empty') return
  stopListeningForSilence()
  state = 'failed'
  wantsToPlay = false
  mediaElement().pause()
  tellPaused()
  tell(to => to.onError({message}))
}

function stopListeningForSilence() {
  clearTimeout(silence)
  silence = undefined
}

function listenForSilence() {
  clearTimeout(silence)
  // Without a network the browser tries again by itself, and gives up in its own time.
  silence = setTimeout(() => (navigator.onLine ? fail('The stream has stopped') : listenForSilence()), SILENT_MS)
}

// ---- Playing

function tellPaused(byRemote = false) {
  if (!toldPlaying) return
  toldPlaying = false
  tell(to => to.onPause({isRemote: byRemote}))
}

function start() {
  silenceFilms()
  mediaElement()
    .play()
    .catch((failure: DOMException) => {
      // Sound before the first press. Other failures have an event of their own, or another command came in between.
      if (failure.name !== 'NotAllowedError') return
      wantsToPlay = false
      toldPlaying = false
      tell(to => to.onPause({isRemote: false}))
    })
}

function play(byRemote = false) {
  if (!track) return
  isRemote = byRemote
  wantsToPlay = true
  pretendedBuffer = null
  if (state === 'open') start()
  if (state === 'failed') open(track, mediaElement().currentTime)
}

function pause(byRemote = false) {
  isRemote = byRemote
  wantsToPlay = false
  if (!track) return
  const element = mediaElement()
  element.pause()
  if (element.readyState >= element.HAVE_METADATA) stopListeningForSilence()
}

const remote = {play: () => play(true), pause: () => pause(true)}

function seek(seconds: number) {
  if (!track) return
  const element = mediaElement()
  seeksFrom.push(element.currentTime)
  element.currentTime = seconds
  heardUntil = seconds
  playerDevice.set({position: seconds})
}

function skip(seconds: number) {
  const {currentTime, duration} = mediaElement()
  seek(Math.min(Math.max(currentTime + seconds, 0), duration || 0))
}

// ---- What the element reports

function reportTime() {
  const {currentTime, seeking} = mediaElement()
  if (seeking || !handlers) return
  for (const time of stepsBetween(heardUntil, currentTime, TIME_STEP_SECONDS[phone.os])) {
    handlers.onTimeChanged({currentTime: time})
    playerDevice.set({position: time / 1000})
  }
  heardUntil = currentTime
}

const reports: {[Name in keyof HTMLMediaElementEventMap]?: (to: Handlers, element: HTMLMediaElement) => void} = {
  loadstart: to => to.onLoadStart(),
  loadeddata: to => to.onLoadedData(),
  canplay: to => to.onCanPlay(),
  // The length of a stream is taken as the word to begin, which comes too late for one that was given up.
  durationchange: (to, {duration}) => state !== 'failed' && Number.isFinite(duration) && to.onDurationChange({duration: duration * 1000}),
  play(to) {
    toldPlaying = true
    to.onPlay({isRemote})
  },
  playing(to) {
    stopListeningForSilence()
    to.onPlaying()
  },
  waiting(to) {
    listenForSilence()
    to.onWaiting()
  },
  // At its end a track pauses too.
  pause: (_, {ended}) => !ended && tellPaused(isRemote),
  ended(to) {
    toldPlaying = false
    to.onEnd({date: steadyNow()})
  },
  seeking(to) {
    const initialSeekVal = seeksFrom.shift()
    if (initialSeekVal === undefined) return // a stream steps over its own gaps
    toldSeeking = true
    to.onSeeking({initialSeekVal, eventData: {date: steadyNow()}})
  },
  seeked(to, {currentTime}) {
    if (toldSeeking) to.onSeeked({finalSeekValue: currentTime})
    toldSeeking = false
  },
}

function watchElement() {
  const element = mediaElement()
  for (const [name, report] of Object.entries(reports)) element.addEventListener(name, () => handlers && state !== 'empty' && report(handlers, element))
  for (const name of ['loadedmetadata', 'loadeddata', 'canplay', 'canplaythrough', 'waiting']) {
    element.addEventListener(name, () => handlers?.onReadyStateChange({readyState: element.readyState as 0 | 1 | 2 | 3 | 4}))
  }
  element.addEventListener('timeupdate', reportTime)
  element.addEventListener('progress', () => silence !== undefined && listenForSilence())
  element.addEventListener('loadedmetadata', () => element.paused && stopListeningForSilence())
  element.addEventListener('error', () => !opened?.stream && fail(element.error?.message || 'The stream cannot be played'))
  element.addEventListener('ratechange', () => playerDevice.set({speed: element.playbackRate}))
  element.addEventListener('volumechange', () => playerDevice.set({volume: element.volume}))
}

function prepareOnce() {
  watchElement()
  watchPresentation((presentationMode, previousPresentationMode) => {
    playerDevice.set({mode: presentationMode})
    tell(to => to.onPresentationModeChange({presentationMode, previousPresentationMode}))
  })
  Object.assign(playerEvents, {
    ...remote,
    'skip-forward': () => skip(SKIP_SECONDS.forward),
    'skip-back': () => skip(-SKIP_SECONDS.back),
    stall() {
      remote.pause()
      pretendedBuffer = mediaElement().currentTime + STALLED_BUFFER_SECONDS
    },
    fail: () => fail('Broken by the devices panel'),
  })
}

function bufferedUntil({buffered, currentTime, duration}: HTMLMediaElement): number {
  // Nothing more will come, and nobody should wait for it.
  if (state === 'failed') return duration || 0
  for (let range = 0; range < buffered.length; range++) {
    if (buffered.start(range) <= currentTime && currentTime <= buffered.end(range)) return buffered.end(range)
  }
  return currentTime
}

// ---- The facility

export const PlayerControl: PlayerControlModule = {
  async setup({playerClient: _, ...to}) {
    if (!handlers) prepareOnce()
    handlers = to
    // An episode that was loaded before this has told nobody that it is ready.
    if (track) setTimeout(() => reports.durationchange?.(to, mediaElement()))
  },
  getPlayer: () => handlers && client,
  async createTrack({id, url, title, subtitle, image, mime, headers}) {
    const [source, artwork] = await Promise.all([prepareSource({url, mime, headers}), files.resolveLocal(image).catch(() => '')])
    const made = {id, url, sources: [{type: mime}]}
    prepared.set(made, {source, shown: {title, subtitle, image: artwork}, headers: Object.keys(headers).join(' ')})
    return made
  },
  load({track: next, shouldPauseOnLoad}) {
    unload()
    track = next
    client.source = next
    wantsToPlay = !shouldPauseOnLoad
    const {shown, headers} = prepared.get(next) ?? {}
    playerDevice.set({source: next.url, headers: headers ?? '', position: 0, quality: null})
    if (shown) showOnLockScreen(shown, {...remote, skip, seekTo: seek})
    tell(to => to.onSourceChange())
    if (shouldPauseOnLoad) tellPaused()
    open(next, 0)
  },
  clearSource() {
    unload()
    toldPlaying = false
    clearLockScreen()
    playerDevice.set({source: null, headers: ''})
  },
  getCurrentSourceUrl: () => track?.url ?? null,
  play: async () => play(),
  pause: async () => pause(),
  reset: async () => unload(),
  seek: async ({seekToTime}) => seek(seekToTime),
  getProgress() {
    if (!track) return {position: 0, buffered: 0, duration: 0}
    const element = mediaElement()
    return {position: element.currentTime, buffered: pretendedBuffer ?? bufferedUntil(element), duration: element.duration || 0}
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
