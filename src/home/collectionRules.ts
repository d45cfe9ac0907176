import type {WordmarkRecord} from '#/core/config/defaults'
import {
  COLLECTION_TYPE_ALL_SERIES,
  COLLECTION_TYPE_CONTINUE_LISTENING,
  COLLECTION_TYPE_DYNAMIC_CONTENT,
  COLLECTION_TYPE_FILTER_ALL_SERIES,
  COLLECTION_TYPE_FILTER_CONTINUE_LISTENING,
  COLLECTION_TYPE_FILTER_DYNAMIC_CONTENT,
  COLLECTION_TYPE_FILTER_HERO,
  COLLECTION_TYPE_FILTER_MIXED_CONTENT,
  COLLECTION_TYPE_FILTER_NEW_EPISODES,
  COLLECTION_TYPE_HERO,
  COLLECTION_TYPE_MIXED_CONTENT,
  COLLECTION_TYPE_NEW_EPISODES,
} from '#/data/content/collectionTypes'
import {sortByKeyAscending} from '#/data/content/episodeLists'
import {ACTION_TYPES} from '#/data/content/media'
import type {ContentCollectionItem, Episode, ScreenContentCollection} from '#/data/content/records'
import {phone} from '#/platform/phone/phone'

// Filters and sorts the rows and cards of a home page.

/** The row types that the home screen supports. `HomeRow.tsx` does not compile unless it renders all of them. */
export const SUPPORTED_COLLECTION_TYPES = [
  COLLECTION_TYPE_CONTINUE_LISTENING,
  COLLECTION_TYPE_MIXED_CONTENT,
  COLLECTION_TYPE_HERO,
  COLLECTION_TYPE_NEW_EPISODES,
  COLLECTION_TYPE_ALL_SERIES,
  COLLECTION_TYPE_FILTER_HERO,
  COLLECTION_TYPE_FILTER_CONTINUE_LISTENING,
  COLLECTION_TYPE_FILTER_NEW_EPISODES,
  COLLECTION_TYPE_FILTER_MIXED_CONTENT,
  COLLECTION_TYPE_FILTER_ALL_SERIES,
  COLLECTION_TYPE_FILTER_DYNAMIC_CONTENT,
  COLLECTION_TYPE_DYNAMIC_CONTENT,
] as const

export type HomeRowType = (typeof SUPPORTED_COLLECTION_TYPES)[number]

const DOLBY_ATMOS_LABEL = 'listen in dolby atmos'
const MIN_API_LEVEL_FOR_NEW_EPISODES = 29
const MIN_ANDROID_FOR_NEW_EPISODES = 10

type Item = ContentCollectionItem

const isHeroAction = ({action}: Item) => action?.actionType === ACTION_TYPES.MEDIA_PLUS || action?.actionType === ACTION_TYPES.MEDIA_FREE

const isValidContentItem = (item?: Item | null): item is Item =>
  Boolean(item && (item.episode?.id || item.season?.id || item.series?.id || item.curatedMix?.id || isHeroAction(item)))

/** Returns the rows of the supported types with their valid cards, both sorted by `order`. */
export function sortAndFilterHomeScreenCollections(
  rows: readonly (ScreenContentCollection | null)[],
  supportedTypes: readonly string[],
): ScreenContentCollection[] {
  const supported = rows.flatMap(row => {
    const collection = row?.contentCollection
    if (!row || !collection?.type || !supportedTypes.includes(collection.type)) return []
    const items = sortByKeyAscending((collection.contentCollectionItems?.items ?? []).filter(isValidContentItem), ({order}) => order ?? 0)
    const connection = {__typename: 'ModelContentCollectionItemConnection', ...collection.contentCollectionItems, items}
    return [{...row, contentCollection: {...collection, contentCollectionItems: connection}}]
  })
  return sortByKeyAscending(supported, ({order}) => order ?? 0)
}

/** Removes Plus media for free users. */
export const filterHeroItems = (items: readonly Item[] | null | undefined, isBrimolaPlus: boolean): Item[] =>
  (items ?? []).filter(item => isValidContentItem(item) && (isBrimolaPlus || item.action?.actionType !== ACTION_TYPES.MEDIA_PLUS))

/** Hides the Dolby Atmos row from free users, and on devices that can't play Dolby Atmos. */
export const shouldRenderCollection = (label: string | null | undefined, isBrimolaPlus: boolean, isAtmosCompatible: boolean): boolean =>
  label?.toLowerCase() !== DOLBY_ATMOS_LABEL || (isBrimolaPlus && isAtmosCompatible)

type SystemSpecs = {apiLevel?: number; systemVersion?: string}

export const getSystemSpecs = (): SystemSpecs => ({apiLevel: phone.apiLevel, systemVersion: phone.osVersion})

/** Old Android devices are too slow for the row of new episodes. */
export const shouldRenderAndroidRow = ({apiLevel = 0, systemVersion}: SystemSpecs): boolean =>
  phone.os !== 'android' || apiLevel >= MIN_API_LEVEL_FOR_NEW_EPISODES || Number(systemVersion) >= MIN_ANDROID_FOR_NEW_EPISODES

type Slide = {width: number; wordmarks: readonly Pick<WordmarkRecord, 'name'>[]; oldValue?: string; newValue?: string}

/** Start offset of the slide animation to another home page: from the right if it comes later in the list. */
export function getSlideDirection({width, wordmarks, oldValue, newValue}: Slide): number {
  const names = wordmarks.map(({name}) => name)
  const from = names.indexOf(oldValue ?? '')
  return from >= 0 && from < names.indexOf(newValue ?? '') ? width : -width
}

type RefetchParams = {currentEpisodeId?: string; episodes: readonly Episode[]; isFocused: boolean; trackEnded: boolean}

/** True when an episode of the row has just ended. */
export const shouldRefetchNewEpisodes = ({currentEpisodeId, episodes, isFocused, trackEnded}: RefetchParams): boolean =>
  isFocused && trackEnded && episodes.some(({id}) => id === currentEpisodeId)
