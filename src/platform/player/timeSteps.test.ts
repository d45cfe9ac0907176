import {expect, test} from 'vitest'
import {stepsBetween} from './timeSteps'

test.each([
  ['between two seconds nothing is told', 1.1, 1.9, 1, []],
  ['a second that has passed is told once', 1.9, 2.15, 1, [2000]],
  ['a fast player tells every second', 10.2, 13.4, 1, [11_000, 12_000, 13_000]],
  ['fifths of a second do not get lost in rounding', 0.4, 0.6, 0.2, [600]],
  ['going back tells nothing', 90, 30, 1, []],
])('%s', (_promise, from, to, step, told) => expect(stepsBetween(from, to, step)).toEqual(told))
