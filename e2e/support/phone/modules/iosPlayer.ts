import type {Phone} from '../phone'
import {type Media, readMedia, type Source} from './media'
import {type Button, conditionsOf, type Emit, MainThread, type NativePlayer, Playhead, realEnd, type Status, timeUpdate} from './nativePlayer'

/** AVPlayerItem. `isEmpty`: the buffer has run out. */
type Item = {source: NonNullable<Source>; media: Media | null; error?: string; isReady: boolean; isEmpty: boolean; playhead: Playhead}
/** AVPlayer's `timeControlStatus`, and why it waits. */
type Control = 'paused' | 'playing' | 'stalled' | 'noItem'

/** Of a stream, little is loaded ahead. */
const AHEAD_SECONDS = 4
const REFILL_MS = 50
/** `NowPlayingManager.swift` ignores what the application asks for. */
const SKIPS: Partial<Record<Button, number>> = {forward: 10, back: -10}

/**
 * `VideoPlayer.swift`, `VideoPlayerObserver.swift` and `VideoSourceLoader.swift`. The previous item stays, and plays on, until the next one is
 * loaded. AVPlayer reports the old time until a seek has arrived, waits for data by itself, and keeps its rate when the item is replaced.
 */
export class IosPlayer implements NativePlayer {
  status: Status = 'idle'
  playing = false
  loop = false
  private item: Item | null = null
  private avRate = 0 // 0 while paused
  private defaultRate = 1
  private seeking = 0
  private end = 0
  private seconds = 0
  private clock = 0
  private readonly main: MainThread
  // The library's loader and observer:
  private lastLoad = 0
  private isLoading = false
  private isLoadingAsynchronously = false
  private isReplacing = false
  private timeToApply: number | null = null

  constructor(
    private readonly phone: Phone,
    private readonly emit: Emit,
  ) {
    this.main = new MainThread(phone.engine)
  }

  get media() {
    return this.item?.isReady ? this.item.media : null
  }
  get source() {
    return this.item?.source ?? null
  }
  get duration() {
    return this.media?.seconds ?? 0
  }

  // ---- AVPlayer

  private get control(): Control {
    if (this.avRate === 0) return 'paused'
    const {item} = this
    if (!item) return 'noItem'
    const hasEnded = item.media && item.playhead.position >= realEnd(item.media)
    return item.isReady && !item.isEmpty && !(hasEnded && this.seeking) ? 'playing' : 'stalled'
  }

  private update(change: () => void): void {
    const before = this.control
    change()
    const {control} = this
    this.item?.playhead.run(control === 'playing', this.avRate)
    this.scheduleEnd()
    if (control === before) return
    this.main.post(() => this.onTimeControlStatusChanged())
    if (control === 'playing' || before === 'playing') this.main.post(() => this.reportTime())
  }

  private scheduleEnd(): void {
    const {engine} = this.phone
    engine.cancel(this.end)
    const {item} = this
    if (this.control !== 'playing' || !item?.media || this.seeking) return
    const seconds = (realEnd(item.media) - item.playhead.position) / this.avRate
    this.end = engine.later(() => {
      this.update(() => {
        this.avRate = 0
      })
      this.main.post(() => {
        this.emit('playToEnd')
        if (!this.loop) return
        this.seekTo(0)
        this.play()
      })
    }, seconds * 1000)
  }

  private isBuffered({source, playhead}: Item, seconds: number): boolean {
    const ahead = seconds - playhead.position
    return source.uri?.startsWith('file:') || (ahead >= -1 && ahead <= AHEAD_SECONDS)
  }

  /** Until the seek arrives, the item plays on at the old time. A new seek cancels the one before. */
  private seekTo(seconds: number, onArrival?: () => void): void {
    const {item, phone} = this
    if (!item) return
    phone.engine.cancel(this.seeking)
    const target = Math.min(Math.max(0, seconds), item.media?.seconds ?? seconds)
    phone.engine.cancel(this.end)
    this.seeking = phone.engine.later(() => {
      const isLoaded = this.isBuffered(item, target)
      this.update(() => {
        this.seeking = 0
        item.playhead.moveTo(target)
      })
      this.main.post(() => this.reportTime())
      if (!isLoaded) this.refill(item)
      onArrival?.()
    }, conditionsOf(phone).seekMs)
  }
  private refill(item: Item): void {
    this.setEmpty(item, true)
    this.phone.engine.later(() => this.setEmpty(item, false), REFILL_MS)
  }

  private setEmpty(item: Item, isEmpty: boolean): void {
    if (item.isEmpty === isEmpty) return
    this.update(() => {
      item.isEmpty = isEmpty
    })
    this.main.post(() => this.setStatus(item.isEmpty ? 'loading' : 'readyToPlay'))
  }

  private replaceCurrentItem(item: Item | null): void {
    this.phone.engine.cancel(this.seeking)
    this.seeking = 0
    this.update(() => {
      this.item = item
    })
    this.emit('sourceChange', {source: item?.source ?? null})
    if (!item) {
      this.setStatus('idle')
      return
    }
    this.phone.engine.later(() => {
      if (this.item !== item) return
      if (item.error) return this.breakOff(item, item.error)
      this.update(() => {
        item.isReady = true
      })
      this.main.post(() => {
        const none = {availableVideoTracks: [], availableSubtitleTracks: [], availableAudioTracks: []}
        this.emit('sourceLoad', {videoSource: item.source, duration: item.media?.seconds, ...none})
        this.emit('availableSubtitleTracksChange')
        this.emit('availableAudioTracksChange')
        this.setStatus('readyToPlay')
      })
    }, 5)
  }

