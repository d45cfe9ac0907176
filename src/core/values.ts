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

export const roundDownToClosestTens = (number: number): number => Math.floor(number / 10) * 10

export const getURI = (source: unknown): string => {
  if (typeof source === 'string') return source
  return (source as {uri?: string} | null | undefined)?.uri || ''
}
