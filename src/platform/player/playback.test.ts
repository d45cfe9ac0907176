import {expect, test} from 'vitest'
import {hasJumped, initialPlayback, type PlaybackEvent, playbackStep} from './playback'

const play: PlaybackEvent = {command: 'play'}
const pause: PlaybackEvent = {command: 'pause'}
const loading: PlaybackEvent = {status: 'loading'}
const ready: PlaybackEvent = {status: 'readyToPlay'}
const started: PlaybackEvent = {isPlaying: true}
const stopped: PlaybackEvent = {isPlaying: false}

test.each<[string, PlaybackEvent[], string[]]>([
  ['a press on play', [ready, play, started], ['onPlay', 'onPlaying']],
  ['a press on play while the track still loads', [loading, play, ready, started], ['onPlay', 'onWaiting', 'onPlaying']],
  ['a press on pause, which the player confirms', [ready, play, started, pause, stopped], ['onPlay', 'onPlaying', 'onPause']],
  ['play and pause on the lock screen', [ready, started, stopped], ['onPlay', 'onPlaying', 'onPause']],
  ['an empty buffer is not a pause', [ready, play, started, loading, stopped, ready, started], ['onPlay', 'onPlaying', 'onWaiting', 'onPlaying']],
  [
    'a pause by the system while the buffer was empty',
    [ready, play, started, loading, stopped, ready, 'silent tick'],
    ['onPlay', 'onPlaying', 'onWaiting', 'onPause'],
  ],
  ['the end of a track is not a pause', [ready, play, started, {isPlaying: false, isAtEnd: true}], ['onPlay', 'onPlaying']],
  ['a broken stream is paused once', [ready, play, started, {status: 'error'}, stopped], ['onPlay', 'onPlaying', 'onPause']],
])('%s', (_moment, events, expected) => {
  let playback = initialPlayback
  const emitted = events.flatMap(event => {
    const [next, ...names] = playbackStep(playback, event)
    playback = next
    return names
  })
  expect(emitted).toEqual(expected)
})

test('a skip on the lock screen is distinguished from double speed and from late time events', () => {
  expect(hasJumped(100, 102, 1, 2)).toBe(false)
  expect(hasJumped(100, 101, 0, 1)).toBe(false)
  expect(hasJumped(100, 131, 1, 1)).toBe(true)
  expect(hasJumped(100, 86, 1, 1)).toBe(true)
})
