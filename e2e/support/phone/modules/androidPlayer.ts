import type {Phone} from '../phone'
import {type Media, readMedia, type Source} from './media'
import {type Button, conditionsOf, type Emit, MainThread, type NativePlayer, Playhead, realEnd, type Status, timeUpdate} from './nativePlayer'
import {serviceOf} from './playbackService'

type State = 'idle' | 'buffering' | 'ready' | 'ended'
/** ExoPlayer's own state. `isWanted`: it plays as soon as it can. */
type Info = {item: Source; media: Media | null; state: State; isWanted: boolean; error: string | null}

const STATUS: Record<State, Status> = {idle: 'idle', buffering: 'loading', ready: 'readyToPlay', ended: 'idle'}
const AHEAD_SECONDS = 50
/** The library passes 30 and 15 from the application to ExoPlayer. */
const SKIPS: Partial<Record<Button, number>> = {forward: 30, back: -15}

/**
 * `VideoPlayer.kt`. ExoPlayer calls its listeners during a change, in the order of `ExoPlayerImpl.updatePlaybackInfo`, and has the new position as
 * soon as a seek begins. An empty player counts as ended.
 */
export class AndroidPlayer implements NativePlayer {
  status: Status = 'idle'
  playing = false
  duration = 0
  loop = false
  private info: Info = {item: null, media: null, state: 'idle', isWanted: false, error: null}
  private readonly playhead = new Playhead()
  private readonly main: MainThread
  private isLoadingNewSource = false
  private speed = 1
  private seconds = 0
  private clock = 0
  private filling = 0
  private end = 0

  constructor(
    private readonly phone: Phone,
    private readonly emit: Emit,
  ) {
    this.main = new MainThread(phone.engine)
  }

  get media() {
    return this.info.media
  }
  get source() {
    return this.info.item
  }
  get wantsToPlay() {
    return this.info.isWanted
  }
  private get isPlaying() {
    return this.info.state === 'ready' && this.info.isWanted
  }

  // ---- ExoPlayer

  private update(change: Partial<Info>, position?: number): void {
    const before = this.info
    const wasPlaying = this.isPlaying
    this.info = {...before, ...change}
    const {item, media, state, error, isWanted} = this.info
    if (position !== undefined) this.playhead.moveTo(position)
    this.playhead.run(this.isPlaying, this.speed)
    this.scheduleEnd()

    if (item !== before.item) this.duration = 0
    if (error !== before.error) {
      if (error) this.duration = 0
      this.setStatus(error ? 'error' : STATUS[state], error)
    }
    if (media !== before.media && media) this.onTracksChanged(media)
    if (state !== before.state && !(state === 'idle' && error)) {
      if (state === 'ready' && media) this.duration = media.seconds
      this.setStatus(STATUS[state], null)
    }
    if (this.isPlaying !== wasPlaying) {
      this.playing = this.isPlaying
      this.emit('playingChange', {isPlaying: this.playing, oldIsPlaying: !this.playing})
    }
    if (item !== before.item || state !== before.state || isWanted !== before.isWanted) this.main.post(() => serviceOf(this.phone).update())
  }

  private setStatus(status: Status, error: string | null): void {
    const oldStatus = this.status
    this.status = status
    if (!error && this.info.state === 'ended') this.emit('playToEnd')
    if (status !== oldStatus) this.emit('statusChange', {status, oldStatus, ...(error && {error: {message: error}})})
  }

  private onTracksChanged(media: Media): void {
    this.duration = media.seconds
    if (this.isLoadingNewSource) {
      const none = {availableVideoTracks: [], availableSubtitleTracks: [], availableAudioTracks: []}
      this.emit('sourceLoad', {videoSource: this.info.item, duration: this.duration, ...none})
      this.isLoadingNewSource = false
    }
    this.emit('availableSubtitleTracksChange')
    this.emit('availableAudioTracksChange')
  }

  private scheduleEnd(): void {
    const {engine} = this.phone
    engine.cancel(this.end)
    const {media} = this.info
    if (!this.isPlaying || !media) return
    const seconds = (realEnd(media) - this.playhead.position) / this.speed
    this.end = engine.later(() => {
      if (!this.loop) return this.update({state: 'ended'})
      this.emit('playToEnd')
      this.update({}, 0)
    }, seconds * 1000)
  }

