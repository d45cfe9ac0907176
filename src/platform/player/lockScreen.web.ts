import type {Off} from '../contract'
import type {TrackRequest} from './contract'
import {playerEvents} from './playerDevice'
import {SKIP_SECONDS} from './timeSteps'

type About = Pick<TrackRequest, 'title' | 'subtitle' | 'image'>
export type LockScreenCommands = {play(): void; pause(): void; skip(seconds: number): void; seekTo(seconds: number): void}
type Owner = {about: About; commands: LockScreenCommands}

let episode: Owner | undefined
let film: Owner | undefined

/** Updates the Media Session: the lock screen, the system's media controls and media keys. */
function update() {
  const {about, commands} = film ?? episode ?? {}
  const handlers = {
    play: commands?.play,
    pause: commands?.pause,
    seekforward: commands && (() => commands.skip(SKIP_SECONDS.forward)),
    seekbackward: commands && (() => commands.skip(-SKIP_SECONDS.back)),
    seekto: commands && (({seekTime}: MediaSessionActionDetails) => seekTime !== undefined && commands.seekTo(seekTime)),
  }
  const {play, pause, seekforward, seekbackward} = handlers
  Object.assign(playerEvents, {play, pause, 'skip-forward': seekforward, 'skip-back': seekbackward})
  const session = navigator.mediaSession
  if (!session) return
  session.metadata = about ? new MediaMetadata({title: about.title, artist: about.subtitle, artwork: about.image ? [{src: about.image}] : []}) : null
  for (const [action, handler] of Object.entries(handlers)) session.setActionHandler(action as MediaSessionAction, handler ?? null)
}

export function showOnLockScreen(about: About, commands: LockScreenCommands) {
  episode = {about, commands}
  update()
}

export function clearLockScreen() {
  episode = undefined
  update()
}

/** Lets a video use the lock screen. Returns a function that restores the episode. */
export function lendLockScreen(about: About, commands: LockScreenCommands): Off {
  film = {about, commands}
  update()
  return () => {
    film = undefined
    update()
  }
}
