import {REST_ENDPOINT} from '#/core/env'
import {error, errorText, trace, warn} from '#/core/logger/logger'
import {DYNAMIC_CONTENT_KEY} from '#/core/storage/keys'
import {getAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import type {CuratedMix, Episode, Season, Series} from '#/data/content/records'
import {graphqlClient} from '#/data/graphql/client'
import {CuratedMixCardFields, EpisodeCardFields, SeasonCardFields, SeriesCardFields} from '#/data/graphql/documents/shapes'
import {getUserId, watchSignOut} from '#/data/session/currentUser'
import {moduleState} from '#/data/session/signOutHooks'
import {hasPassed} from '#/platform/clock/clock'
import {fetchWithStallTimeout} from '#/platform/network/fetchWithStallTimeout'
import {withFallback} from './failures'

// Rows that the server generates. They change slowly, so each is cached for a day.

/** A row that is exactly a day old is not stale yet. */
const STALE_MS = 24 * 60 * 60 * 1000 + 1

export type DynamicContentItem = {
  order?: number
  objectType?: 'series' | 'season' | 'episode' | 'curatedMix'
  /** Describes `season`. */
  exclusiveSeason?: boolean | null
  series?: Series
  season?: Season
  episode?: Episode
  curatedMix?: CuratedMix
}
type DynamicContent = {content: DynamicContentItem[]}

const FIELDS = `
  content {
    order objectType exclusiveSeason
    series { ${SeriesCardFields} slug order }
    season { ${SeasonCardFields} seasonNumber }
    episode { ${EpisodeCardFields} historyEpisodeId slug }
    curatedMix { ${CuratedMixCardFields} episodeCount }
  }`

type DynamicContentCache = Record<string, {content: DynamicContent; timestamp: number}>

const cache = moduleState('user', (): DynamicContentCache => ({}))
let isLoaded = false

export async function loadCache(): Promise<void> {
  const stored = await getAsyncStorageItem<DynamicContentCache>(DYNAMIC_CONTENT_KEY, {})
  cache.value = stored && typeof stored === 'object' ? stored : {}
  isLoaded = true
}

function getCachedDynamicContent(id: string): DynamicContent | null {
  if (!isLoaded) {
    warn('getCachedDynamicContent: cache not ready')
    return null
  }
  const entry = Object.hasOwn(cache.value, id) ? cache.value[id] : undefined
  return entry && !hasPassed(STALE_MS, entry.timestamp) ? entry.content : null
}

async function updateCachedDynamicContent(id: string, content: DynamicContent): Promise<void> {
  if (!isLoaded) return warn('updateCachedDynamicContent: cache not ready')
  cache.value = {...cache.value, [id]: {content, timestamp: Date.now()}}
  await setAsyncStorageItem(DYNAMIC_CONTENT_KEY, cache.value)
}

/** In characters of JSON */
export function getDynamicContentCacheSize(): number {
  try {
    return JSON.stringify(cache.value).length
  } catch (failure) {
    warn('getDynamicContentCacheSize', {error: errorText(failure)})
    return 0
  }
}

export async function clearDynamicContentCache(): Promise<void> {
  cache.value = {}
  isLoaded = true
  await setAsyncStorageItem(DYNAMIC_CONTENT_KEY, cache.value)
}

const MAX_CARDS = 24

export async function fetchDynamicContent({id}: {id: string}): Promise<DynamicContent | null> {
  const cached = getCachedDynamicContent(id)
  trace(`fetchDynamicContent: ${cached ? 'using cached' : 'fetching'} content`)
  return cached ?? withFallback('fetchdynamiccontent', null, () => requestContent(id), error)
}

async function requestContent(id: string): Promise<DynamicContent> {
  const hasSignedOut = watchSignOut()
  const headers = {Accept: 'application/json', 'Content-Type': 'application/json', 'Cache-Control': 'no-cache', 'algolia-user-id': getUserId() ?? ''}
  const response = await fetchWithStallTimeout(`${REST_ENDPOINT}/dynamicContentCollection/${id}?enableRegionSort=true&limit=${MAX_CARDS}`, {headers})
  const data = graphqlClient.check<DynamicContent>(FIELDS, await response.json())
  // An error response is JSON too, and would be cached for a day.
  if (!response.ok || !Array.isArray(data.content)) throw new Error(`Collection ${id} answered with status ${response.status} and without content`)
  if (!hasSignedOut()) await updateCachedDynamicContent(id, data)
  return data
}
