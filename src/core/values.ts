import {error, errorText} from '#/core/logger/logger'

type AnyRecord = Record<string, unknown>

/**
 * Reads a nested value, or returns the default if a level is missing: `get(episode, 'listeningHistory.items.0.id', null)`.
 * For untyped data from outside; the caller states the expected type.
 */
export function get<Value = unknown>(object: unknown, path: string, defaultValue?: Value): Value {
  const walk = (separators: RegExp) =>
    path
      .split(separators)
      .filter(Boolean)
      .reduce<unknown>((value, key) => (value === null || value === undefined ? value : (value as AnyRecord)[key]), object)
  // A field may be literally named "a.b".
  const found = walk(/[,[\]]/) || walk(/[,[\].]/)
  return (found === undefined || found === object ? defaultValue : found) as Value
}

/** Sets a nested value in place, and creates missing levels. */
export function set(object: object, path: string | string[], value: unknown): void {
  const keys = Array.isArray(path) ? [...path] : path.split('.')
  const last = keys.pop()
  if (last === undefined) return
  let level = object as AnyRecord
  for (const key of keys) {
    if (typeof level[key] !== 'object' || level[key] === null) level[key] = {}
    level = level[key] as AnyRecord
  }
  level[last] = value
}

/** Parses JSON. Logs an error and returns an empty object if that fails. */
export function parse(jsonString: unknown = '"{}"', source = ''): unknown {
  try {
    if (typeof jsonString !== 'string') throw new Error(`Input, ${jsonString}, from ${source} is not a string`)
    return JSON.parse(jsonString)
  } catch (failure) {
    error(`parse from ${source} failed in utilhelper`, {jsonString, msg: errorText(failure)})
    return {}
  }
}

/** Like `!value`, except that the number 0 counts as a value. */
export const isFalsy = (value: unknown): boolean => !value && value !== 0

export const roundDownToClosestTens = (number: number): number => Math.floor(number / 10) * 10

export const getURI = (source: unknown): string => {
  if (typeof source === 'string') return source
  return (source as {uri?: string} | null | undefined)?.uri || ''
}

// ---- Sorting

type Comparator<Item> = (a: Item, b: Item) => number

export function desc<Item>(a: Item, b: Item, key: keyof Item): number {
  if (b[key] < a[key]) return -1
  return b[key] > a[key] ? 1 : 0
}

/** Compares by a field that all items have. */
export const getSorting = <Item>(order: 'asc' | 'desc' = 'asc', key: keyof Item): Comparator<Item> =>
  order === 'desc' ? (a, b) => desc(a, b, key) : (a, b) => -desc(a, b, key)

/** Returns a sorted copy. Items that compare equal keep their order. */
export const stableSort = <Item>(items: readonly Item[] = [], comparator: Comparator<Item>): Item[] => [...items].sort(comparator)
