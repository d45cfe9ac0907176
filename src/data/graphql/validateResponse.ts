import type {Field} from './document'

// The server may answer null for everything, also within a list, and may be wrong. What reaches the store is as its document and
// `records.ts` say, so that nobody has to look again: lists have no holes, a number is a number and an id a text. What makes no sense counts as not known.

type Fields = Record<string, unknown>

const LISTS = new Set(
  `items media mediaPlus images cinemagraphs videoTrailers portrait socialLinks existingProviders
  mediaFeatureKeywords keywords networkKeywords genreExternal markets relatedSeries`.split(/\s+/),
)
const NUMBERS = /^(duration|width$|height$|page|total)|(Count\w*|Number|Completed|Popularity(US|GB)?)$|^(allTime|daily|weekly|monthly)$/
const ID = /^id$|ID$/
/** A row's place, or the name of the order in which a show is heard. */
const EITHER = 'order'

const isRecord = (value: unknown): value is Fields => typeof value === 'object' && value !== null && !Array.isArray(value)

function leaf(name: string, value: unknown): unknown {
  if (typeof value === 'boolean' || name === EITHER) return typeof value === 'object' ? null : value
  if (NUMBERS.test(name)) return typeof value === 'number' || (typeof value === 'string' && value && Number.isFinite(Number(value))) ? Number(value) : null
  if (typeof value === 'number') return ID.test(name) ? String(value) : value
  return typeof value === 'string' ? value : null
}

function checkedValue({name, fields}: Field, value: unknown): unknown {
  const one = (item: unknown) => (fields ? (isRecord(item) ? checked(fields, item) : null) : leaf(name, item))
  const isList = LISTS.has(name)
  if (Array.isArray(value)) return isList || fields ? value.map(one).filter(item => item !== null) : null
  // The rows of a browse page hold a page of items where others hold the items themselves.
  if (!isList || (isRecord(value) && 'items' in value)) return one(value)
  return name === 'items' ? [] : null
}

function checked(fields: readonly Field[], record: Fields): Fields {
  const present = fields.filter(({key, conditions}) => key in record || !conditions.length)
  return Object.fromEntries(present.map(field => [field.key, checkedValue(field, record[field.key])]))
}

export function validateData(fields: readonly Field[], data: unknown): Fields {
  if (!isRecord(data)) throw new Error('The server answered without data')
  const answer = checked(fields, data)
  const senseless = Object.keys(answer).find(name => answer[name] === null && data[name] != null)
  if (senseless) throw new Error(`The server answered ${senseless} with something else`)
  return answer
}
