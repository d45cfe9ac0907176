import {expect, test} from 'vitest'
import {cutPage} from './paging'

/** Goes through a list to its end by pressing "View More", with a server that returns `fetched` rows at a time. */
function goThroughList(total: number, maxRows: number, pageLength: number, fetched: number) {
  const seen: number[] = []
  let most = 0
  let loaded = 0
  for (let page = 0; page <= total; page++) {
    const cut = () => cutPage({loaded, hasMore: loaded < total, page, pageLength, maxRows})
    while (loaded < total && loaded < cut().end) loaded = Math.min(loaded + fetched, total)
    const {start, end, hasPrevious, hasNext} = cut()
    const rows = Array.from({length: Math.min(end, loaded) - start}, (_, index) => start + index)
    seen.push(...rows)
    most = Math.max(most, rows.length + Number(hasPrevious) + Number(hasNext))
    if (!hasNext) return {everyRowOnce: seen.length === total && seen.every((row, index) => row === index), most, pages: page + 1}
  }
  return 'no end'
}

test.each([
  ['a head unit with 12 rows can show all of 250', [250, 12, 100, 12], {most: 12, pages: 25}],
  ['a larger one shows 100 at a time', [250, 500, 100, 100], {most: 102, pages: 3}],
  ['a list that just fits has one page', [12, 12, 100, 12], {most: 12, pages: 1}],
  ['one more needs a second page', [13, 12, 100, 12], {most: 11, pages: 2}],
  ['100 episodes have no page after them', [100, 500, 100, 100], {most: 100, pages: 1}],
  ['a head unit with room for a single row can still show all', [3, 1, 100, 1], {most: 3, pages: 3}],
  ['an empty list has one page', [0, 12, 100, 12], {most: 0, pages: 1}],
] as const)('%s', (_title, [total, maxRows, pageLength, fetched], outcome) => {
  expect(goThroughList(total, maxRows, pageLength, fetched)).toEqual({everyRowOnce: true, ...outcome})
})
