// A phone's player says whether it sounds and whether it loads. Listeners of the player expect what a media element tells.

type Status = 'idle' | 'loading' | 'readyToPlay' | 'error'
type Told = 'onPlay' | 'onPlaying' | 'onPause' | 'onWaiting'

type Playback = {is: 'paused' | 'waiting' | 'playing'; status: Status}
export type PlaybackEvent = {command: 'play' | 'pause'} | {status: Status} | {sounds: boolean; isAtEnd?: boolean} | 'silent tick' // time passes and nothing sounds

export const initialPlayback: Playback = {is: 'paused', status: 'idle'}

export function playbackStep(playback: Playback, event: PlaybackEvent): [Playback, ...Told[]] {
  const {is, status} = playback
  const isLoading = status === 'loading'
  const paused: [Playback, ...Told[]] = is === 'paused' ? [playback] : [{...playback, is: 'paused'}, 'onPause']

  // Somebody paused while the buffer was empty: it has filled, and nothing plays.
  if (event === 'silent tick') return is === 'waiting' && status === 'readyToPlay' ? paused : [playback]
  if ('command' in event) {
    if (event.command === 'pause') return paused
    if (is !== 'paused') return [playback]
    return isLoading ? [{...playback, is: 'waiting'}, 'onPlay', 'onWaiting'] : [{...playback, is: 'waiting'}, 'onPlay']
  }
  if ('status' in event) {
    const next = {...playback, status: event.status}
    if (event.status === 'error' && is !== 'paused') return [{...next, is: 'paused'}, 'onPause']
    return is === 'waiting' && event.status === 'loading' && !isLoading ? [next, 'onWaiting'] : [next]
  }
  if (event.sounds) {
    const next: Playback = {...playback, is: 'playing'}
    if (is === 'playing') return [next]
    return is === 'paused' ? [next, 'onPlay', 'onPlaying'] : [next, 'onPlaying'] // from the lock screen, or as told
  }
  if (event.isAtEnd) return [{...playback, is: 'paused'}] // the end has an event of its own
  return is === 'playing' && isLoading ? [{...playback, is: 'waiting'}, 'onWaiting'] : paused
}

const NOTICED_SECONDS = 3

/** Where a seek that nobody asked for here, as from the lock screen, came from: the position has moved by more than the time that passed. */
export const hasJumped = (from: number, to: number, elapsedSeconds: number, speed: number) =>
  to < from - 1 || to - from > elapsedSeconds * speed + NOTICED_SECONDS
