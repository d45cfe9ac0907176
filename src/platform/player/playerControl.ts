import {activateKeepAwakeAsync, deactivateKeepAwake} from 'expo-keep-awake'
import type {VideoSource, VideoTrack} from 'expo-video'
import expoVideo from 'expo-video/package.json'
import {Platform} from 'react-native'
import {steadyNow} from '../clock/clock'
import {timer} from '../timer/timer'
import type {Handlers, PlayerClient, PlayerControlModule, Track} from './contract'
import {episodePlayer} from './episodePlayer'
import {silenceFilms} from './films'
import {setLanguage, watchLanguages} from './languages'
import {nativeSource} from './nativeSource'
import {hasJumped, initialPlayback, type PlaybackEvent, playbackStep} from './playback'
import {allowPictureInPictureOnLeaving, enterPictureInPicture, fullScreen, minimize, watchPresentation} from './presentation'
import {stepsBetween, TIME_STEP_SECONDS} from './timeSteps'

const KEEP_AWAKE_TAG = 'player'
const SILENT_MS = 2000
const SECONDS_BEFORE_END = 0.5 // a track that stops here has ended

const step = TIME_STEP_SECONDS[Platform.OS === 'ios' ? 'ios' : 'android']
const sources = new WeakMap<Track, VideoSource>()

let handlers: Handlers | null = null
let track: Track | null = null
let playback = initialPlayback
let owesPause = false // the former track was heard until it was taken away
let opening: Promise<void> = Promise.resolve()
let speed = 1
let toldDuration = 0
let heardUntil = 0
let heardAt = 0 // ms, by the steady clock
let nextBeat = 0 // s, until a timer is due; 0: none
let silence: ReturnType<typeof setTimeout> | undefined

/** Never within the command that caused it. */
const tell = (event: (to: Handlers) => void) => queueMicrotask(() => handlers && event(handlers))

/** The kit chooses the quality by itself; the wishes are kept and have no effect. */
export const client: PlayerClient = {
  get source() {
    return track
  },
  _playerVersion: {version: expoVideo.version},
  abr: {preferredPeakBitRate: 0},
  targetVideoQuality: null,
}

function advance(event: PlaybackEvent) {
  const [next, ...told] = playbackStep(playback, event)
  playback = next
  const isRemote = event === 'silent tick' || 'sounds' in event
  for (const name of told) tell(to => to[name]({isRemote}))
  setRhythm()
  // iOS says nothing of a pause from outside, as by a call, while the buffer is empty. What could play by now, and does not, has been paused.
  clearTimeout(silence)
  if (Platform.OS === 'ios' && playback.is === 'waiting' && playback.status === 'readyToPlay') silence = setTimeout(() => advance('silent tick'), SILENT_MS)
}

/**
 * The interval of the player's time events. Android counts real time and sends them while paused too, iOS counts media time. In the background
 * Android pauses script timers: these events run ours, also between two episodes and while a receiver plays.
 */
function setRhythm() {
  const wanted = playback.is === 'paused' ? nextBeat : Platform.OS === 'ios' ? step : step / speed
  const player = episodePlayer()
  if (player.timeUpdateEventInterval === wanted) return
  heardAt = steadyNow()
  player.timeUpdateEventInterval = wanted
}

function reportDuration() {
  const {duration} = episodePlayer()
  if (!(duration > 0) || duration === toldDuration) return
  toldDuration = duration
  tell(to => to.onDurationChange({duration: duration * 1000}))
}

function reportSeek(from: number, to: number) {
  heardUntil = to
  tell(told => told.onSeeking({initialSeekVal: from, eventData: {date: steadyNow()}}))
  tell(told => told.onSeeked({finalSeekValue: to}))
}

function reportTime(position: number) {
  const now = steadyNow()
  if (playback.is === 'playing' && hasJumped(heardUntil, position, (now - heardAt) / 1000, speed)) reportSeek(heardUntil, position)
  for (const currentTime of stepsBetween(heardUntil, position, step)) handlers?.onTimeChanged({currentTime})
  heardUntil = position
  heardAt = now
}

function reportQualities(tracks: VideoTrack[]) {
  const qualities = tracks.map(({peakBitrate, averageBitrate}, uid) => ({uid, bandwidth: peakBitrate ?? averageBitrate ?? 0}))
  if (qualities.length > 0) tell(to => to.onMediaTrackList({subType: 'add', trackType: 'video', track: qualities}))
}

