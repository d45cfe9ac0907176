import {expect, test} from 'vitest'
import {throttleStep} from './throttle'

test.each([
  ['starts the next episode and keeps the others waiting', ['a', 'b', 'c'], false, {start: 'a', waiting: ['b', 'c'], isOver: false}],
  ['ends the batch after the last episode', ['c'], false, {start: 'c', waiting: [], isOver: true}],
  ['ends the batch on sign-out', ['b', 'c'], true, {waiting: ['c'], isOver: true}],
  ['starts nothing before batches are allowed', ['a', 'b'], undefined, {waiting: ['b'], isOver: true}],
  ['ends the batch at an episode without an ID', ['', 'b'], false, {waiting: ['b'], isOver: true}],
])('%s', (_title, episodeIds, stopAllDownloads, step) => expect(throttleStep(episodeIds, stopAllDownloads)).toEqual(step))
