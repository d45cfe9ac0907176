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

// Which rows and cards of a server screen are drawn, and in which order.

/** The rows that the home screen draws. The compiler wants a drawing in `HomeRow.tsx` for each. */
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
const FIRST_API_LEVEL_WITH_NEW_EPISODES = 29
const FIRST_ANDROID_WITH_NEW_EPISODES = 10

type Item = ContentCollectionItem

const isHeroAction = ({action}: Item) => action?.actionType === ACTION_TYPES.MEDIA_PLUS || action?.actionType === ACTION_TYPES.MEDIA_FREE

const isValidContentItem = (item?: Item | null): item is Item =>
  Boolean(item && (item.episode?.id || item.season?.id || item.series?.id || item.curatedMix?.id || isHeroAction(item)))

/** The rows of the given types with the cards that can be drawn, both in the server's order. */
export function sortAndFilterHomeScreenCollections(
  rows: readonly (ScreenContentCollection | null)[],
  supportedTypes: readonly string[],
): ScreenContentCollection[] {
  const kept = rows.flatMap(row => {
    const collection = row?.contentCollection
    if (!row || !collection?.type || !supportedTypes.includes(collection.type)) return []
    const items = sortByKeyAscending((collection.contentCollectionItems?.items ?? []).filter(isValidContentItem), ({order}) => order ?? 0)
    const connection = {__typename: 'ModelContentCollectionItemConnection', ...collection.contentCollectionItems, items}
    return [{...row, contentCollection: {...collection, contentCollectionItems: connection}}]
  })
  return sortByKeyAscending(kept, ({order}) => order ?? 0)
}

/** Promoted films of the plus tier are for plus listeners. */
export const filterHeroItems = (items: readonly Item[] | null | undefined, isBrimolaPlus: boolean): Item[] =>
  (items ?? []).filter(item => isValidContentItem(item) && (isBrimolaPlus || item.action?.actionType !== ACTION_TYPES.MEDIA_PLUS))

/** The row of Dolby Atmos episodes is for those who can hear them. */
export const shouldRenderCollection = (label: string | null | undefined, isBrimolaPlus: boolean, isAtmosCompatible: boolean): boolean =>
  label?.toLowerCase() !== DOLBY_ATMOS_LABEL || (isBrimolaPlus && isAtmosCompatible)

type SystemSpecs = {apiLevel?: number; systemVersion?: string}

export const getSystemSpecs = (): SystemSpecs => ({apiLevel: phone.apiLevel, systemVersion: phone.osVersion})

/** Old Android devices cannot keep up with the row of new episodes. */
export const shouldRenderAndroidRow = ({apiLevel = 0, systemVersion}: SystemSpecs): boolean =>
  phone.os !== 'android' || apiLevel >= FIRST_API_LEVEL_WITH_NEW_EPISODES || Number(systemVersion) >= FIRST_ANDROID_WITH_NEW_EPISODES

type Slide = {width: number; wordmarks: readonly Pick<WordmarkRecord, 'name'>[]; oldValue?: string; newValue?: string}

/** Where the rows of another home page come from: from the right when it stands later in the list. */
export function getSlideDirection({width, wordmarks, oldValue, newValue}: Slide): number {
  const places = wordmarks.map(({name}) => name)
  const from = places.indexOf(oldValue ?? '')
  return from >= 0 && from < places.indexOf(newValue ?? '') ? width : -width
}

type RefetchQuestion = {currentEpisodeId?: string; episodes: readonly Episode[]; isFocused: boolean; trackEnded: boolean}

/** An episode of the row has been heard to its end. */
export const shouldRefetchNewEpisodes = ({currentEpisodeId, episodes, isFocused, trackEnded}: RefetchQuestion): boolean =>
  isFocused && trackEnded && episodes.some(({id}) => id === currentEpisodeId)
