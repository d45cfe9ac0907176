/*
 * Checks that a list with the limits 10 and 1000 drops its oldest records first, for small, large
 * and oversized records.
 */
import {expect, test} from 'vitest'
import {Recent} from '../src/recent.ts'

// The last column is a minimum. Of five records with 300 characters, two or three may stay, as
// four would make 1200.
test.each([
  ['many small records', 100, 1, 8],
  ['a few large records', 5, 300, 2],
  ['one record that is too large', 1, 5000, 0],
])('of %s it keeps the newest within the limits', (_, count, length, kept) => {
  const recent = new Recent<{n: number; text: string}>(10, 1000)
  for (let n = 0; n < count; n++) recent.add({n, text: 'x'.repeat(length)})
  const numbers = recent.list().map(({n}) => n)
  expect(numbers.length).toBeGreaterThanOrEqual(kept)
  expect(numbers.length * length).toBeLessThanOrEqual(1000)
  // With 8 of 100 kept, this expects 92 to 99: a run without gaps that ends at the newest.
  expect(numbers).toEqual(numbers.map((_, place) => count - numbers.length + place))
})
