import type {FieldFunctionOptions, FieldPolicy, Reference, StoreObject, TypePolicies} from '@apollo/client/cache'

// Several screens ask for parts of the same record, and their answers add up in the store: none may make another one's unreadable.

type Fields<Policy> = Record<string, Policy>
const all = (policy: FieldPolicy, ...fields: string[]): Fields<FieldPolicy> => Object.fromEntries(fields.map(field => [field, policy]))

/** One record or page of a list: what an answer does not name stays. */
const merged: FieldPolicy = {merge: true}

type Inline = {url?: string | Inline | null} & Fields<unknown>
const isInline = (value: unknown): value is Inline => typeof value === 'object' && value !== null && !Array.isArray(value)
const addressOf = (record: Inline): unknown => (isInline(record.url) ? addressOf(record.url) : record.url)

function withStored(stored: Inline, incoming: Inline): Inline {
  const url = isInline(stored.url) && isInline(incoming.url) ? withStored(stored.url, incoming.url) : incoming.url
  return {...stored, ...incoming, url}
}

/** Pictures and streams have no ids: their address tells which is which. */
const byAddress: FieldPolicy<Inline[] | null> = {
  merge: (stored, incoming) =>
    incoming?.map(record => {
      const same = stored?.find(other => addressOf(other) === addressOf(record))
      return same ? withStored(same, record) : record
    }) ?? incoming,
}

/** Not known unless the screen's own query has asked: a show that another one brings into its list leaves the list readable. */
const orUnknown: FieldPolicy = {merge: true, read: (stored = null) => stored}

type Page = StoreObject & {items?: readonly Reference[] | null; nextToken?: string | null}

/** A screen appends further pages to the first one. When that one is asked for again, the others stay behind it. */
function keepPages(stored: Page | undefined, incoming: Page, {args}: Pick<FieldFunctionOptions, 'args'>): Page {
  const page = {...stored, ...incoming}
  const [shown, items] = [stored?.items ?? [], incoming.items ?? []]
  const pageSize: number = args?.limit ?? 0
  const isWhole = incoming.nextToken === null || items.length < pageSize
  if (isWhole || shown.length <= pageSize) return page
  const known = new Set(items.map(({__ref}) => __ref))
  const end = shown.findIndex(({__ref}) => __ref === items.at(-1)?.__ref)
  const rest = end < 0 ? [] : shown.slice(end + 1).filter(({__ref}) => !known.has(__ref))
  return rest.length ? {...page, items: [...items, ...rest], ...('nextToken' in page && {nextToken: stored?.nextToken})} : page
}

export const typePolicies: TypePolicies = {
  Favorite: {
    fields: {
      // Some answers name the show without its id: those fields go into the stored show.
      series: {merge: (stored, incoming, {isReference, mergeObjects}) => (isReference(incoming) ? incoming : mergeObjects(stored, incoming))},
    },
  },
  Series: {
    fields: {
      ...all(merged, 'contentCollections', 'curatedMix', 'favorites', 'episodePopularity', 'hosts', 'genres', 'networks', 'seasonPopularity', 'seasons'),
      ...all(orUnknown, 'episodes', 'episodeReleases'),
      ...all(byAddress, 'images', 'cinemagraphs', 'videoTrailers'),
    },
  },
  Season: {fields: {...all(merged, 'episodes'), ...all(byAddress, 'images', 'cinemagraphs')}},
  Episode: {fields: {...all(merged, 'listeningHistory'), ...all(byAddress, 'images', 'cinemagraphs', 'media', 'mediaPlus')}},
  CuratedMix: {fields: {...all(merged, 'curatedMixEpisodes', 'curatedMixSeries'), ...all(byAddress, 'images')}},
  ContentCollectionItem: {fields: all(byAddress, 'images')},
  Host: {fields: all(byAddress, 'portrait', 'socialLinks')},
  Query: {
    fields: {
      episodesBySeason: {keyArgs: ['seasonID', 'sortDirection'], merge: keepPages},
      searchEpisodes: {merge: keepPages},
      favoritesByUser: {keyArgs: ['user'], merge: true},
    },
  },
}
