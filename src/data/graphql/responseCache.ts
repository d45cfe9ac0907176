import {createListeners} from '#/platform/listeners'
import {policies} from './cachePolicies'
import type {Document, Field, Variables} from './document'
import {StoredRecord} from './storedRecord'

type Fields = Record<string, unknown>
/** What a query result is made of: cached records, and the cache keys of root fields. */
export type Dependencies = Set<StoredRecord | string>

/** `next` holds the variables of a `fetchMore`. */
type WriteContext = {variables: Variables; changed: Dependencies; next?: Variables}

const isFields = (value: unknown): value is Fields => typeof value === 'object' && value !== null
const policyOf = (type: unknown, name: string) => policies[String(type)]?.[name]

/** The field's name and arguments: the same field with other arguments is another value. */
function cacheKeyOf({name, args}: Field, variables: Variables, type: unknown): string {
  if (args.length === 0) return name
  const keyArgs = policyOf(type, name)?.args
  const values = args.map(([argument, value]) => [argument, value(variables)] as const)
  const relevant = values.filter(([argument, value]) => value !== undefined && (!keyArgs || keyArgs.includes(argument)))
  return relevant.length ? name + JSON.stringify(relevant.sort(([one], [other]) => (one < other ? -1 : 1))) : name
}

/** A normalized cache: a record with an id is stored once, so that each response updates all screens. */
export function createResponseCache() {
  const records = new Map<string, StoredRecord>()
  let root: Fields = {}
  const changes = createListeners<[Dependencies]>()

  function writeFields(fields: readonly Field[], data: Fields, into: Fields, type: unknown, context: WriteContext) {
    const {variables, changed, next} = context
    for (const field of fields) {
      if (!(field.key in data)) continue // excluded by "@include" or "@skip"
      const cacheKey = cacheKeyOf(field, variables, type)
      const incoming = normalize(field.fields, data[field.key], context)
      const merge = cacheKey in into && policyOf(type, field.name)?.merge
      const args = () => Object.fromEntries(field.args.map(([name, argument]) => [name, argument(variables)]))
      const value = merge ? merge(into[cacheKey], incoming, args(), next) : incoming
      into[cacheKey] = value
      if (value instanceof StoredRecord) changed.add(value)
      if (into === root) changed.add(cacheKey)
    }
  }

  function normalize(fields: readonly Field[] | undefined, value: unknown, context: WriteContext): unknown {
    if (!fields || !isFields(value)) return value
    if (Array.isArray(value)) return value.map(item => normalize(fields, item, context))
    const {__typename: type, id} = value
    const key = `${type}:${id}`
    const record = type && id ? (records.get(key) ?? new StoredRecord(key)) : undefined
    if (record) {
      records.set(key, record)
      context.changed.add(record)
    }
    const into = record?.fields ?? {}
    writeFields(fields, value, into, type, context)
    return record ?? into
  }

  /** Returns undefined on a cache miss. Objects that are unchanged since `before` keep their identity. */
  function readFields(
    fields: readonly Field[],
    variables: Variables,
    from: Fields,
    type: unknown,
    before: unknown,
    dependencies?: Dependencies,
  ): Fields | undefined {
    const previous = isFields(before) ? before : undefined
    const data: Fields = {}
    let isNew = !previous
    for (const field of fields) {
      if (!field.conditions.every(holds => holds(variables))) continue
      const cacheKey = cacheKeyOf(field, variables, type)
      if (from === root) dependencies?.add(cacheKey)
      const value = denormalize(field, variables, from[cacheKey], previous?.[field.key], dependencies)
      if (value === undefined) {
        if (field.name === '__typename') continue
        if (!policyOf(type, field.name)?.mayBeUnknown) return undefined
      }
      data[field.key] = value ?? null
      isNew ||= data[field.key] !== previous?.[field.key]
    }
    return isNew ? data : previous
  }

  function denormalize(field: Field, variables: Variables, value: unknown, before: unknown, dependencies?: Dependencies): unknown {
    if (Array.isArray(value)) {
      const previous: unknown[] = Array.isArray(before) ? before : []
      // Records keep their identity also when they have moved within the list.
      const byId = new Map(previous.map(item => [isFields(item) && item.id, item]))
      const items = value.map((item, index) =>
        denormalize(field, variables, item, (item instanceof StoredRecord && byId.get(item.fields.id)) || previous[index], dependencies),
      )
      if (items.includes(undefined)) return undefined
      return items.length === previous.length && items.every((item, index) => item === previous[index]) ? previous : items
    }
    if (!field.fields || !isFields(value)) return value
    if (value instanceof StoredRecord) dependencies?.add(value)
    const from = value instanceof StoredRecord ? value.fields : value
    return readFields(field.fields, variables, from, from.__typename, before, dependencies)
  }

  return {
    write({kind, fields}: Document, variables: Variables, data: object, next?: Variables) {
      const changed: Dependencies = new Set()
      writeFields(fields, data as Fields, kind === 'query' ? root : {}, kind === 'query' && 'Query', {variables, changed, next})
      changes.notify(changed)
    },
    read: <Data>({fields}: Document, variables: Variables, before?: Data, dependencies?: Dependencies) =>
      readFields(fields, variables, root, 'Query', before, dependencies) as Data | undefined,
    onChange: changes.add,
    extract: (): object => ({...root, ...Object.fromEntries([...records].map(([key, {fields}]) => [key, fields]))}),
    clear() {
      records.clear()
      root = {}
    },
  }
}

export const responseCache = createResponseCache()
