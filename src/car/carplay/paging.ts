type List = {
  /** Number of rows fetched so far. */
  loaded: number
  /** True if the server has more rows. */
  hasMore: boolean
  /** Starts at 0. */
  page: number
  pageLength: number
  /** Maximum number of rows on the head unit. */
  maxRows: number
}

type Page = {start: number; end: number; hasPrevious: boolean; hasNext: boolean}

/** Returns the range of rows on a page. If the list needs several pages, two rows are reserved for "previous" and "next". */
export function cutPage({loaded, hasMore, page, pageLength, maxRows}: List): Page {
  if (page === 0 && !hasMore && loaded <= Math.min(pageLength, maxRows)) return {start: 0, end: loaded, hasPrevious: false, hasNext: false}
  const length = Math.max(Math.min(pageLength, maxRows - 2), 1)
  const start = page * length
  const end = start + length
  return {start, end, hasPrevious: page > 0, hasNext: hasMore || loaded > end}
}
