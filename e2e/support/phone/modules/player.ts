import type {Loose} from '../engine'
import type {Phone} from '../phone'
import type {StandIns} from '../standIns'
import {request} from './network'

type Source = {uri?: string; headers?: Record<string, string>} | null

const KILOBITS = [0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320] // MPEG-1 layer III
const KILOBITS_OF_LOWER_RATES = [0, 8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160]

/** The duration of an MP3 file with a constant bit rate. */
function secondsOfSound(head: Buffer, size: number): number {
  const start =
    head.toString('latin1', 0, 3) === 'ID3' ? 10 + ((head.readUInt8(6) << 21) | (head.readUInt8(7) << 14) | (head.readUInt8(8) << 7) | head.readUInt8(9)) : 0
  const isLower = ((head.readUInt8(start + 1) >> 3) & 3) !== 3
  const kilobits = (isLower ? KILOBITS_OF_LOWER_RATES : KILOBITS)[head.readUInt8(start + 2) >> 4] || 128
  return ((size - start) * 8) / (kilobits * 1000)
}

function secondsOfVideo(data: Buffer): number {
  const at = data.indexOf('mvhd')
  if (at < 0) return 0
  return data.readUInt8(at + 4) === 1
    ? Number(data.readBigUInt64BE(at + 28)) / data.readUInt32BE(at + 24)
    : data.readUInt32BE(at + 20) / data.readUInt32BE(at + 16)
}

type Size = {width: number; height: number}

/** From the last fields of the track headers, which are 0 for audio. */
function sizeOfVideo(data: Buffer): Size | undefined {
  for (let at = data.indexOf('tkhd'); at >= 0; at = data.indexOf('tkhd', at + 4)) {
    const end = at - 4 + data.readUInt32BE(at - 4)
    const [width, height] = [data.readUInt16BE(end - 8), data.readUInt16BE(end - 4)]
    if (height > 0) return {width, height}
  }
  return undefined
}

type Media = {seconds: number; size?: Size; playlist?: string}

async function readMedia(phone: Phone, {uri = '', headers}: NonNullable<Source>): Promise<Media> {
  const response = uri.startsWith('file:') ? await phone.readFile(uri) : await request(phone, uri, {headers})
  if (!response.ok) throw new Error(`The server answered ${response.status}`)
  const data = Buffer.from(await response.arrayBuffer())
  const text = data.toString('latin1', 0, 7)
  if (text.slice(4, 7) === 'fty') return {seconds: secondsOfVideo(data), size: sizeOfVideo(data)}
  if (text !== '#EXTM3U') return {seconds: secondsOfSound(data, data.length)}
  const playlist = data.toString()
  const lines = playlist.split('\n')
  const lengths = lines.flatMap(line => (line.startsWith('#EXTINF:') ? Number.parseFloat(line.slice(8)) : []))
  if (lengths.length > 0) return {seconds: lengths.reduce((sum, length) => sum + length, 0)}
  const first = lines.find(line => line.trim() && !line.startsWith('#'))
  const {seconds} = first ? await readMedia(phone, {uri: new URL(first.trim(), response.url || uri).href, headers}) : {seconds: 0}
  const [, width, height] = /RESOLUTION=(\d+)x(\d+)/.exec(playlist) ?? []
  return {seconds, playlist, ...(height && {size: {width: Number(width), height: Number(height)}})}
}

const SIZE_DELAY_MS = 200
/** The duration of a stream or an MP3 file is an estimate: it ends earlier. */
const ESTIMATE_ERROR_SECONDS = 1

