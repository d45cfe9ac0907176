import {StoredRecord} from './storedRecord'

// Merge policies of the response cache. Screens request different fields of the same record, and no response may remove what another screen needs.

type Inline = Record<string, unknown>
const isInline = (value: unknown): value is Inline => typeof value === 'object' && value !== null && !Array.isArray(value) && !(value instanceof StoredRecord)

export type Policy = {
  /** The arguments that are part of the field's cache key; by default all of them. */
  args?: string[]
  /** Merges a new value into the cached one. By default it replaces it. `next` holds the variables of a `fetchMore`. */
  merge?(stored: unknown, incoming: unknown, args: Inline, next?: Inline): unknown
  /** Read as null while it isn't cached. Otherwise one record that another query has added to a list would make the whole list a cache miss. */
  mayBeUnknown?: true
}
const all = (policy: Policy, ...fields: string[]): Record<string, Policy> => Object.fromEntries(fields.map(field => [field, policy]))

/** Keeps the cached fields that the response does not contain. */
function merge(stored: unknown, incoming: unknown): unknown {
  if (!isInline(incoming)) return incoming
  // Some responses contain a record without its id.
  if (stored instanceof StoredRecord) return stored.merge(incoming)
  return isInline(stored) ? {...stored, ...incoming} : incoming
}
const merged: Policy = {merge}

const urlOf = (record: Inline): unknown => (isInline(record.url) ? urlOf(record.url) : record.url)

function withStored(stored: Inline, incoming: Inline): Inline {
  const url = isInline(stored.url) && isInline(incoming.url) ? withStored(stored.url, incoming.url) : incoming.url
  return {...stored, ...incoming, url}
}

/** Images and streams have no id, so their URL identifies them. */
const byUrl: Policy = {
  merge(stored, incoming) {
    if (!Array.isArray(stored) || !Array.isArray(incoming)) return incoming
    return incoming.map(record => {
      const same = stored.find(other => urlOf(other) === urlOf(record))
      return same ? withStored(same, record) : record
    })
  },
}

type Page = Inline & {
  items?: unknown[] | null
  nextToken?: string | null
  /** The token that the last page was requested with. */
  lastToken?: unknown
}

/**
 * Pagination: a screen loads a list page by page, and refetches the first page whenever it opens. Pages that are already loaded stay. Each
 * record is listed once, also when a newly published one has pushed it to the next page.
 */
function mergePages(stored: unknown, incoming: unknown, {limit}: Inline, next?: Inline): unknown {
  if (!isInline(stored) || !isInline(incoming)) return incoming
  const previous: Page = stored
  const page: Page = {...stored, ...incoming}
  const [shown, items] = [previous.items ?? [], (incoming as Page).items ?? []]
  if (next) {
    const known = new Set(shown)
    return {...page, items: [...shown, ...items.filter(record => !known.has(record))], lastToken: next.nextToken}
  }
  const pageSize = Number(limit ?? 0)
  const isWhole = incoming.nextToken === null || items.length < pageSize
  if (isWhole || shown.length <= pageSize) return page
  const known = new Set(items)
  const end = shown.indexOf(items.at(-1))
  const rest = end < 0 ? [] : shown.slice(end + 1).filter(record => !known.has(record))
  if (!rest.length) return page
  // The last page can be requested again, because new records may have been published since.
  const nextToken = previous.nextToken ?? previous.lastToken ?? null
  return {...page, items: [...items, ...rest], ...('nextToken' in page && {nextToken})}
}

/** By type and field. */
export const policies: Record<string, Record<string, Policy> | undefined> = {
  Favorite: {series: merged},
  Series: {
    ...all(merged, 'contentCollections', 'curatedMix', 'favorites', 'episodePopularity', 'hosts', 'genres', 'networks', 'seasonPopularity', 'seasons'),
    ...all({merge, mayBeUnknown: true}, 'episodes', 'episodeReleases'),
    ...all(byUrl, 'images', 'cinemagraphs', 'videoTrailers'),
  },
  Season: {episodes: merged, ...all(byUrl, 'images', 'cinemagraphs')},
  Episode: {listeningHistory: merged, ...all(byUrl, 'images', 'cinemagraphs', 'media', 'mediaPlus')},
  CuratedMix: {...all(merged, 'curatedMixEpisodes', 'curatedMixSeries'), images: byUrl},
  ContentCollectionItem: {images: byUrl},
  Host: all(byUrl, 'portrait', 'socialLinks'),
  Query: {
    episodesBySeason: {args: ['seasonID', 'sortDirection'], merge: mergePages},
    searchEpisodes: {merge: mergePages},
    favoritesByUser: {args: ['user'], merge},
  },
}
