export type Variables = Record<string, unknown>
type Value = (variables: Variables) => unknown

export type Field = {
  /** Its name in the answer. */
  key: string
  name: string
  args: [name: string, value: Value][]
  /** What is asked of the record, or of each one in a list. */
  fields?: Field[]
  /** "@include" and "@skip". */
  conditions: Value[]
}

export type Document = {
  kind: 'query' | 'mutation' | 'subscription'
  name: string
  fields: Field[]
  /** What the server gets: the source, with the type of each record. */
  text: string
}

const TOKENS = /"(?:[^"\\]|\\.)*"|\$?[\w.-]+|[{}()[\]:@]/g
/** Records without a type are those of other services. */
const TYPE_NAME: Field = {key: '__typename', name: '__typename', args: [], conditions: [() => true]}

const both = (one: Field, other: Field): Field => ({
  ...one,
  fields: one.fields && joined([...one.fields, ...(other.fields ?? [])]),
  conditions: other.conditions.length ? one.conditions : [],
})

/** A field that is named twice is one field, with all that is asked of it. */
function joined(fields: Field[]): Field[] {
  const known = new Map<string, Field>()
  for (const field of fields) {
    const same = known.get(field.key)
    known.set(field.key, same ? both(same, field) : field)
  }
  return [...known.values()]
}

/** Reads what stands in `documents/`: one operation each, without fragments. Commas, exclamation marks and the like say nothing here. */
function readDocument(source: string): Document {
  const tokens = [...source.matchAll(TOKENS)]
  let at = 0
  const isNext = (token: string) => tokens[at]?.[0] === token
  const take = () => {
    const token = tokens[at++]?.[0]
    if (token === undefined) throw new Error(`This document has no end: ${source}`)
    return token
  }
  const takeIf = (token: string) => isNext(token) && Boolean(take())
  const until = <Part>(end: string, read: () => Part): Part[] => {
    const parts = []
    while (!takeIf(end)) parts.push(read())
    return parts
  }

  const members = (end: string) =>
    until(end, (): [string, Value] => {
      const name = take()
      take()
      return [name, value()]
    })
  function value(): Value {
    const token = take()
    if (token === '[') {
      const items = until(']', value)
      return variables => items.map(item => item(variables))
    }
    if (token === '{') {
      const record = members('}')
      return variables => Object.fromEntries(record.map(([name, member]) => [name, member(variables)]))
    }
    if (token.startsWith('$')) return variables => variables[token.slice(1)]
    // The members of enumerations are texts everywhere else.
    const known: unknown = /^["\d-]|^(true|false|null)$/.test(token) ? JSON.parse(token) : token
    return () => known
  }

  let text = ''
  let copied = 0
  function field(): Field {
    const key = take()
    const name = takeIf(':') ? take() : key
    const args = takeIf('(') ? members(')') : []
    const conditions = []
    while (takeIf('@')) {
      const isIncluded = take() === 'include'
      take()
      const [condition] = members(')')
      conditions.push((variables: Variables) => Boolean(condition?.[1](variables)) === isIncluded)
    }
    if (!takeIf('{')) return {key, name, args, conditions}
    const start = (tokens[at - 1]?.index ?? 0) + 1
    text += `${source.slice(copied, start)} __typename`
    copied = start
    return {key, name, args, conditions, fields: joined([TYPE_NAME, ...until('}', field)])}
  }

  const kind = isNext('{') ? 'query' : (take() as Document['kind'])
  const name = isNext('{') || isNext('(') ? '' : take()
  if (takeIf('(')) until(')', take) // types are the server's business
  take()
  const fields = joined(until('}', field))
  return {kind, name, fields, text: text + source.slice(copied)}
}

const documents = new Map<string, Document>()

export function documentOf(source: string): Document {
  const document = documents.get(source) ?? readDocument(source)
  documents.set(source, document)
  return document
}
