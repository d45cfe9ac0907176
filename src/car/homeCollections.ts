import {error, errorText} from '#/core/logger/logger'
import {fetchNewEpisodesAndContinueListeningEpisodes} from '#/data/api/carScreens'
import {type DynamicContentItem, fetchDynamicContent} from '#/data/api/dynamicContent'
import {type CarCollection, fetchCarplayUserScreen} from '#/data/api/rest'
import {getFilteredEpisodesByAppMode, isKidsMode} from '#/data/content/appMode'
import {CLOUDINARY_ANDROIDAUTO_GET_CAROUSEL_ITEM, CLOUDINARY_CARPLAY_GET_CAROUSEL_ITEM} from '#/data/content/artwork'
import {
  COLLECTION_TYPE_CONTINUE_LISTENING,
  COLLECTION_TYPE_DYNAMIC_CONTENT,
  COLLECTION_TYPE_FILTER_DYNAMIC_CONTENT,
  COLLECTION_TYPE_FILTER_MIXED_CONTENT,
  COLLECTION_TYPE_MIXED_CONTENT,
  COLLECTION_TYPE_NEW_EPISODES,
  SCREEN_TYPE_HOME,
} from '#/data/content/collectionTypes'
import {sortByKeyAscending} from '#/data/content/episodeLists'
import {filterExclusiveEpisodes} from '#/data/content/media'
import type {ContentCollectionItem, Episode} from '#/data/content/records'
import type {AppThunk, RootState} from '#/data/store/rootReducer'
import {isEpisodeHeard, isPlus} from '#/data/store/selectors'
import {WORDMARK_HOMEPAGES} from '#/home/wordmarks/wordmarks'
import {phone} from '#/platform/phone/phone'
import {
  type CarItem,
  generateCuratedMixItem,
  generateEpisodeItem,
  generateEpisodeItems,
  generateSeasonItem,
  generateSeriesItem,
  getSizedImageUrl,
  getViewer,
  type Viewer,
} from './items'
import {CONTINUE_LISTENING_TITLE, NEW_EPISODES_TITLE} from './vocabulary'

/** `isWhole` is false when one of the requests failed. */
type CarHome = {rows: CarItem[]; isWhole: boolean}

type Row = CarItem & {items: CarItem[]}
type OrderedRow = Row & {position: number}

/** In kids mode the list is filtered afterwards, so more episodes are requested. */
const KIDS_LIMIT = 200

/** A row that only advertises a feature of the phone's Home screen. */
const EXCLUDED_LABEL = 'listen in dolby atmos'

/** Returns the rows of a car's home screen: those of the server that a car can show, and the user's own. Null on failure. */
export const fetchCarHome = (): AppThunk<Promise<CarHome | null>> => async (_dispatch, getState) => {
  const {appMode, config} = getState()
  const limit = config.carplay.listCounts?.dynamicListCount || 12
  const isForKids = isKidsMode(appMode)
  const [screen, episodes] = await Promise.all([
    fetchCarplayUserScreen({screenType: isForKids ? WORDMARK_HOMEPAGES.HOME_KIDS : SCREEN_TYPE_HOME, isEntitled: isPlus(getState())}).then(
      response => response?.contentCollections && fetchAndFillInDynamicContentRows(response.contentCollections),
    ),
    fetchNewEpisodesAndContinueListeningEpisodes({limit: isForKids ? KIDS_LIMIT : limit}).catch((failure: unknown) => {
      error('fetchCarPlayScreen', {error: errorText(failure)})
      return null
    }),
  ])
  if (!screen && !episodes) return null
  const viewer = getViewer(getState())
  const serverRows = (screen ?? []).flatMap(collection => parseCarHomeCollection(viewer, collection) ?? [])
  const own = ownRows(getState(), viewer, limit, episodes?.continueListening?.items, episodes?.newEpisodes?.items)
  const rows = sortByKeyAscending([...serverRows, ...own], ({position}) => position).map(({position: _, ...row}) => row)
  return {rows, isWhole: Boolean(screen && episodes)}
}

type Content = ContentCollectionItem | DynamicContentItem
type Collection = {id: string; type: string; label: string; position: number; items: readonly Content[]; isDynamic: boolean}

