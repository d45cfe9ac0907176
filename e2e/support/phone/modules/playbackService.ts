import type {Loose} from '../engine'
import type {Phone} from '../phone'

/** Android lets an application start a service in the foreground for this long after a press on the lock screen. */
const GRACE_MS = 10_000

/**
 * `ExpoVideoPlaybackService.kt`. It leaves the foreground as soon as a player is paused, and Android 12 and later refuse to start it again while the
 * application is in the background. The sound then stops.
 */
class PlaybackService {
  private isForeground = false
  private pressedAt = Number.NEGATIVE_INFINITY
  /** The application plays in the background, but the system doesn't let it. */
  isRefused = false
  constructor(private readonly phone: Phone) {}

  notePress(): void {
    this.pressedAt = performance.now()
  }

  update(): void {
    const player: Loose = [...this.phone.players].find(({showNowPlayingNotification}) => showNowPlayingNotification)
    const {wantsToPlay, source} = player?.native ?? {}
    if (!wantsToPlay) this.isForeground = false
    if (!wantsToPlay || !source) return
    const isAllowed = this.isForeground || this.phone.appState === 'active' || performance.now() - this.pressedAt < GRACE_MS
    this.isForeground = isAllowed
    this.isRefused = !isAllowed
  }
}

const services = new WeakMap<Phone, PlaybackService>()
export function serviceOf(phone: Phone): PlaybackService {
  const running = services.get(phone) ?? new PlaybackService(phone)
  services.set(phone, running)
  return running
}
