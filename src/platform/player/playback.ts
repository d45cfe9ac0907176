// The native player only reports whether it is playing and whether it is loading. This state machine derives the events of an HTML media element.

type Status = 'idle' | 'loading' | 'readyToPlay' | 'error'
type EventName = 'onPlay' | 'onPlaying' | 'onPause' | 'onWaiting'

type Playback = {is: 'paused' | 'waiting' | 'playing'; status: Status}
/** 'silent tick': a time event while nothing is playing. */
export type PlaybackEvent = {command: 'play' | 'pause'} | {status: Status} | {isPlaying: boolean; isAtEnd?: boolean} | 'silent tick'

export const initialPlayback: Playback = {is: 'paused', status: 'idle'}

export function playbackStep(playback: Playback, event: PlaybackEvent): [Playback, ...EventName[]] {
  const {is, status} = playback
  const isLoading = status === 'loading'
  const paused: [Playback, ...EventName[]] = is === 'paused' ? [playback] : [{...playback, is: 'paused'}, 'onPause']

  // The buffer has filled again but nothing is playing: the system has paused the player meanwhile.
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
  if (event.isPlaying) {
    const next: Playback = {...playback, is: 'playing'}
    if (is === 'playing') return [next]
    return is === 'paused' ? [next, 'onPlay', 'onPlaying'] : [next, 'onPlaying'] // from the lock screen, or after our own command
  }
  if (event.isAtEnd) return [{...playback, is: 'paused'}] // the end has its own event
  return is === 'playing' && isLoading ? [{...playback, is: 'waiting'}, 'onWaiting'] : paused
}

/** A player that stops this close to its end has ended. */
const SECONDS_BEFORE_END = 0.5
export const isAtEnd = (position: number, duration: number) => duration > 0 && position > duration - SECONDS_BEFORE_END

const TOLERANCE_SECONDS = 3

/** Detects a seek from outside, such as on the lock screen: the position has moved further than the elapsed time allows. */
export const hasJumped = (from: number, to: number, elapsedSeconds: number, speed: number) =>
  to < from - 1 || to - from > elapsedSeconds * speed + TOLERANCE_SECONDS
