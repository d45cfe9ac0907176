import type {Loose} from '../engine'
import type {Phone} from '../phone'
import type {StandIns} from '../standIns'
import {AndroidPlayer} from './androidPlayer'
import {IosPlayer} from './iosPlayer'
import type {Source} from './media'
import type {Button, NativePlayer} from './nativePlayer'
import {serviceOf} from './playbackService'

const SIZE_DELAY_MS = 200

/** Expo's video player without output. It loads the real files, and its time advances as in a real player. */
function video(phone: Phone) {
  const {engine} = phone
  const {SharedObject, NativeModule} = engine.classes
  let lastId = 0

  class VideoPlayer extends SharedObject {
    __expo_shared_object_id__ = ++lastId
    isLive = false
    volume = 1
    muted = false
    preservesPitch = true
    staysActiveInBackground = false
    keepScreenOnWhilePlaying = true
    allowsExternalPlayback = true
    isExternalPlaybackActive = false
    audioMixingMode = 'auto'
    availableVideoTracks = engine.own([])
    videoTrack: Loose = null
    currentLiveTimestamp = null
    currentOffsetFromLive = null
    readonly native: NativePlayer
    private audio: Loose = null
    private subtitles: Loose = null
    private isOnLockScreen = false

    constructor(source: Source) {
      super()
      phone.players.add(this)
      // Events always reach the script after the call that caused them.
      const emit = (name: string, payload: object = {}) => void engine.later(() => this.report(name, payload))
      this.native = phone.os === 'ios' ? new IosPlayer(phone, emit) : new AndroidPlayer(phone, emit)
      void this.native.replace(source)
    }
    private report(name: string, payload: object) {
      if (name === 'sourceChange') {
        this.videoTrack = this.audio = this.subtitles = null
      }
      if (name === 'availableAudioTracksChange') this.audio = this.availableAudioTracks[0] ?? null
      if (name === 'sourceLoad') {
        // iOS only finds out the size after the video is ready.
        if (phone.os === 'ios') engine.later(() => this.showSize(), SIZE_DELAY_MS)
        else this.showSize()
      }
      engine.enter(() => this.emit(name, engine.own(payload)))
    }
    private showSize() {
      const size = this.native.media?.size
      if (!size) return
      this.videoTrack = engine.own({id: '1', size})
      this.report('videoTrackChange', {videoTrack: this.videoTrack, oldVideoTrack: null})
    }

    get status() {
      return this.native.status
    }
    get playing() {
      return this.native.playing
    }
    get duration() {
      return this.native.duration
    }
    get source() {
      return this.native.source
    }
    get bufferedPosition() {
      return this.native.bufferedPosition
    }
    get currentTime() {
      return this.native.currentTime
    }
    set currentTime(seconds: number) {
      this.native.currentTime = seconds
    }
    get playbackRate() {
      return this.native.rate
    }
    set playbackRate(rate: number) {
      this.native.rate = rate
    }
    get timeUpdateEventInterval() {
      return this.native.interval
    }
    set timeUpdateEventInterval(seconds: number) {
      this.native.interval = seconds
    }
    get loop() {
      return this.native.loop
    }
    set loop(on: boolean) {
      this.native.loop = on
    }
    get showNowPlayingNotification() {
      return this.isOnLockScreen
    }
    set showNowPlayingNotification(on: boolean) {
      this.isOnLockScreen = on
      engine.later(() => serviceOf(phone).update())
    }
    get availableAudioTracks() {
      return engine.own(this.native.media?.sounds ?? [])
    }
    get availableSubtitleTracks() {
      return engine.own(this.native.media?.subtitles ?? [])
    }
    get audioTrack() {
      return this.audio
    }
    set audioTrack(track: Loose) {
      this.audio = track
      engine.later(() => this.report('audioTrackChange', {audioTrack: track}))
    }
    get subtitleTrack() {
      return this.subtitles
    }
    set subtitleTrack(track: Loose) {
      this.subtitles = track
      engine.later(() => this.report('subtitleTrackChange', {subtitleTrack: track}))
    }
    play() {
      this.native.play()
    }
    pause() {
      this.native.pause()
    }
    replay() {
      this.native.currentTime = 0
      this.native.play()
    }
    seekBy(seconds: number) {
      this.native.currentTime += seconds
    }
    replace(source: Source) {
      void this.native.replace(source)
    }
    replaceAsync(source: Source) {
      return engine.promise(this.native.replace(source))
    }
    release() {
      this.pause()
      phone.players.delete(this)
    }
  }
  const resolved = () => engine.promise(Promise.resolve(null))
  return Object.assign(new NativeModule(), {
    VideoPlayer,
    VideoThumbnail: class extends engine.classes.SharedRef {},
    isPictureInPictureSupported: () => true,
    getCurrentVideoCacheSize: () => 0,
    setVideoCacheSizeAsync: resolved,
    clearVideoCacheAsync: resolved,
    ViewPrototypes: {
      ExpoVideo_VideoView: {enterFullscreen: resolved, exitFullscreen: resolved, startPictureInPicture: resolved, stopPictureInPicture: resolved},
    },
  })
}

export const player: StandIns = {ExpoVideo: video}

// ---- What the user hears, sees and presses

/** The player that is audible now. */
export const sounding = (phone: Phone): Loose => {
  if (phone.appState === 'background' && serviceOf(phone).isRefused) return undefined
  return [...phone.players].find(({playing, muted, volume}) => playing && !muted && volume > 0)
}

/** The lock screen, which controls the native player directly. Headsets and cars have the same buttons. */
export const lockScreen = (phone: Phone) => {
  const shown: Loose = [...phone.players].find(({showNowPlayingNotification}) => showNowPlayingNotification)
  const native: NativePlayer | undefined = shown?.native
  const {title, artwork} = native?.source?.metadata ?? {}
  return {
    title,
    /** iOS only loads it from the web. */
    artwork: phone.os === 'ios' && !artwork?.startsWith('http') ? undefined : artwork,
    press: (button: Button) => native?.press(button),
    drag: (seconds: number) => native?.drag(seconds),
  }
}

/** The network of the audible player, and how it breaks. */
export const stream = (phone: Phone): Pick<NativePlayer, 'starve' | 'fail'> => {
  const natives = [...phone.players].map(({native}): NativePlayer => native)
  return {
    starve(on) {
      for (const native of natives) native.starve(on)
    },
    fail: message => natives.find(({playing}) => playing)?.fail(message),
  }
}

/** Videos pause when the application leaves the screen; only the episode player stays active. iOS loads again what has failed. */
export const followAppState = (phone: Phone): void => {
  for (const {native, playing, staysActiveInBackground} of phone.players) {
    if (phone.appState === 'active') native.recover?.()
    if (phone.appState === 'background' && playing && !staysActiveInBackground) native.pause()
  }
}