/** The audio or subtitle tracks of an HLS playlist. */
const languagesOf = (playlist: string, type: 'AUDIO' | 'SUBTITLES') =>
  [...playlist.matchAll(/^#EXT-X-MEDIA:TYPE=(\w+),.*NAME="(.*?)",LANGUAGE="(\w+)"/gm)].flatMap(([, kind, name = '', language = '']) =>
    kind === type ? {language, label: name, name} : [],
  )

/** Expo's video player without output. It loads the real files, and its time advances as in a real player. */
function video(phone: Phone) {
  const {engine} = phone
  const {SharedObject, NativeModule} = engine.classes
  let lastId = 0

  class VideoPlayer extends SharedObject {
    __expo_shared_object_id__ = ++lastId
    status = 'idle'
    duration = 0
    loop = false
    isLive = false
    volume = 1
    muted = false
    preservesPitch = true
    staysActiveInBackground = false
    showNowPlayingNotification = false
    keepScreenOnWhilePlaying = true
    allowsExternalPlayback = true
    isExternalPlaybackActive = false
    audioMixingMode = 'auto'
    availableVideoTracks = engine.own([])
    videoTrack: Loose = null
    availableAudioTracks: Loose = engine.own([])
    availableSubtitleTracks: Loose = engine.own([])
    audioTrack: Loose = null
    private subtitles: Loose = null
    currentLiveTimestamp = null
    currentOffsetFromLive = null
    source: Source = null
    private shouldPlay = false
    private speed = 1
    private at = 0
    private since = 0 // the time at which playback started; 0 while paused
    private updateInterval = 0
    private clock = 0
    private end = 0

    constructor(source: Source) {
      super()
      phone.players.add(this)
      if (source) void this.replaceAsync(source).catch(() => undefined)
    }
    get playing() {
      return this.since > 0
    }
    get currentTime() {
      return this.since > 0 ? Math.min(this.duration, this.at + ((performance.now() - this.since) / 1000) * this.speed) : this.at
    }
    set currentTime(seconds: number) {
      this.at = Math.max(0, this.duration > 0 ? Math.min(seconds, this.duration) : seconds)
      if (this.since > 0) this.since = performance.now()
      this.scheduleEnd()
      this.tick()
    }
    get subtitleTrack() {
      return this.subtitles
    }
    set subtitleTrack(track: Loose) {
      this.subtitles = track
      engine.later(() => this.emitEvent('subtitleTrackChange', {subtitleTrack: track}))
    }
    get bufferedPosition() {
      return this.status === 'readyToPlay' ? this.duration : 0
    }
    get playbackRate() {
      return this.speed
    }
    set playbackRate(rate: number) {
      this.at = this.currentTime
      if (this.since > 0) this.since = performance.now()
      this.speed = rate
      this.scheduleEnd()
    }
    get timeUpdateEventInterval() {
      return this.updateInterval
    }
    set timeUpdateEventInterval(seconds: number) {
      this.updateInterval = seconds
      engine.cancel(this.clock)
      // Android sends time updates even while paused.
      if (seconds > 0) this.clock = engine.later(() => (this.playing || phone.os === 'android') && this.tick(), seconds * 1000, true)
    }
    private emitEvent(name: string, payload: object = {}) {
      engine.enter(() => this.emit(name, engine.own(payload)))
    }
    private tick() {
      if (this.updateInterval > 0)
        this.emitEvent('timeUpdate', {
          currentTime: this.currentTime,
          bufferedPosition: this.bufferedPosition,
          currentLiveTimestamp: null,
          currentOffsetFromLive: null,
        })
    }
    private setStatus(status: string, error?: object) {
      if (status === this.status) return
      const oldStatus = this.status
      this.status = status
      this.emitEvent('statusChange', {status, oldStatus, error})
    }
    private run(on: boolean) {
      if (on === this.playing) return
      this.at = this.currentTime
      this.since = on ? performance.now() : 0
      this.scheduleEnd()
      this.emitEvent('playingChange', {isPlaying: on, oldIsPlaying: !on})
    }
    private scheduleEnd() {
      engine.cancel(this.end)
      if (!this.playing) return
      this.end = engine.later(
        () => {
          this.emitEvent('playToEnd')
          if (this.loop) this.currentTime = 0
          else {
            this.shouldPlay = false
            this.run(false)
          }
        },
        ((this.duration - ESTIMATE_ERROR_SECONDS - this.currentTime) / this.speed) * 1000,
      )
    }
    play() {
      this.shouldPlay = true
      if (this.status === 'readyToPlay') engine.later(() => this.shouldPlay && this.status === 'readyToPlay' && this.run(true), 20)
    }
    pause() {
      this.shouldPlay = false
      engine.later(() => !this.shouldPlay && this.run(false))
    }
    /** Starts or ends buffering, as on a bad network. */
    starve(on: boolean) {
      this.setStatus(on ? 'loading' : 'readyToPlay')
      this.run(!on && this.shouldPlay)
    }
    replay() {
      this.currentTime = 0
      this.play()
    }
    seekBy(seconds: number) {
      this.currentTime += seconds
    }
    replace(source: Source) {
      void this.replaceAsync(source).catch(() => undefined)
    }
    replaceAsync(source: Source) {
      return engine.promise(this.setSource(source))
    }
    private async setSource(source: Source): Promise<void> {
      this.run(false)
      const oldSource = this.source
      this.source = source
      this.at = 0
      this.duration = 0
      this.videoTrack = null
      this.emitEvent('sourceChange', {source, oldSource})
      if (!source?.uri) return this.setStatus('idle')
      this.setStatus('loading')
      void this.load(source)
    }
    private async load(source: NonNullable<Source>) {
      try {
        const {seconds: duration, size, playlist = ''} = await readMedia(phone, source)
        if (this.source !== source) return
        this.duration = duration
        const showSize = () => {
          if (!size || this.source !== source) return
          this.videoTrack = engine.own({id: '1', size})
          this.emitEvent('videoTrackChange', {videoTrack: this.videoTrack, oldVideoTrack: null})
        }
        // iOS only finds out after the video is ready.
        if (phone.os === 'ios') engine.later(showSize, SIZE_DELAY_MS)
        else showSize()
        this.availableAudioTracks = engine.own(languagesOf(playlist, 'AUDIO'))
        this.availableSubtitleTracks = engine.own(languagesOf(playlist, 'SUBTITLES'))
        this.audioTrack = this.availableAudioTracks[0] ?? null
        this.subtitles = null
        this.emitEvent('availableAudioTracksChange')
        this.emitEvent('availableSubtitleTracksChange')
        this.emitEvent('sourceLoad', {videoSource: source, duration, availableVideoTracks: [], availableSubtitleTracks: [], availableAudioTracks: []})
        this.setStatus('readyToPlay')
        if (this.shouldPlay) this.run(true)
      } catch (failure) {
        if (this.source === source) this.setStatus('error', {message: (failure as Error).message})
      }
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

/** The player that is audible now. */
export const sounding = (phone: Phone): Loose => [...phone.players].find(player => player.playing && !player.muted && player.volume > 0)

export const player: StandIns = {ExpoVideo: video}
