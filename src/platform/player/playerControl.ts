import {activateKeepAwakeAsync, deactivateKeepAwake} from 'expo-keep-awake'
import type {StatusChangeEventPayload, VideoTrack} from 'expo-video'
import expoVideo from 'expo-video/package.json'
import {Platform} from 'react-native'
import {noteAwake, steadyNow} from '../clock/clock'
import {timer} from '../timer/timer'
import type {Handlers, PlayerClient, PlayerControlModule, Track} from './contract'
import {episodePlayer} from './episodePlayer'
import {silenceFilms} from './films'
import {setLanguage, watchLanguages} from './languages'
import {isSameAddress, type NativeSource, nativeSource} from './nativeSource'
import {initialPlayback, type PlaybackEvent, playbackStep} from './playback'
import {follow, type Move, type Playhead} from './playhead'
import {allowPictureInPictureOnLeaving, enterPictureInPicture, fullScreen, minimize, watchPresentation} from './presentation'
import {stepsBetween, TIME_STEP_SECONDS} from './timeSteps'

const KEEP_AWAKE_TAG = 'player'
/** iOS stops for a moment when it starts, seeks or ends. If it is silent for longer, it was paused. */
const SILENCE_MS = {start: 2000, stop: 300}
const DRIFT_SECONDS = 0.3
const OPEN_MS = 500

const os = Platform.OS === 'ios' ? 'ios' : 'android'
const step = TIME_STEP_SECONDS[os]
const sources = new WeakMap<Track, NativeSource>()
const atStart = (): Playhead => ({position: 0, at: steadyNow(), isRunning: false})

type Loaded = {
  track: Track
  /** The player has it. Before that, its events are about the previous track, which iOS even plays on. */
  isOpen: boolean
  startSeconds: number
  hasSeeked: boolean
  hasFailed: boolean
  /** The last one reported. */
  duration: number
}

let handlers: Handlers | null = null
let loaded: Loaded | null = null
let playback = initialPlayback
let playhead = atStart()
let speed = 1
/** The player may run, but without sound: with the previous track, or with the new one until `play`. */
let isHeld = false
/** `play` was called, but the track isn't open yet or a seek is under way. */
let isStartDue = false
/** The player plays as soon as it can. */
let isRunning = false
let stoppedAt = 0 // ms, from `steadyNow`
let isWatched = false
let nextBeat = 0 // s until the next timer is due; 0: none
let silenceTimer: ReturnType<typeof setTimeout> | undefined

/** Asynchronous: never calls back during the call that caused the event. */
const emit = (event: (to: Handlers) => void) => queueMicrotask(() => handlers && event(handlers))

/** expo-video selects the quality itself, so the quality settings have no effect. */
export const client: PlayerClient = {
  get source() {
    return loaded?.track ?? null
  },
  _playerVersion: {version: expoVideo.version},
  abr: {preferredPeakBitRate: 0},
  targetVideoQuality: null,
}

// ---- Playing, waiting, paused

function advance(event: PlaybackEvent) {
  const [next, ...events] = playbackStep(playback, event)
  playback = next
  playhead.isRunning = next.is === 'playing' || next.is === 'stopped'
  noteAwake(next.is === 'playing')
  const isRemote = event === 'silence' || (typeof event === 'object' && 'isPlaying' in event)
  if (isRemote && next.is !== 'stopped') isRunning = next.is !== 'paused'
  for (const name of events) emit(to => to[name]({isRemote}))
  updateInterval()
  clearTimeout(silenceTimer)
  const isSilent = (next.is === 'waiting' || next.is === 'stopped') && next.status === 'readyToPlay'
  if (os === 'ios' && isSilent) silenceTimer = setTimeout(onSilence, SILENCE_MS[next.is === 'stopped' ? 'stop' : 'start'])
}

/** Neither system reports a pause from outside, such as for a phone call, while the player waits for data. */
function onSilence() {
  if (!isStartDue) return advance('silence')
  delete playhead.seekFrom
  start()
}

