import type {Engine, Loose} from '../engine'
import type {Phone} from '../phone'
import type {Media, Source} from './media'

// What the simulated players of both systems have in common. `androidPlayer.ts` and `iosPlayer.ts` follow the native source of expo-video, of
// ExoPlayer and of AVPlayer: read it there before you change them.

export type Status = 'idle' | 'loading' | 'readyToPlay' | 'error'
/** On Android "previous" exists on the lock screen, on headsets and in cars. */
export type Button = 'play' | 'pause' | 'forward' | 'back' | 'previous'
export type Emit = (event: string, payload?: object) => void

/** The player behind the script's object. */
export type NativePlayer = {
  readonly status: Status
  readonly playing: boolean
  readonly duration: number
  readonly media: Media | null
  readonly source: Source
  readonly bufferedPosition: number
  currentTime: number
  rate: number
  interval: number
  loop: boolean
  play(): void
  pause(): void
  replace(source: Source): Promise<void>
  /** A button on the lock screen, on a headset or in a car. */
  press(button: Button): void
  /** The progress bar on the lock screen. */
  drag(seconds: number): void
  /** The stream stops or arrives again, as on a bad network. */
  starve(on: boolean): void
  /** The stream breaks off. */
  fail(message: string): void
  /** The application has returned to the foreground. */
  recover?(): void
}

/** The duration of a stream or an MP3 file is an estimate: it ends earlier. */
const ESTIMATE_ERROR_SECONDS = 1
export const realEnd = ({seconds}: Media) => seconds - ESTIMATE_ERROR_SECONDS

/** How long a seek takes. A slow network is simulated with SEEK_MS=1500. */
const conditions = new WeakMap<Phone, {seekMs: number}>()
export function conditionsOf(phone: Phone) {
  const known = conditions.get(phone) ?? {seekMs: Number(process.env.SEEK_MS ?? 100)}
  conditions.set(phone, known)
  return known
}

/** A position in the media that advances while it runs. */
export class Playhead {
  private at = 0
  private speed = 1
  private since: number | null = null

  get position(): number {
    return this.since === null ? this.at : this.at + ((performance.now() - this.since) / 1000) * this.speed
  }
  moveTo(position: number): void {
    this.at = position
    if (this.since !== null) this.since = performance.now()
  }
  run(isRunning: boolean, speed: number): void {
    this.at = this.position
    this.speed = speed
    this.since = isRunning ? performance.now() : null
  }
}

/** The native main thread. Its tasks run in order, and always after the script's current turn. */
export class MainThread {
  private readonly tasks: (() => void)[] = []
  constructor(private readonly engine: Engine) {}

  post(task: () => void): void {
    this.tasks.push(task)
    this.engine.later(() => this.tasks.shift()?.())
  }
  /** For a call that blocks the script until the main thread has answered. */
  runDue(): void {
    for (let task = this.tasks.shift(); task; task = this.tasks.shift()) task()
  }
}

export const timeUpdate = (currentTime: number, bufferedPosition: number): Loose => ({
  currentTime,
  bufferedPosition,
  currentLiveTimestamp: null,
  currentOffsetFromLive: null,
})
