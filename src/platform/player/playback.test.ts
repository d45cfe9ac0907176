import {expect, test} from 'vitest'
import {hasJumped, initialPlayback, type PlaybackEvent, playbackStep} from './playback'

const play: PlaybackEvent = {command: 'play'}
const pause: PlaybackEvent = {command: 'pause'}
const loading: PlaybackEvent = {status: 'loading'}
const ready: PlaybackEvent = {status: 'readyToPlay'}
const sound: PlaybackEvent = {sounds: true}
const silence: PlaybackEvent = {sounds: false}

test.each<[string, PlaybackEvent[], string[]]>([
  ['a press on play', [ready, play, sound], ['onPlay', 'onPlaying']],
  ['a press on play while the track still loads', [loading, play, ready, sound], ['onPlay', 'onWaiting', 'onPlaying']],
  ['a press on pause, which the player confirms', [ready, play, sound, pause, silence], ['onPlay', 'onPlaying', 'onPause']],
  ['play and pause on the lock screen', [ready, sound, silence], ['onPlay', 'onPlaying', 'onPause']],
  ['an empty buffer is no pause', [ready, play, sound, loading, silence, ready, sound], ['onPlay', 'onPlaying', 'onWaiting', 'onPlaying']],
  [
    'a pause from outside while the buffer was empty',
    [ready, play, sound, loading, silence, ready, 'silent tick'],
    ['onPlay', 'onPlaying', 'onWaiting', 'onPause'],
  ],
  ['the end of a track is no pause', [ready, play, sound, {sounds: false, isAtEnd: true}], ['onPlay', 'onPlaying']],
  ['a broken stream stops once', [ready, play, sound, {status: 'error'}, silence], ['onPlay', 'onPlaying', 'onPause']],
])('%s', (_moment, events, expected) => {
  let playback = initialPlayback
  const told = events.flatMap(event => {
    const [next, ...names] = playbackStep(playback, event)
    playback = next
    return names
  })
  expect(told).toEqual(expected)
})

test('a skip on the lock screen is told from time that passes at double speed or arrives late', () => {
  expect(hasJumped(100, 102, 1, 2)).toBe(false)
  expect(hasJumped(100, 101, 0, 1)).toBe(false)
  expect(hasJumped(100, 131, 1, 1)).toBe(true)
  expect(hasJumped(100, 86, 1, 1)).toBe(true)
})