/**
 * Sets the interval of the player's time events. Android measures real time and also sends them while paused, iOS measures media time. In the
 * background Android pauses JavaScript timers, so these events run ours, also between two episodes and while casting.
 */
function updateInterval() {
  const requested = os === 'ios' ? step : playback.is === 'paused' ? nextBeat : step / speed
  const player = episodePlayer()
  if (player.timeUpdateEventInterval !== requested) player.timeUpdateEventInterval = requested
}

function hold(on: boolean) {
  isHeld = on
  const player = episodePlayer()
  if (player.muted !== on) player.muted = on
}

/** Plays once the track is open and the player has arrived where it should start. */
function start() {
  if (!isStartDue || !loaded?.isOpen) return
  const player = episodePlayer()
  // Without sound, it may already have played the first seconds.
  if (isHeld && !loaded.hasSeeked && player.currentTime > DRIFT_SECONDS) moveTo(0)
  if (playhead.seekFrom !== undefined) return
  isStartDue = false
  silenceFilms()
  hold(false)
  if (player.playbackRate !== speed) player.playbackRate = speed
  // If it should be running but isn't, the user has paused it on the lock screen meanwhile.
  if (os === 'ios' || !isRunning) player.play()
  isRunning = true
  if (player.playing) advance({isPlaying: true})
}

function stop() {
  isStartDue = false
  isRunning = false
  stoppedAt = steadyNow()
  episodePlayer().pause()
}

// ---- The position

function moveTo(seconds: number) {
  const player = episodePlayer()
  const from = player.currentTime // also during an earlier seek
  if (loaded) loaded.hasSeeked = true
  player.currentTime = seconds
  playhead = {...playhead, position: seconds, at: steadyNow(), seekFrom: os === 'ios' && Math.abs(seconds - from) > 1 ? from : undefined}
}

function getPosition(): number {
  if (!loaded?.isOpen) return 0
  return playhead.seekFrom === undefined ? episodePlayer().currentTime : playhead.position
}

/** Notices who has moved the player. Called before each command and on each event, since seeks from outside have none of their own. */
function readPosition({isEvent}: {isEvent: boolean}) {
  if (!loaded?.isOpen) return
  const before = playhead
  const position = episodePlayer().currentTime
  if (isHeld && before.seekFrom === undefined) {
    playhead = {...atStart(), position}
    return
  }
  const [next, move] = follow(before, {position, at: steadyNow(), speed}, os)
  if (move) {
    playhead = next
    reportMove(move)
  } else if (isEvent && next !== before) {
    playhead = next
    for (const currentTime of stepsBetween(before.position, position, step)) handlers?.onTimeChanged({currentTime})
  }
}

function reportMove({by, from, to}: Move) {
  if (by === 'previous') {
    moveTo(from)
    return emit(listener => listener.onPreviousPress())
  }
  if (by !== 'app') {
    const target = Math.max(0, to)
    if (Math.abs(target - playhead.position) > 1) moveTo(target)
    emit(listener => listener.onSeeking({initialSeekVal: from, eventData: {date: steadyNow()}, by}))
  }
  emit(listener => listener.onSeeked({finalSeekValue: to}))
  start()
}

// ---- What the player reports

function reportDuration() {
  const {duration} = episodePlayer()
  if (!loaded || !(duration > 0) || duration === loaded.duration) return
  loaded.duration = duration
  emit(to => to.onDurationChange({duration: duration * 1000}))
}

function reportQualities(tracks: VideoTrack[]) {
  const qualities = tracks.map(({peakBitrate, averageBitrate}, uid) => ({uid, bandwidth: peakBitrate ?? averageBitrate ?? 0}))
  if (qualities.length > 0) emit(to => to.onMediaTrackList({subType: 'add', trackType: 'video', track: qualities}))
}

