import {expect, test} from 'vitest'
import {filledShare} from './filledShare'

test.each([
  ['nothing heard shows no bar', 0, 0],
  ['the first second shows', 0.2, 1],
  ['a half is rounded up', 50.5, 51],
  ['98 is not done', 98.4, 98],
  ['the closing words count as heard', 98.5, 100],
  ['a position beyond the end fills the bar', 150, 100],
  ['an unknown duration shows no bar', Number.NaN, 0],
  ['text is no percentage', '40', 0],
])('%s', (_promise, percent, share) => expect(filledShare(percent)).toBe(share))
