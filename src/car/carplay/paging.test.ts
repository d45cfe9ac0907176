import {expect, test} from 'vitest'
import {cutPage} from './paging'

/** Walks a list to its end, as a listener presses "View More" and the server hands out so many rows at a time. */
function walk(total: number, room: number, pageLength: number, fetched: number) {
  const seen: number[] = []
  let most = 0
  let held = 0
  for (let page = 0; page <= total; page++) {
    const cut = () => cutPage({held, isOpen: held < total, page, pageLength, room})
    while (held < total && held < cut().end) held = Math.min(held + fetched, total)
    const {start, end, hasPrevious, hasNext} = cut()
    const rows = Array.from({length: Math.min(end, held) - start}, (_, index) => start + index)
    seen.push(...rows)
    most = Math.max(most, rows.length + Number(hasPrevious) + Number(hasNext))
    if (!hasNext) return {everyRowOnce: seen.length === total && seen.every((row, index) => row === index), most, pages: page + 1}
  }
  return 'no end'
}

test.each([
  ['a head unit of 12 rows reaches all of 250', [250, 12, 100, 12], {most: 12, pages: 25}],
  ['a large one shows 100 at a time', [250, 500, 100, 100], {most: 102, pages: 3}],
  ['what just fits stands on one page', [12, 12, 100, 12], {most: 12, pages: 1}],
  ['one more needs a second page', [13, 12, 100, 12], {most: 11, pages: 2}],
  ['100 episodes have no page after them', [100, 500, 100, 100], {most: 100, pages: 1}],
  ['a head unit without room for anything still goes on', [3, 1, 100, 1], {most: 3, pages: 3}],
  ['an empty list is one page', [0, 12, 100, 12], {most: 0, pages: 1}],
] as const)('%s', (_promise, [total, room, pageLength, fetched], outcome) => {
  expect(walk(total, room, pageLength, fetched)).toEqual({everyRowOnce: true, ...outcome})
})
