import {activateKeepAwakeAsync, deactivateKeepAwake} from 'expo-keep-awake'
import type {StatusChangeEventPayload, VideoSource, VideoTrack} from 'expo-video'
import expoVideo from 'expo-video/package.json'
import {Platform} from 'react-native'
import {noteAwake, steadyNow} from '../clock/clock'
import {timer} from '../timer/timer'
import type {Handlers, PlayerClient, PlayerControlModule, Track} from './contract'
import {episodePlayer} from './episodePlayer'
import {silenceFilms} from './films'
import {setLanguage, watchLanguages} from './languages'
import {nativeSource} from './nativeSource'
import {hasJumped, initialPlayback, isAtEnd, type PlaybackEvent, playbackStep} from './playback'
import {allowPictureInPictureOnLeaving, enterPictureInPicture, fullScreen, minimize, watchPresentation} from './presentation'
import {stepsBetween, TIME_STEP_SECONDS} from './timeSteps'

const KEEP_AWAKE_TAG = 'player'
const PAUSED_AFTER_MS = 2000
const FIRST_EVENT_MS = 200 // Android sends the first time event as soon as the interval is set, when the player may not have started yet

const step = TIME_STEP_SECONDS[Platform.OS === 'ios' ? 'ios' : 'android']
const sources = new WeakMap<Track, VideoSource>()

let handlers: Handlers | null = null
let track: Track | null = null
let playback = initialPlayback
let isPauseDue = false // the previous track was unloaded while it was playing, and its `onPause` is still due
let opening: Promise<void> = Promise.resolve()
let speed = 1
let reportedDuration = 0
let playedUntil = 0
let lastTimeAt = 0 // ms, from `steadyNow`
let nextBeat = 0 // s until the next timer is due; 0: none
let pauseTimer: ReturnType<typeof setTimeout> | undefined

/** Asynchronous: never calls back during the call that caused the event. */
const emit = (event: (to: Handlers) => void) => queueMicrotask(() => handlers && event(handlers))

/** expo-video selects the quality itself, so the quality settings have no effect. */
export const client: PlayerClient = {
  get source() {
    return track
  },
  _playerVersion: {version: expoVideo.version},
  abr: {preferredPeakBitRate: 0},
  targetVideoQuality: null,
}

function setPlayback(next: typeof playback) {
  playback = next
  noteAwake(next.is === 'playing')
}

function advance(event: PlaybackEvent) {
  const [next, ...events] = playbackStep(playback, event)
  setPlayback(next)
  const isRemote = event === 'silent tick' || 'isPlaying' in event
  for (const name of events) emit(to => to[name]({isRemote}))
  updateInterval()
  // iOS reports no pause by the system, such as for a phone call, while the buffer is empty. If the player is ready but still not playing after a
  // timeout, it was paused.
  clearTimeout(pauseTimer)
  if (Platform.OS === 'ios' && playback.is === 'waiting' && playback.status === 'readyToPlay')
    pauseTimer = setTimeout(() => advance('silent tick'), PAUSED_AFTER_MS)
}

/**
 * Sets the interval of the player's time events. Android measures real time and also sends them while paused, iOS measures media time. In the
 * background Android pauses JavaScript timers, so these events run ours, also between two episodes and while casting.
 */
function updateInterval() {
  const requested = playback.is === 'paused' ? nextBeat : Platform.OS === 'ios' ? step : step / speed
  const player = episodePlayer()
  if (player.timeUpdateEventInterval === requested) return
  lastTimeAt = steadyNow()
  player.timeUpdateEventInterval = requested
}

function reportDuration() {
  const {duration} = episodePlayer()
  if (!(duration > 0) || duration === reportedDuration) return
  reportedDuration = duration
  emit(to => to.onDurationChange({duration: duration * 1000}))
}

function reportSeek(from: number, to: number) {
  playedUntil = to
  emit(listener => listener.onSeeking({initialSeekVal: from, eventData: {date: steadyNow()}}))
  emit(listener => listener.onSeeked({finalSeekValue: to}))
}

function reportTime(position: number) {
  const now = steadyNow()
  if (playback.is === 'playing' && hasJumped(playedUntil, position, (now - lastTimeAt) / 1000, speed)) reportSeek(playedUntil, position)
  for (const currentTime of stepsBetween(playedUntil, position, step)) handlers?.onTimeChanged({currentTime})
  playedUntil = position
  lastTimeAt = now
}

function reportQualities(tracks: VideoTrack[]) {
  const qualities = tracks.map(({peakBitrate, averageBitrate}, uid) => ({uid, bandwidth: peakBitrate ?? averageBitrate ?? 0}))
  if (qualities.length > 0) emit(to => to.onMediaTrackList({subType: 'add', trackType: 'video', track: qualities}))
}