function reportStatus({status, error}: Pick<StatusChangeEventPayload, 'status' | 'error'>) {
  const wasPlaying = playback.is !== 'paused' || isHeld
  advance({status})
  if (status === 'readyToPlay') {
    reportDuration()
    emit(to => to.onReadyStateChange({readyState: 4}))
    emit(to => to.onCanPlay())
  }
  // When the user returns to the application, iOS loads a broken stream again. It may fail again.
  if (status === 'error' && !loaded?.hasFailed) emit(to => to.onError({message: error?.message ?? 'The stream cannot be played', wasPlaying}))
  if (loaded && status !== 'loading') loaded.hasFailed = status === 'error'
}

/** An event from before our own pause is no press on the lock screen. iOS needs a moment to know that it is paused. */
function isLate(): boolean {
  if (playback.is !== 'paused') return false
  const {playing} = episodePlayer()
  if (os === 'android' || !playing || steadyNow() - stoppedAt > SILENCE_MS.stop) return !playing
  setTimeout(() => loaded?.isOpen && playback.is === 'paused' && episodePlayer().playing && onPlayingChange(true), SILENCE_MS.stop)
  return true
}

function onPlayingChange(isPlaying: boolean) {
  const player = episodePlayer()
  if (isPlaying) reportDuration()
  if (isHeld || (isPlaying && isLate())) return
  // On iOS the speed can't be set while paused, because that starts the player.
  if (isPlaying && player.playbackRate !== speed) player.playbackRate = speed
  advance({isPlaying})
  if (os === 'android') checkSilence()
}

/** Android reports that it waits before it stops. If it has stopped without that, it was paused. */
function checkSilence() {
  if (!isStartDue && !episodePlayer().playing) advance('silence')
}

function onOpen() {
  if (!loaded || loaded.isOpen) return
  loaded.isOpen = true
  playhead = atStart()
  if (loaded.startSeconds > 0) moveTo(loaded.startSeconds)
  advance({status: episodePlayer().status})
  start()
}

function watchPlayer() {
  if (isWatched) return
  isWatched = true
  const player = episodePlayer()
  /** Events of the previous track arrive late, and on Android an empty player even reports its end. */
  const ofTrack =
    <Payload>(report: (payload: Payload) => void) =>
    (payload: Payload) => {
      if (!loaded?.isOpen) return
      readPosition({isEvent: true})
      report(payload)
    }
  player.addListener('sourceChange', ({source}) => {
    if (!loaded || !isSameAddress(source, sources.get(loaded.track))) return
    // A stream that iOS has loaded again starts at 0.
    if (loaded.isOpen) moveTo(playhead.position)
    else onOpen()
  })
  player.addListener('statusChange', ofTrack(reportStatus))
  player.addListener(
    'playingChange',
    ofTrack<{isPlaying: boolean}>(({isPlaying}) => onPlayingChange(isPlaying)),
  )
  player.addListener(
    'sourceLoad',
    ofTrack<{availableVideoTracks: VideoTrack[]}>(({availableVideoTracks}) => {
      emit(to => to.onLoadedData())
      reportDuration()
      reportQualities(availableVideoTracks)
    }),
  )
  player.addListener('videoTrackChange', ({videoTrack}) => {
    const bandwidth = videoTrack?.peakBitrate ?? videoTrack?.averageBitrate
    if (bandwidth) emit(to => to.onActiveQualityChanged({subType: 'changed', qualities: {bandwidth}}))
  })
  watchLanguages(languages => loaded && emit(to => to.onLanguagesChange(languages)))
  player.addListener('playToEnd', () => {
    if (!loaded?.isOpen) return
    advance('end')
    emit(to => to.onEnd({date: steadyNow()}))
  })
  player.addListener('timeUpdate', () => {
    readPosition({isEvent: true})
    if (os === 'android') checkSilence()
    timer.beat()
  })
  if (os === 'android')
    timer.beatWith(seconds => {
      nextBeat = seconds
      updateInterval()
    })
}

// ---- Tracks

function unload() {
  loaded = null
  isStartDue = false
  advance('end')
}

