import {expect, test} from 'vitest'
import {getLatestBookmark, isEpisodeComplete} from './progress'

const heard = (percentageCompleted: number) => ({listeningHistory: {items: [{percentageCompleted}, {percentageCompleted: 1}]}})

test.each([
  ['95 % count as complete', {percentageCompleted: 95}, true],
  ['94.9 % do not', {percentageCompleted: 94.9, episode: heard(100)}, false],
  ['starting again beats what is stored', {percentageCompleted: 0, episode: heard(100)}, false],
  ['a figure that makes no sense leaves it to what is stored', {percentageCompleted: -1, episode: heard(96)}, true],
  ['an episode that was never heard is not complete', {episode: {}}, false],
])('%s', (_promise, progress, complete) => {
  expect(isEpisodeComplete(progress)).toBe(complete)
})

const [early, late] = ['2024-01-05T08:00:00.000Z', '2024-01-05T08:00:00.001Z']
test.each([
  [early, late, late],
  [late, early, late],
  [undefined, early, early],
  [early, null, early],
  [undefined, null, null],
])('of %s and %s the later is %s', (first, second, latest) => {
  expect(getLatestBookmark(first, second)).toBe(latest)
})