  private seekTo(seconds: number): void {
    const {state, media} = this.info
    const target = Math.max(0, media ? Math.min(seconds, media.seconds) : seconds)
    this.update(state === 'ready' || (state === 'ended' && this.info.item) ? {state: 'buffering'} : {}, target)
    if (media) this.fill(conditionsOf(this.phone).seekMs)
  }

  /** Buffers for this long. */
  private fill(ms: number): void {
    const {engine} = this.phone
    engine.cancel(this.filling)
    this.filling = engine.later(() => {
      const {media, state} = this.info
      if (!media || state !== 'buffering') return
      this.update({state: this.playhead.position >= realEnd(media) ? 'ended' : 'ready'})
    }, ms)
  }

  private async load(item: NonNullable<Source>): Promise<void> {
    const isCurrent = () => this.info.item === item
    try {
      const media = await readMedia(this.phone, item)
      this.main.post(() => {
        if (!isCurrent()) return
        this.update({media})
        this.fill(5)
      })
    } catch (failure) {
      this.main.post(() => isCurrent() && this.breakOff((failure as Error).message))
    }
  }

  private breakOff(error: string): void {
    this.phone.engine.cancel(this.filling)
    this.update({state: 'idle', error})
  }

  private prepare(): void {
    const {item, state} = this.info
    if (state === 'idle') this.update({error: null, state: item ? 'buffering' : 'ended'})
  }

  // ---- The library

  replace(source: Source): Promise<void> {
    return new Promise(resolve =>
      this.main.post(() => {
        this.phone.engine.cancel(this.filling)
        const {state} = this.info
        if (source?.uri) {
          const item = {...source}
          this.update({item, media: null, state: state === 'idle' ? 'idle' : 'buffering'}, 0)
          this.prepare()
          this.emit('sourceChange', {source})
          this.isLoadingNewSource = true
          void this.load(item)
        } else {
          if (this.info.item) this.update({item: null, media: null, state: state === 'idle' ? 'idle' : 'ended'}, 0)
          this.prepare()
          this.isLoadingNewSource = false
        }
        resolve()
      }),
    )
  }
  play() {
    this.main.post(() => this.update({isWanted: true}))
  }
  pause() {
    this.main.post(() => this.update({isWanted: false}))
  }

  /** The script waits until the main thread has answered, so that it always reads the newest position. */
  get currentTime() {
    this.main.runDue()
    return Math.min(this.playhead.position, this.info.media ? this.info.media.seconds : Number.POSITIVE_INFINITY)
  }
  set currentTime(seconds: number) {
    this.main.post(() => this.seekTo(seconds))
  }
  get bufferedPosition() {
    this.main.runDue()
    const {item, media, state} = this.info
    if (!item) return -1
    return state === 'buffering' ? 0 : Math.min(media?.seconds ?? 0, this.playhead.position + AHEAD_SECONDS)
  }
  get rate() {
    return this.speed
  }
  set rate(speed: number) {
    this.speed = speed
    this.main.post(() => this.update({}))
  }

  /** The clock of the time events measures real time, and also runs while the player is paused. */
  get interval() {
    return this.seconds
  }
  set interval(seconds: number) {
    if (seconds === this.seconds) return
    const wasRunning = this.seconds > 0
    this.seconds = seconds
    const {engine} = this.phone
    engine.cancel(this.clock)
    if (seconds <= 0) return
    const tick = () => this.main.post(() => this.emit('timeUpdate', timeUpdate(this.currentTime, this.bufferedPosition)))
    if (!wasRunning) tick()
    this.clock = engine.later(tick, seconds * 1000, true)
  }

  // ---- From outside the application

  press(button: Button): void {
    serviceOf(this.phone).notePress()
    this.main.post(() => {
      const seconds = SKIPS[button]
      if (seconds) return this.seekTo(this.playhead.position + seconds)
      if (button === 'previous') return this.seekTo(0)
      if (button === 'play') {
        this.prepare()
        if (this.info.state === 'ended') this.seekTo(0)
      }
      this.update({isWanted: button === 'play'})
    })
  }
  drag(seconds: number): void {
    serviceOf(this.phone).notePress()
    this.main.post(() => this.seekTo(seconds))
  }
  starve(on: boolean): void {
    this.main.post(() => {
      this.phone.engine.cancel(this.filling)
      if (on && this.info.state === 'ready') this.update({state: 'buffering'})
      if (!on && this.info.state === 'buffering' && this.info.media) this.update({state: 'ready'})
    })
  }
  fail(message: string): void {
    this.main.post(() => this.breakOff(message))
  }
}
