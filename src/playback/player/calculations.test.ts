import {afterEach, expect, test, vi} from 'vitest'
import {devices} from '#/platform/devices/devices'
import {
  calculateSleepTimeRemaining,
  getNextSpeed,
  getPlaybackError,
  handleMediaUrl,
  haveCaughtUpWithBuffer,
  removeItemFromPlaylist,
  reorderPlaylist,
} from './calculations'

afterEach(() => {
  vi.useRealTimers()
  devices?.phone.set({os: 'android'})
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

const UNAUTHORIZED = {
  ios: 'Failed to load the player item: The operation couldn’t be completed. (NSURLErrorDomain error -1013.)',
  android: 'A playback exception has occurred: Source error Response code: 401',
}
test.each([
  ['ios', UNAUTHORIZED.ios, 'ERROR_AUDIO_HOST_401'],
  ['ios', 'The Internet connection appears to be offline.', 'ERROR_INTERNET_OFFLINE'],
  ['ios', UNAUTHORIZED.android, 'ERROR_OTHER'],
  ['android', UNAUTHORIZED.android, 'ERROR_AUDIO_HOST_401'],
  ['android', UNAUTHORIZED.ios, 'ERROR_OTHER'],
] as const)('on %s, the error "%s" has the code %s', (os, message, code) => {
  devices?.phone.set({os})
  expect(getPlaybackError({message})).toBe(code)
})

test.each([
  [[0.5, 1, 2], 1, 2],
  [[0.5, 1, 2], 2, 0.5],
  [[0.5, 1, 2], 1.1, 0.5],
  [null, 2, 1],
])('of the speeds %j, the one after %d is %d', (speeds, speed, next) => expect(getNextSpeed(speeds, speed)).toBe(next))

test('a queue is reordered by ids, and leaves out those that it does not have', () => {
  const queue = [{id: 'a'}, {id: 'b'}, {id: 'c'}]
  expect(reorderPlaylist(queue, ['c', 'x', 'a'])).toEqual([{id: 'c'}, {id: 'a'}])
  expect(removeItemFromPlaylist(queue, 'b')).toEqual([{id: 'a'}, {id: 'c'}])
})
