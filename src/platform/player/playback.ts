// The native player only reports whether it is playing and whether it is loading. This state machine derives the events of an HTML media element.

type Status = 'idle' | 'loading' | 'readyToPlay' | 'error'
type EventName = 'onPlay' | 'onPlaying' | 'onPause' | 'onWaiting'

/** `stopped`: the player has stopped, and it is not known yet whether it was paused, waits for data or has reached the end. */
type Playback = {is: 'paused' | 'waiting' | 'playing' | 'stopped'; status: Status}
/** 'silence': the player could play, but still doesn't. */
export type PlaybackEvent = {command: 'play' | 'pause'} | {status: Status} | {isPlaying: boolean} | 'silence' | 'end'

export const initialPlayback: Playback = {is: 'paused', status: 'idle'}

export function playbackStep(playback: Playback, event: PlaybackEvent): [Playback, ...EventName[]] {
  const {is, status} = playback
  const paused: [Playback, ...EventName[]] = is === 'paused' ? [playback] : [{...playback, is: 'paused'}, 'onPause']
  const waiting: [Playback, ...EventName[]] = [{...playback, is: 'waiting'}, 'onWaiting']

  if (event === 'end') return [{...playback, is: 'paused'}] // it has its own event
  // The system or the lock screen has paused the player, which is not reported.
  if (event === 'silence') return status === 'readyToPlay' && is !== 'playing' ? paused : [playback]
  if ('command' in event) {
    if (event.command === 'pause') return paused
    if (is !== 'paused') return [playback]
    return [{...playback, is: 'waiting'}, 'onPlay', ...(status === 'loading' ? (['onWaiting'] as const) : [])]
  }
  if ('status' in event) {
    const next = {...playback, status: event.status}
    if (event.status === 'error' && is !== 'paused') return [{...next, is: 'paused'}, 'onPause']
    const isWaiting = event.status === 'loading' && status !== 'loading' && (is === 'waiting' || is === 'stopped')
    return isWaiting ? [{...next, is: 'waiting'}, 'onWaiting'] : [next]
  }
  if (event.isPlaying) {
    const next: Playback = {...playback, is: 'playing'}
    if (is === 'paused') return [next, 'onPlay', 'onPlaying'] // from the lock screen
    return is === 'waiting' ? [next, 'onPlaying'] : [next]
  }
  if (is !== 'playing') return [playback]
  return status === 'loading' ? waiting : [{...playback, is: 'stopped'}]
}
