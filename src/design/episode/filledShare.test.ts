import {expect, test} from 'vitest'
import {filledShare} from './filledShare'

test.each([
  ['an unplayed episode has no progress bar', 0, 0],
  ['the first second is visible', 0.2, 1],
  ['halves are rounded up', 50.5, 51],
  ['98 % is not complete', 98.4, 98],
  ['the last 1.5 % count as complete', 98.5, 100],
  ['a position past the end fills the bar', 150, 100],
  ['an unknown duration has no progress bar', Number.NaN, 0],
  ['a string is ignored', '40', 0],
])('%s', (_title, percent, share) => expect(filledShare(percent)).toBe(share))
