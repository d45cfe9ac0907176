import {expect, test} from 'vitest'
import {throttleStep} from './throttle'

test.each([
  ['the next episode starts, the others wait', ['a', 'b', 'c'], false, {start: 'a', waiting: ['b', 'c'], isOver: false}],
  ['the last one ends the batch', ['c'], false, {start: 'c', waiting: [], isOver: true}],
  ['a sign-out ends the batch', ['b', 'c'], true, {waiting: ['c'], isOver: true}],
  ['nothing starts before batches were allowed', ['a', 'b'], undefined, {waiting: ['b'], isOver: true}],
  ['an episode without an id ends the batch', ['', 'b'], false, {waiting: ['b'], isOver: true}],
])('%s', (_promise, episodeIds, stopAllDownloads, step) => expect(throttleStep(episodeIds, stopAllDownloads)).toEqual(step))
