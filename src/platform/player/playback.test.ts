import {expect, test} from 'vitest'
import {initialPlayback, type PlaybackEvent, playbackStep} from './playback'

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
  ['play and pause on the lock screen', [ready, started, stopped, 'silence'], ['onPlay', 'onPlaying', 'onPause']],
  ['iOS stops for a moment when it seeks', [ready, play, started, stopped, started], ['onPlay', 'onPlaying']],
  ['an empty buffer is not a pause', [ready, play, started, loading, stopped, ready, started], ['onPlay', 'onPlaying', 'onWaiting', 'onPlaying']],
  [
    'a pause by the system while the buffer was empty',
    [ready, play, started, loading, stopped, 'silence', ready, 'silence'],
    ['onPlay', 'onPlaying', 'onWaiting', 'onPause'],
  ],
  ['the end of a track is not a pause, also if the player stops first', [ready, play, started, stopped, 'end', 'silence'], ['onPlay', 'onPlaying']],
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