/** Dynamic rows come without items, which are fetched one row at a time. */
async function fetchAndFillInDynamicContentRows(collections: readonly CarCollection[]): Promise<Collection[]> {
  const requests = collections.map(async ({order, contentCollection}): Promise<Collection | null> => {
    if (!contentCollection) return null
    const {id, label, type, contentCollectionItems} = contentCollection
    const isDynamic = type === COLLECTION_TYPE_DYNAMIC_CONTENT || type === COLLECTION_TYPE_FILTER_DYNAMIC_CONTENT
    const isMixed = isDynamic || type === COLLECTION_TYPE_FILTER_MIXED_CONTENT
    const items = isDynamic ? (await fetchDynamicContent({id}))?.content : contentCollectionItems
    if (isDynamic && !items) error('[AndroidAuto] - Error fetching Dynamic Content Row', {id, label})
    return {id, type: isMixed ? COLLECTION_TYPE_MIXED_CONTENT : (type ?? ''), label: label ?? '', position: order ?? 0, items: items ?? [], isDynamic}
  })
  return (await Promise.all(requests)).filter(collection => collection !== null)
}

function parseCarHomeCollection(viewer: Viewer, {id, type, label, position, items: contents, isDynamic}: Collection): OrderedRow | null {
  if (type !== COLLECTION_TYPE_MIXED_CONTENT || label.toLowerCase() === EXCLUDED_LABEL) return null
  const sizing = {bypassCloudinary: isDynamic && phone.os === 'ios'}
  const sorted = sortByKeyAscending([...contents], content => content?.order ?? 0)
  const items = sorted.flatMap(content => parseContent(viewer, content, sizing) ?? [])
  return items.length > 0 ? {id, type, text: label, detailText: '', imageUrl: imageOfRow(viewer, sorted), items, position} : null
}

/** Returns null for content that a car cannot list or the user may not play. */
function parseContent(viewer: Viewer, content: Content | null, sizing: {bypassCloudinary: boolean}): CarItem | null {
  const {series, season, curatedMix, episode, exclusiveSeason} = content ?? {}
  const isForPlus = series?.exclusive || (season && exclusiveSeason) || (episode && !episode.publishDate)
  if (isForPlus && !viewer.isEntitled) return null
  if (series) return generateSeriesItem(viewer, series, sizing)
  if (season) {
    const show = {imageUrl: getSizedImageUrl(viewer, season.series?.images), order: season.series?.order, seriesId: season.seriesID}
    return generateSeasonItem(viewer, season, show, sizing)
  }
  if (curatedMix) return generateCuratedMixItem(viewer, curatedMix, sizing)
  return episode ? generateEpisodeItem(viewer, episode) : null
}

const rowSizing = () => ({cloudinaryWidth: phone.os === 'ios' ? CLOUDINARY_CARPLAY_GET_CAROUSEL_ITEM : CLOUDINARY_ANDROIDAUTO_GET_CAROUSEL_ITEM})

function imageOfRow(viewer: Viewer, contents: readonly Content[]): string | undefined {
  const {series, season, episode, curatedMix} = contents[0] ?? {}
  return getSizedImageUrl(viewer, (series ?? season ?? episode ?? curatedMix)?.images, rowSizing())
}

type Episodes = Episode[] | null | undefined

/** Continue Listening and New Episodes, without finished episodes. An episode that was started in a mix resumes in that mix. */
function ownRows({appMode, listeningHistory}: RootState, viewer: Viewer, limit: number, continued: Episodes, fresh: Episodes): OrderedRow[] {
  const row = (type: string, text: string, position: number, all: Episodes): OrderedRow => {
    const playable = (viewer.isEntitled ? all : filterExclusiveEpisodes(all)) ?? []
    const unplayed = playable.filter(episode => !isEpisodeHeard(viewer, episode))
    const episodes = getFilteredEpisodesByAppMode({...appMode, episodes: unplayed, limit})
    const imageUrl = getSizedImageUrl(viewer, episodes[0]?.images, rowSizing())
    return {id: type, type, text, detailText: '', imageUrl, items: generateEpisodeItems(viewer, episodes), position}
  }
  const started = row(COLLECTION_TYPE_CONTINUE_LISTENING, CONTINUE_LISTENING_TITLE, 2, continued)
  const inMixes = started.items.map(item => ({...item, curatedMixId: listeningHistory.curatedMixStorage[item.id]?.id}))
  return [{...started, items: inMixes}, row(COLLECTION_TYPE_NEW_EPISODES, NEW_EPISODES_TITLE, 4, fresh)]
}
