import {afterEach, expect, test, vi} from 'vitest'
import {calculateSleepTimeRemaining, handleMediaUrl, haveCaughtUpWithBuffer} from './calculations'

afterEach(() => {
  vi.useRealTimers()
})

test.each([
  ['playback at the end of the buffer has caught up', {position: 96, buffered: 100, duration: 1800}, true],
  ['so it has before the first second arrived', {position: 0, buffered: 0, duration: 1800}, true],
  ['playback with a reserve has not', {position: 90, buffered: 100, duration: 1800}, false],
  ['nor near the end of an episode that is all there', {position: 1798, buffered: 1800, duration: 1800}, false],
  ['nothing is known without a buffer', {position: 0, duration: 1800}, false],
])('%s', (_promise, progress, expected) => {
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
  ['a download is played', {hasAtmosTrack: false, isConnected: true}, 'file'],
  ['online, Dolby Atmos goes before the download', {hasAtmosTrack: true, isConnected: true}, 'stream'],
  ['before the network is known, the download goes first', {hasAtmosTrack: true, isConnected: null}, 'file'],
])('%s', (_promise, moment, expected) => {
  expect(handleMediaUrl({downloadedEpisodePath: 'file', networkUrl: 'stream', ...moment})).toBe(expected)
})
