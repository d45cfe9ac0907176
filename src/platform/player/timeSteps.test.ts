import {expect, test} from 'vitest'
import {stepsBetween} from './timeSteps'

test.each([
  ['no event between two seconds', 1.1, 1.9, 1, []],
  ['one event for each second that has passed', 1.9, 2.15, 1, [2000]],
  ['a fast player skips no second', 10.2, 13.4, 1, [11_000, 12_000, 13_000]],
  ['rounding skips no fifth of a second', 0.4, 0.6, 0.2, [600]],
  ['no event when seeking back', 90, 30, 1, []],
])('%s', (_title, from, to, step, expected) => expect(stepsBetween(from, to, step)).toEqual(expected))
