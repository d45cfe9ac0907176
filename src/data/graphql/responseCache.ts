import {createListeners} from '#/platform/listeners'
import {policies} from './cachePolicies'
import type {Document, Field, Variables} from './document'
import {StoredRecord} from './storedRecord'

type Fields = Record<string, unknown>
/** Stored records, and the places of what documents ask for at their top. */
export type Places = Set<StoredRecord | string>

/** The context of one write. `next` holds the variables that asked for a further page. */
type Writing = {variables: Variables; changed: Places; next?: Variables}

const isFields = (value: unknown): value is Fields => typeof value === 'object' && value !== null
const policyOf = (type: unknown, name: string) => policies[String(type)]?.[name]

/** The same field asked for with other arguments is another value. */
function placeOf({name, args}: Field, variables: Variables, type: unknown): string {
  if (args.length === 0) return name
  const telling = policyOf(type, name)?.args
  const given = args.map(([argument, value]) => [argument, value(variables)] as const)
  const told = given.filter(([argument, value]) => value !== undefined && (!telling || telling.includes(argument)))
  return told.length ? name + JSON.stringify(told.sort(([one], [other]) => (one < other ? -1 : 1))) : name
}

/** Keeps what the server has answered. A record with an id is stored once, so that each answer brings all screens up to date. */
export function createResponseCache() {
  const records = new Map<string, StoredRecord>()
  let root: Fields = {}
  const changes = createListeners<[Places]>()

  function put(fields: readonly Field[], answer: Fields, into: Fields, type: unknown, writing: Writing) {
    const {variables, changed, next} = writing
    for (const field of fields) {
      if (!(field.key in answer)) continue // left out by its condition
      const place = placeOf(field, variables, type)
      const incoming = toStored(field.fields, answer[field.key], writing)
      const merge = place in into && policyOf(type, field.name)?.merge
      const args = () => Object.fromEntries(field.args.map(([name, argument]) => [name, argument(variables)]))
      const value = merge ? merge(into[place], incoming, args(), next) : incoming
      into[place] = value
      if (value instanceof StoredRecord) changed.add(value)
      if (into === root) changed.add(place)
    }
  }

  function toStored(fields: readonly Field[] | undefined, value: unknown, writing: Writing): unknown {
    if (!fields || !isFields(value)) return value
    if (Array.isArray(value)) return value.map(item => toStored(fields, item, writing))
    const {__typename: type, id} = value
    const key = `${type}:${id}`
    const record = type && id ? (records.get(key) ?? new StoredRecord(key)) : undefined
    if (record) {
      records.set(key, record)
      writing.changed.add(record)
    }
    const into = record?.fields ?? {}
    put(fields, value, into, type, writing)
    return record ?? into
  }

  /** Undefined when something is not known. What is as before keeps its identity. */
  function take(fields: readonly Field[], variables: Variables, from: Fields, type: unknown, before: unknown, seen?: Places): Fields | undefined {
    const former = isFields(before) ? before : undefined
    const answer: Fields = {}
    let isNew = !former
    for (const field of fields) {
      if (!field.conditions.every(holds => holds(variables))) continue
      const place = placeOf(field, variables, type)
      if (from === root) seen?.add(place)
      const value = fromStored(field, variables, from[place], former?.[field.key], seen)
      if (value === undefined) {
        if (field.name === '__typename') continue
        if (!policyOf(type, field.name)?.mayBeUnknown) return undefined
      }
      answer[field.key] = value ?? null
      isNew ||= answer[field.key] !== former?.[field.key]
    }
    return isNew ? answer : former
  }

  function fromStored(field: Field, variables: Variables, value: unknown, before: unknown, seen?: Places): unknown {
    if (Array.isArray(value)) {
      const former: unknown[] = Array.isArray(before) ? before : []
      // What has moved within its list is as before too.
      const byId = new Map(former.map(item => [isFields(item) && item.id, item]))
      const items = value.map((item, index) =>
        fromStored(field, variables, item, (item instanceof StoredRecord && byId.get(item.fields.id)) || former[index], seen),
      )
      if (items.includes(undefined)) return undefined
      return items.length === former.length && items.every((item, index) => item === former[index]) ? former : items
    }
    if (!field.fields || !isFields(value)) return value
    if (value instanceof StoredRecord) seen?.add(value)
    const from = value instanceof StoredRecord ? value.fields : value
    return take(field.fields, variables, from, from.__typename, before, seen)
  }

  return {
    write({kind, fields}: Document, variables: Variables, answer: object, next?: Variables) {
      const changed: Places = new Set()
      put(fields, answer as Fields, kind === 'query' ? root : {}, kind === 'query' && 'Query', {variables, changed, next})
      changes.notify(changed)
    },
    read: <Data>({fields}: Document, variables: Variables, before?: Data, seen?: Places) =>
      take(fields, variables, root, 'Query', before, seen) as Data | undefined,
    onChange: changes.add,
    extract: (): object => ({...root, ...Object.fromEntries([...records].map(([key, {fields}]) => [key, fields]))}),
    clear() {
      records.clear()
      root = {}
    },
  }
}

/** What the server has told the listener during this run. */
export const answers = createResponseCache()