function watchPlayer() {
  const player = episodePlayer()
  player.addListener('statusChange', ({status, error}) => {
    advance({status})
    if (status === 'readyToPlay') {
      reportDuration()
      tell(to => to.onReadyStateChange({readyState: 4}))
      tell(to => to.onCanPlay())
    }
    if (status === 'error') tell(to => to.onError({message: error?.message ?? 'The stream cannot be played'}))
  })
  player.addListener('playingChange', ({isPlaying}) => {
    const isAtEnd = toldDuration > 0 && player.currentTime > toldDuration - SECONDS_BEFORE_END
    advance({sounds: isPlaying, isAtEnd})
    if (isPlaying) reportDuration()
  })
  player.addListener('sourceLoad', ({availableVideoTracks}) => {
    if (!track) return
    tell(to => to.onLoadedData())
    reportDuration()
    reportQualities(availableVideoTracks)
  })
  player.addListener('videoTrackChange', ({videoTrack}) => {
    const bandwidth = videoTrack?.peakBitrate ?? videoTrack?.averageBitrate
    if (bandwidth) tell(to => to.onActiveQualityChanged({subType: 'changed', qualities: {bandwidth}}))
  })
  watchLanguages(languages => track && tell(to => to.onLanguagesChange(languages)))
  player.addListener('playToEnd', () => {
    if (track) tell(to => to.onEnd({date: steadyNow()}))
  })
  player.addListener('timeUpdate', ({currentTime}) => {
    if (Platform.OS === 'android' && !player.playing) advance('silent tick')
    if (track && playback.is !== 'paused') reportTime(currentTime)
    else heardAt = steadyNow()
    timer.beat()
  })
  if (Platform.OS === 'android')
    timer.beatWith(seconds => {
      nextBeat = seconds
      setRhythm()
    })
}

function unload() {
  track = null
  toldDuration = 0
  heardUntil = 0
  owesPause ||= playback.is !== 'paused'
  playback = {...playback, is: 'paused'}
  setRhythm()
  episodePlayer().pause()
}

function open(source: VideoSource, startSeconds = 0) {
  const player = episodePlayer()
  const wanted = track
  opening = player.replaceAsync(source).then(
    () => {
      if (startSeconds > 0 && track === wanted) player.currentTime = startSeconds // set earlier, it would go with the former source
    },
    failure => {
      if (track !== wanted) return
      advance({command: 'pause'})
      tell(to => to.onError({message: String(failure)}))
    },
  )
}

/** Until the new track is in its place, the player would play the former one. */
async function start() {
  const wanted = track
  advance({command: 'play'})
  await opening
  if (track !== wanted || playback.is === 'paused') return
  const player = episodePlayer()
  if (player.playbackRate !== speed) player.playbackRate = speed
  silenceFilms()
  player.play()
}

export const PlayerControl: PlayerControlModule = {
  async setup({playerClient: _, ...to}) {
    if (!handlers) {
      watchPlayer()
      watchPresentation((presentationMode, previousPresentationMode) =>
        tell(told => told.onPresentationModeChange({presentationMode, previousPresentationMode})),
      )
    }
    handlers = to
    // An episode that was loaded before this has told nobody that it is ready.
    if (track) setTimeout(reportDuration)
  },
  getPlayer: () => handlers && client,
  async createTrack({id, ...about}) {
    const made = {id, url: about.url, sources: [{type: about.mime}]}
    sources.set(made, nativeSource(about))
    return made
  },
  load({track: next, shouldPauseOnLoad}) {
    unload()
    track = next
    const player = episodePlayer()
    if (!player.showNowPlayingNotification) player.showNowPlayingNotification = true
    tell(to => to.onSourceChange())
    tell(to => to.onLoadStart())
    if (shouldPauseOnLoad && owesPause) tell(to => to.onPause({isRemote: false}))
    owesPause = false
    open(sources.get(next) ?? next.url)
    if (!shouldPauseOnLoad) void start()
  },
  clearSource() {
    unload()
    owesPause = false
    open(null)
    episodePlayer().showNowPlayingNotification = false // an empty player would still show its last track there
  },
  getCurrentSourceUrl: () => track?.url ?? null,
  async play() {
    if (!track) return
    // After a failure the kit needs the source again.
    if (playback.status === 'error') open(sources.get(track) ?? track.url, heardUntil)
    void start()
  },
  async pause() {
    episodePlayer().pause()
    advance({command: 'pause'})
  },
  async reset() {
    unload()
    open(null)
  },
  async seek({seekToTime}) {
    if (!track) return
    const from = episodePlayer().currentTime
    episodePlayer().currentTime = seekToTime
    reportSeek(from, seekToTime)
  },
  getProgress() {
    if (!track) return {position: 0, buffered: 0, duration: 0}
    const {currentTime, bufferedPosition} = episodePlayer()
    return {position: currentTime, buffered: Math.max(currentTime, bufferedPosition), duration: toldDuration}
  },
  getDuration: () => toldDuration,
  getPlaybackSpeed: () => speed,
  setPlaybackSpeed(to) {
    speed = to.speed
    // On iOS a rate starts a player that is paused.
    if (playback.is !== 'paused') episodePlayer().playbackRate = speed
    setRhythm()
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
    done.catch(() => undefined) // there may be no window to keep awake just now
  },
  enablePictureInPictureOnBackground: () => allowPictureInPictureOnLeaving(true),
  disablePictureInPictureOnBackground: () => allowPictureInPictureOnLeaving(false),
}