  /** The rate stays: a later item starts to play by itself. */
  private breakOff(item: Item, error: string): void {
    this.update(() => Object.assign(item, {error, isReady: false}))
    this.setStatus('error', error)
  }

  // ---- The library

  private setStatus(status: Status, error?: string): void {
    if ((status !== 'loading' && this.isLoadingAsynchronously) || status === this.status) return
    const oldStatus = this.status
    this.status = status
    this.emit('statusChange', {status, oldStatus, ...(error && {error: {message: error}})})
  }

  private setPlaying(isPlaying: boolean): void {
    if (isPlaying === this.playing) return
    this.playing = isPlaying
    this.emit('playingChange', {isPlaying, oldIsPlaying: !isPlaying})
  }

  private onTimeControlStatusChanged(): void {
    const {control, item} = this
    if (item?.error) this.setPlaying(false)
    else this.followControl(control, item)
  }
  private followControl(control: Control, item: Item | null): void {
    if (control === 'noItem') this.setStatus('idle')
    else if (control === 'stalled') this.setStatus('loading')
    else if (item && !item.isEmpty) this.setStatus('readyToPlay')
    this.setPlaying(control === 'playing')
  }

  private cancelLoad(): void {
    this.lastLoad++
    if (!this.isLoading) return
    this.isLoading = false
    this.main.post(() => {
      this.isLoadingAsynchronously = false
      this.setStatus('idle')
    })
  }

  async replace(source: Source): Promise<void> {
    this.cancelLoad()
    if (!source?.uri) {
      this.main.post(() => {
        this.replaceCurrentItem(null)
        Object.assign(this, {timeToApply: null, isReplacing: false})
      })
      return
    }
    const load = this.lastLoad
    Object.assign(this, {isReplacing: true, isLoading: true})
    this.main.post(() => {
      this.isLoadingAsynchronously = true
      this.setStatus('loading')
    })
    const item: Item = {source, media: null, isReady: false, isEmpty: false, playhead: new Playhead()}
    try {
      item.media = await readMedia(this.phone, source)
    } catch (failure) {
      item.error = (failure as Error).message // reported by the item itself
    }
    if (load !== this.lastLoad) return
    this.isLoading = false
    // The script goes on before the item has been replaced.
    this.main.post(() => {
      this.isLoadingAsynchronously = false
    })
    this.main.post(() => {
      this.replaceCurrentItem(item)
      this.isReplacing = false
      if (this.timeToApply !== null) this.seekTo(this.timeToApply)
      this.timeToApply = null
    })
  }

  play() {
    this.update(() => {
      this.avRate = this.defaultRate
    })
  }
  pause() {
    this.update(() => {
      this.avRate = 0
    })
  }
  get currentTime() {
    return this.item?.playhead.position ?? 0
  }
  set currentTime(seconds: number) {
    if (this.isReplacing) this.timeToApply = seconds
    else this.seekTo(seconds)
  }
  get bufferedPosition() {
    const {item} = this
    if (!item) return -1
    const {position} = item.playhead
    const loaded = item.source.uri?.startsWith('file:') ? Number.POSITIVE_INFINITY : position + AHEAD_SECONDS
    return item.isReady && !item.isEmpty ? Math.min(loaded, this.duration) : 0
  }
  get rate() {
    return this.defaultRate
  }
  /** Also starts a paused player. */
  set rate(rate: number) {
    this.defaultRate = rate
    this.update(() => {
      this.avRate = rate
    })
    this.interval = this.seconds
  }

  /** Time events follow the time of the media. They also come when playback starts, stops or jumps. */
  get interval() {
    return this.seconds
  }
  set interval(seconds: number) {
    this.seconds = seconds
    const {engine} = this.phone
    engine.cancel(this.clock)
    if (seconds > 0) this.clock = engine.later(() => this.control === 'playing' && this.reportTime(), (seconds * 1000) / this.defaultRate, true)
  }
  private reportTime(): void {
    if (this.seconds > 0) this.emit('timeUpdate', timeUpdate(this.currentTime, this.bufferedPosition))
  }

  // ---- From outside the application

  /** The library loads a broken stream again. It plays on if it was playing, since the rate stays. */
  recover(): void {
    const {item, currentTime} = this
    if (!item?.error) return
    void this.replace(item.source)
    this.currentTime = currentTime
  }

  press(button: Button): void {
    const seconds = SKIPS[button]
    if (seconds) this.seekTo(this.currentTime + seconds)
    else if (button === 'play' && this.avRate === 0) this.play()
    else if (button === 'pause') this.pause()
  }
  drag(seconds: number): void {
    this.seekTo(seconds, () => this.play())
  }
  starve(on: boolean): void {
    if (this.item) this.setEmpty(this.item, on)
  }
  fail(message: string): void {
    if (this.item) this.breakOff(this.item, message)
  }
}
