export type Variables = Record<string, unknown>
type Value = (variables: Variables) => unknown

export type Field = {
  /** Its name in the response: the alias, if there is one. */
  key: string
  name: string
  args: [name: string, value: Value][]
  /** The selected fields of the object, or of each object in a list. */
  fields?: Field[]
  /** "@include" and "@skip". */
  conditions: Value[]
}

export type Document = {
  kind: 'query' | 'mutation' | 'subscription'
  name: string
  fields: Field[]
  /** What is sent to the server: the source, with `__typename` in every selection. */
  text: string
}

const TOKENS = /"(?:[^"\\]|\\.)*"|\$?[\w.-]+|[{}()[\]:@]/g
/** The condition makes it optional, because objects from other services have no type. */
const TYPE_NAME: Field = {key: '__typename', name: '__typename', args: [], conditions: [() => true]}

const mergeTwo = (one: Field, other: Field): Field => ({
  ...one,
  fields: one.fields && mergeDuplicates([...one.fields, ...(other.fields ?? [])]),
  conditions: other.conditions.length ? one.conditions : [],
})

/** A field that is selected twice becomes one field with both selections. */
function mergeDuplicates(fields: Field[]): Field[] {
  const known = new Map<string, Field>()
  for (const field of fields) {
    const same = known.get(field.key)
    known.set(field.key, same ? mergeTwo(same, field) : field)
  }
  return [...known.values()]
}

/** Parses the documents in `documents/`: one operation each, without fragments. Skips commas, exclamation marks and the like. */
function parseDocument(source: string): Document {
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
    // Enum values become strings.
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
    return {key, name, args, conditions, fields: mergeDuplicates([TYPE_NAME, ...until('}', field)])}
  }

  const kind = isNext('{') ? 'query' : (take() as Document['kind'])
  const name = isNext('{') || isNext('(') ? '' : take()
  if (takeIf('(')) until(')', take) // skips the types of the variables
  take()
  const fields = mergeDuplicates(until('}', field))
  return {kind, name, fields, text: text + source.slice(copied)}
}

const documents = new Map<string, Document>()

export function documentOf(source: string): Document {
  const document = documents.get(source) ?? parseDocument(source)
  documents.set(source, document)
  return document
}
