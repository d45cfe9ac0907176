import type {Field} from './document'

// The server may return null for every field and list item, or values of the wrong type. After validation the data matches its document and
// `records.ts`, so that no other code has to check: lists contain no null, numbers are numbers and ids are strings. Invalid values become null.

type Fields = Record<string, unknown>

const LISTS = new Set(
  `items media mediaPlus images cinemagraphs videoTrailers portrait socialLinks existingProviders
  mediaFeatureKeywords keywords networkKeywords genreExternal markets relatedSeries`.split(/\s+/),
)
const NUMBERS = /^(duration|width$|height$|page|total)|(Count\w*|Number|Completed|Popularity(US|GB)?)$|^(allTime|daily|weekly|monthly)$/
const ID = /^id$|ID$/
/** A number in rows, a string in shows. */
const NUMBER_OR_STRING = 'order'

const isRecord = (value: unknown): value is Fields => typeof value === 'object' && value !== null && !Array.isArray(value)

function leaf(name: string, value: unknown): unknown {
  if (typeof value === 'boolean' || name === NUMBER_OR_STRING) return typeof value === 'object' ? null : value
  if (NUMBERS.test(name)) return typeof value === 'number' || (typeof value === 'string' && value && Number.isFinite(Number(value))) ? Number(value) : null
  if (typeof value === 'number') return ID.test(name) ? String(value) : value
  return typeof value === 'string' ? value : null
}

function validateValue({name, fields}: Field, value: unknown): unknown {
  const one = (item: unknown) => (fields ? (isRecord(item) ? validateRecord(fields, item) : null) : leaf(name, item))
  const isList = LISTS.has(name)
  if (Array.isArray(value)) {
    if (!isList && !fields) return null
    const valid = value.map(one).filter(item => item !== null)
    // Without a single valid item, the list itself is invalid.
    return valid.length || value.every(item => item === null) ? valid : null
  }
  // In the rows of a browse page, "items" is a page object instead of a list.
  if (!isList || (isRecord(value) && 'items' in value)) return one(value)
  return name === 'items' && value == null ? [] : null
}

function validateFields(fields: readonly Field[], record: Fields): Fields {
  const present = fields.filter(({key, conditions}) => key in record || !conditions.length)
  return Object.fromEntries(present.map(field => [field.key, validateValue(field, record[field.key])]))
}

/** Returns null if `items` is not a list. An empty list would hide the error. */
function validateRecord(fields: readonly Field[], record: Fields): Fields | null {
  const valid = validateFields(fields, record)
  return valid.items === null ? null : valid
}

export function validateData(fields: readonly Field[], data: unknown): Fields {
  if (!isRecord(data)) throw new Error('The server answered without data')
  const valid = validateFields(fields, data)
  const invalidField = Object.keys(valid).find(name => valid[name] === null && data[name] != null)
  if (invalidField) throw new Error(`The server answered ${invalidField} with something else`)
  return valid
}
