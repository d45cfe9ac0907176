import {GraphQLError} from 'graphql'
import {sortBy} from '../records.ts'

// Filtering, sorting and pagination for all lists of the schema.

export type Condition = Record<string, unknown>
export type ListArguments = {
  filter?: Condition | null
  sortDirection?: 'ASC' | 'DESC' | null
  limit?: number | null
  nextToken?: string | null
}
type Connection<T> = {items: T[]; nextToken: string | null; total: number}

/** Whether a record matches a filter: all of its conditions, including the nested `and`, `or` and `not`. */
export function passes(record: object, filter: Condition | null | undefined): boolean {
  return Object.entries(filter ?? {}).every(([field, condition]) => {
    if (condition == null) return true
    if (field === 'and') return (condition as Condition[]).every(part => passes(record, part))
    if (field === 'or') return (condition as Condition[]).some(part => passes(record, part))
    if (field === 'not') return !passes(record, condition as Condition)
    return meets((record as Condition)[field], condition as Condition)
  })
}

/** Whether a value matches all operators of a condition, such as {gt: 1, lt: 5}. Null operators are ignored. */
export function meets(value: unknown, condition: Condition | null | undefined): boolean {
  return Object.entries(condition ?? {}).every(([operator, wanted]) => wanted == null || OPERATORS[operator]?.(value, wanted))
}

/** Compares as text unless both are numbers, because clients send ids as either. */
function compare(value: unknown, wanted: unknown): number {
  if (typeof value === 'number' && typeof wanted === 'number') return value - wanted
  return String(value) < String(wanted) ? -1 : Number(String(value) > String(wanted))
}

const OPERATORS: Record<string, (value: unknown, wanted: unknown) => boolean> = {
  eq: (value, wanted) => compare(value, wanted) === 0,
  ne: (value, wanted) => compare(value, wanted) !== 0,
  lt: (value, wanted) => compare(value, wanted) < 0,
  le: (value, wanted) => compare(value, wanted) <= 0,
  gt: (value, wanted) => compare(value, wanted) > 0,
  ge: (value, wanted) => compare(value, wanted) >= 0,
  between: (value, wanted) => Array.isArray(wanted) && compare(value, wanted[0]) >= 0 && compare(value, wanted[1]) <= 0,
  beginsWith: (value, wanted) => String(value).startsWith(String(wanted)),
  contains: (value, wanted) => String(value).includes(String(wanted)),
  match: (value, wanted) =>
    String(wanted)
      .toLowerCase()
      .split(/[\s,]+/)
      .includes(String(value).toLowerCase()),
  exists: (value, wanted) => (value != null) === wanted,
}

/** Returns one page of a list, starting at `nextToken` or else at the offset `from`. */
export function page<T>(items: T[], {limit, nextToken, from}: {limit?: number | null; nextToken?: string | null; from?: number | null}): Connection<T> {
  if (limit != null && limit < 1) throw new GraphQLError('The limit must be at least 1.')
  const start = nextToken ? readToken(nextToken) : Math.max(from ?? 0, 0)
  const end = start + (limit ?? items.length)
  return {items: items.slice(start, end), nextToken: end < items.length ? writeToken(end) : null, total: items.length}
}

const writeToken = (position: number) => Buffer.from(`from ${position}`).toString('base64url')
function readToken(token: string): number {
  const position = /^from (\d+)$/.exec(Buffer.from(token, 'base64url').toString())?.[1]
  if (!position) throw new GraphQLError('Invalid pagination token given.')
  return Number(position)
}

/** Filters, sorts by `field`, and returns one page. */
export function list<T extends {id: string}>(items: T[], field: string, {filter, sortDirection, limit, nextToken}: ListArguments): Connection<T> {
  const matching = items.filter(item => passes(item, filter))
  return page(sortBy(matching, field, sortDirection === 'DESC'), {limit, nextToken})
}