function reportStatus({status, error}: Pick<StatusChangeEventPayload, 'status' | 'error'>) {
  const wasPlaying = playback.is !== 'paused'
  advance({status})
  if (!track) return // a late event of the previous track
  if (status === 'readyToPlay') {
    reportDuration()
    emit(to => to.onReadyStateChange({readyState: 4}))
    emit(to => to.onCanPlay())
  }
  if (status === 'error') emit(to => to.onError({message: error?.message ?? 'The stream cannot be played', wasPlaying}))
}

function watchPlayer() {
  const player = episodePlayer()
  player.addListener('statusChange', reportStatus)
  player.addListener('playingChange', ({isPlaying}) => {
    if (!track) return // see above
    advance({isPlaying, isAtEnd: isAtEnd(player.currentTime, reportedDuration)})
    if (isPlaying) reportDuration()
  })
  player.addListener('sourceLoad', ({availableVideoTracks}) => {
    if (!track) return
    emit(to => to.onLoadedData())
    reportDuration()
    reportQualities(availableVideoTracks)
  })
  player.addListener('videoTrackChange', ({videoTrack}) => {
    const bandwidth = videoTrack?.peakBitrate ?? videoTrack?.averageBitrate
    if (bandwidth) emit(to => to.onActiveQualityChanged({subType: 'changed', qualities: {bandwidth}}))
  })
  watchLanguages(languages => track && emit(to => to.onLanguagesChange(languages)))
  player.addListener('playToEnd', () => {
    if (!track) return
    // `playingChange` follows. It would look like a pause if the track is shorter than its reported duration.
    advance({isPlaying: false, isAtEnd: true})
    emit(to => to.onEnd({date: steadyNow()}))
  })
  player.addListener('timeUpdate', ({currentTime}) => {
    const isFirst = steadyNow() - lastTimeAt < FIRST_EVENT_MS
    if (Platform.OS === 'android' && !player.playing && !isFirst) advance('silent tick')
    if (track && playback.is !== 'paused') reportTime(currentTime)
    else lastTimeAt = steadyNow()
    timer.beat()
  })
  if (Platform.OS === 'android')
    timer.beatWith(seconds => {
      nextBeat = seconds
      updateInterval()
    })
}

function unload() {
  track = null
  reportedDuration = 0
  playedUntil = 0
  isPauseDue ||= playback.is !== 'paused'
  setPlayback({...playback, is: 'paused'})
  updateInterval()
  episodePlayer().pause()
}

function open(source: VideoSource, startSeconds = 0) {
  const player = episodePlayer()
  const requested = track
  opening = player.replaceAsync(source).then(
    () => {
      if (startSeconds > 0 && track === requested) player.currentTime = startSeconds // before that, it would seek in the previous source
    },
    error => {
      if (track !== requested) return
      const wasPlaying = playback.is !== 'paused'
      advance({command: 'pause'})
      emit(to => to.onError({message: String(error), wasPlaying}))
    },
  )
}

/** Waits until the new track has replaced the previous one, which would otherwise play. */
async function start() {
  const requested = track
  advance({command: 'play'})
  await opening
  if (track !== requested || playback.is === 'paused') return
  const player = episodePlayer()
  if (player.playbackRate !== speed) player.playbackRate = speed
  silenceFilms()
  player.play()
}

export const PlayerControl: PlayerControlModule = {
  async setup({playerClient: _, ...to}) {
    const isFirst = !handlers
    if (isFirst) {
      watchPlayer()
      watchPresentation((presentationMode, previousPresentationMode) =>
        emit(listener => listener.onPresentationModeChange({presentationMode, previousPresentationMode})),
      )
    }
    handlers = to
    // An episode that was loaded before `setup` has reported neither its duration nor an error yet.
    if (track && isFirst) setTimeout(() => reportStatus(episodePlayer()))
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
    emit(to => to.onSourceChange())
    emit(to => to.onLoadStart())
    if (shouldPauseOnLoad && isPauseDue) emit(to => to.onPause({isRemote: false}))
    isPauseDue = false
    open(sources.get(next) ?? next.url)
    if (!shouldPauseOnLoad) void start()
  },
  clearSource() {
    unload()
    isPauseDue = false
    open(null)
    episodePlayer().showNowPlayingNotification = false // otherwise an empty player still shows its last track there
  },
  getCurrentSourceUrl: () => track?.url ?? null,
  async play() {
    if (!track) return
    // After an error expo-video needs the source again.
    if (playback.status === 'error') open(sources.get(track) ?? track.url, playedUntil)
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
    return {position: currentTime, buffered: Math.max(currentTime, bufferedPosition), duration: reportedDuration}
  },
  getDuration: () => reportedDuration,
  getPlaybackSpeed: () => speed,
  setPlaybackSpeed(to) {
    speed = to.speed
    // On iOS setting the rate starts a paused player.
    if (playback.is !== 'paused') episodePlayer().playbackRate = speed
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
