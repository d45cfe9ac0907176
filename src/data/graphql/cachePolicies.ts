import {StoredRecord} from './storedRecord'

// Several screens ask for parts of the same record, and their answers add up in the store: none may make another one's unreadable.

type Inline = Record<string, unknown>
const isInline = (value: unknown): value is Inline => typeof value === 'object' && value !== null && !Array.isArray(value) && !(value instanceof StoredRecord)

export type Policy = {
  /** The arguments that tell one value of the field from another; all of them unless given. */
  args?: string[]
  /** What to keep of the stored value. A new one replaces it unless this is given. `next` holds the variables that asked for a further page. */
  merge?(stored: unknown, incoming: unknown, args: Inline, next?: Inline): unknown
  /** Null unless the screen's own document has asked: a show that another one brings into its list leaves the list readable. */
  mayBeUnknown?: true
}
const all = (policy: Policy, ...fields: string[]): Record<string, Policy> => Object.fromEntries(fields.map(field => [field, policy]))

/** One record or page of a list: what an answer does not name stays. */
function merge(stored: unknown, incoming: unknown): unknown {
  if (!isInline(incoming)) return incoming
  // Some answers name a record without its id.
  if (stored instanceof StoredRecord) return stored.take(incoming)
  return isInline(stored) ? {...stored, ...incoming} : incoming
}
const merged: Policy = {merge}

const addressOf = (record: Inline): unknown => (isInline(record.url) ? addressOf(record.url) : record.url)

function withStored(stored: Inline, incoming: Inline): Inline {
  const url = isInline(stored.url) && isInline(incoming.url) ? withStored(stored.url, incoming.url) : incoming.url
  return {...stored, ...incoming, url}
}

/** Pictures and streams have no ids: their address tells which is which. */
const byAddress: Policy = {
  merge(stored, incoming) {
    if (!Array.isArray(stored) || !Array.isArray(incoming)) return incoming
    return incoming.map(record => {
      const same = stored.find(other => addressOf(other) === addressOf(record))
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
 * A screen loads a list page by page, and its first page again whenever it opens. Loaded pages stay. Each record is listed once, also when a
 * newly published one has pushed it to the next page.
 */
function growList(stored: unknown, incoming: unknown, {limit}: Inline, next?: Inline): unknown {
  if (!isInline(stored) || !isInline(incoming)) return incoming
  const former: Page = stored
  const page: Page = {...stored, ...incoming}
  const [shown, items] = [former.items ?? [], (incoming as Page).items ?? []]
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
  // After the last page new records may have been published, so that page can be requested again.
  const nextToken = former.nextToken ?? former.lastToken ?? null
  return {...page, items: [...items, ...rest], ...('nextToken' in page && {nextToken})}
}

/** By type and field. */
export const policies: Record<string, Record<string, Policy> | undefined> = {
  Favorite: {series: merged},
  Series: {
    ...all(merged, 'contentCollections', 'curatedMix', 'favorites', 'episodePopularity', 'hosts', 'genres', 'networks', 'seasonPopularity', 'seasons'),
    ...all({merge, mayBeUnknown: true}, 'episodes', 'episodeReleases'),
    ...all(byAddress, 'images', 'cinemagraphs', 'videoTrailers'),
  },
  Season: {episodes: merged, ...all(byAddress, 'images', 'cinemagraphs')},
  Episode: {listeningHistory: merged, ...all(byAddress, 'images', 'cinemagraphs', 'media', 'mediaPlus')},
  CuratedMix: {...all(merged, 'curatedMixEpisodes', 'curatedMixSeries'), images: byAddress},
  ContentCollectionItem: {images: byAddress},
  Host: all(byAddress, 'portrait', 'socialLinks'),
  Query: {
    episodesBySeason: {args: ['seasonID', 'sortDirection'], merge: growList},
    searchEpisodes: {merge: growList},
    favoritesByUser: {args: ['user'], merge},
  },
}
