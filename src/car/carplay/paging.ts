type List = {
  /** Rows that are here. */
  held: number
  /** The server has more of them. */
  isOpen: boolean
  /** From 0. */
  page: number
  pageLength: number
  /** Rows that the head unit takes. */
  room: number
}

type Page = {start: number; end: number; hasPrevious: boolean; hasNext: boolean}

/** Which rows a page shows. What the head unit has no room for is reached by a row at the page's end, and left by one at its beginning. */
export function cutPage({held, isOpen, page, pageLength, room}: List): Page {
  if (page === 0 && !isOpen && held <= Math.min(pageLength, room)) return {start: 0, end: held, hasPrevious: false, hasNext: false}
  const length = Math.max(Math.min(pageLength, room - 2), 1)
  const start = page * length
  const end = start + length
  return {start, end, hasPrevious: page > 0, hasNext: isOpen || held > end}
}
