import type {TrackRequest} from './contract'
import {SKIP_SECONDS} from './timeSteps'

export type LockScreenCommands = {play(): void; pause(): void; skip(seconds: number): void; seekTo(seconds: number): void}

/** What the system's own controls and media keys show and do. */
export function showOnLockScreen({title, subtitle, image}: Pick<TrackRequest, 'title' | 'subtitle' | 'image'>, commands: LockScreenCommands) {
  const session = navigator.mediaSession
  if (!session) return
  session.metadata = new MediaMetadata({title, artist: subtitle, artwork: image ? [{src: image}] : []})
  session.setActionHandler('play', commands.play)
  session.setActionHandler('pause', commands.pause)
  session.setActionHandler('seekforward', () => commands.skip(SKIP_SECONDS.forward))
  session.setActionHandler('seekbackward', () => commands.skip(-SKIP_SECONDS.back))
  session.setActionHandler('seekto', ({seekTime}) => seekTime !== undefined && commands.seekTo(seekTime))
}

export function clearLockScreen() {
  const session = navigator.mediaSession
  if (!session) return
  session.metadata = null
  for (const action of ['play', 'pause', 'seekforward', 'seekbackward', 'seekto'] as const) session.setActionHandler(action, null)
}