function open(track: Track, {startSeconds = 0, duration = 0} = {}) {
  const opening = {track, isOpen: false, startSeconds, hasSeeked: false, hasFailed: false, duration}
  loaded = opening
  episodePlayer()
    .replaceAsync(sources.get(track) ?? null)
    .then(
      // `sourceChange` comes first, unless the system writes the address in another way.
      () => timer.setTimeout(() => loaded === opening && onOpen(), OPEN_MS),
      error => {
        if (loaded !== opening) return
        const wasPlaying = playback.is !== 'paused'
        advance({command: 'pause'})
        emit(to => to.onError({message: String(error), wasPlaying}))
      },
    )
}

export const PlayerControl: PlayerControlModule = {
  async setup({playerClient: _, ...to}) {
    watchPlayer()
    const isFirst = !handlers
    if (isFirst) {
      watchPresentation((presentationMode, previousPresentationMode) =>
        emit(listener => listener.onPresentationModeChange({presentationMode, previousPresentationMode})),
      )
    }
    handlers = to
    // An episode that was loaded before `setup` has reported neither its duration nor an error yet.
    if (!isFirst || !loaded?.isOpen) return
    loaded.duration = 0
    setTimeout(() => loaded?.isOpen && reportStatus(episodePlayer()))
  },
  getPlayer: () => handlers && client,
  async createTrack({id, ...about}) {
    const made = {id, url: about.url, sources: [{type: about.mime}]}
    sources.set(made, nativeSource(about))
    return made
  },
  load({track, shouldPauseOnLoad}) {
    watchPlayer()
    unload()
    const player = episodePlayer()
    if (!player.showNowPlayingNotification) player.showNowPlayingNotification = true
    emit(to => to.onSourceChange())
    emit(to => to.onLoadStart())
    if (shouldPauseOnLoad) stop()
    hold(!shouldPauseOnLoad)
    open(track)
  },
  clearSource() {
    unload()
    stop()
    hold(false)
    void episodePlayer().replaceAsync(null)
    episodePlayer().showNowPlayingNotification = false // otherwise an empty player still shows its last track there
  },
  getCurrentSourceUrl: () => loaded?.track.url ?? null,
  async play() {
    if (!loaded) return
    readPosition({isEvent: false})
    // After an error expo-video needs the source again.
    if (playback.status === 'error') open(loaded.track, {startSeconds: playhead.position, duration: loaded.duration})
    isStartDue = true
    advance({command: 'play'})
    start()
  },
  async pause() {
    stop()
    hold(false)
    readPosition({isEvent: false})
    advance({command: 'pause'})
  },
  async reset() {
    unload()
    hold(true)
  },
  async seek({seekToTime}) {
    if (!loaded?.isOpen) return
    readPosition({isEvent: false})
    const initialSeekVal = getPosition()
    moveTo(seekToTime)
    emit(to => to.onSeeking({initialSeekVal, eventData: {date: steadyNow()}, by: 'app'}))
    if (playhead.seekFrom === undefined) emit(to => to.onSeeked({finalSeekValue: seekToTime}))
  },
  getProgress() {
    if (!loaded?.isOpen) return {position: 0, buffered: 0, duration: 0}
    const position = getPosition()
    return {position, buffered: Math.max(position, episodePlayer().bufferedPosition), duration: loaded.duration}
  },
  getDuration: () => loaded?.duration ?? 0,
  getPlaybackSpeed: () => speed,
  setPlaybackSpeed(to) {
    speed = to.speed
    // On iOS setting the rate starts a paused player.
    if (playback.is !== 'paused' && !isStartDue) episodePlayer().playbackRate = speed
    updateInterval()
  },
  setVolume({volume}) {
    episodePlayer().volume = volume
  },
  setLanguage,
  fullScreen,
  minimize,
  enterPictureInPicture,
  setKeepScreenOn(on) {
    const done = on ? activateKeepAwakeAsync(KEEP_AWAKE_TAG) : deactivateKeepAwake(KEEP_AWAKE_TAG)
    done.catch(() => undefined) // rejects if there is no window at the moment
  },
  enablePictureInPictureOnBackground: () => allowPictureInPictureOnLeaving(true),
  disablePictureInPictureOnBackground: () => allowPictureInPictureOnLeaving(false),
}
