import {afterEach, expect, test, vi} from 'vitest'
import {calculateSleepTimeRemaining, handleMediaUrl, haveCaughtUpWithBuffer} from './calculations'

afterEach(() => {
  vi.useRealTimers()
})

test.each([
  ['playback at the end of the buffer has caught up with it', {position: 96, buffered: 100, duration: 1800}, true],
  ['so has playback before anything is buffered', {position: 0, buffered: 0, duration: 1800}, true],
  ['playback with more than 5 seconds buffered ahead has not', {position: 90, buffered: 100, duration: 1800}, false],
  ['nor has playback near the end of a fully buffered episode', {position: 1798, buffered: 1800, duration: 1800}, false],
  ['without a known buffer the result is false', {position: 0, duration: 1800}, false],
])('%s', (_title, progress, expected) => {
  expect(haveCaughtUpWithBuffer(progress)).toBe(expected)
})

test.each([
  [61_000, '1:01'],
  [59_500, '1:00'],
  [-5, '0:00'],
])('a sleep timer with %i ms left shows %s', (left, expected) => {
  vi.useFakeTimers({now: 1_700_000_000_000})
  expect(calculateSleepTimeRemaining(Date.now() + left)).toBe(expected)
})

test.each([
  ['a download is preferred to the stream', {hasAtmosTrack: false, isConnected: true}, 'file'],
  ['online, a Dolby Atmos stream is preferred to the download', {hasAtmosTrack: true, isConnected: true}, 'stream'],
  ['the download is preferred while the network state is unknown', {hasAtmosTrack: true, isConnected: null}, 'file'],
])('%s', (_title, options, expected) => {
  expect(handleMediaUrl({downloadedEpisodePath: 'file', networkUrl: 'stream', ...options})).toBe(expected)
})
