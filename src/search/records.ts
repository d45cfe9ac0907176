import {ITEM_TYPES} from '#/data/content/media'
import type {Episode, ImageAsset, Season, Series, SeriesGenre} from '#/data/content/records'

// What the hosted search service finds, as the cards of the results read it.

type Texts = {series?: string; season?: string; episode?: string} | null

/** A hit has many more fields, which the cards find again in the result. */
type Hit = {
  objectID: string
  objectType?: string
  seriesID?: string
  seasonID?: string
  episodeID?: string
  /** Plain in a mix, as are its descriptions. */
  title?: Texts | string
  description?: Texts | string
  descriptionPlus?: Texts | string
  imageUrl?: string
  imageSize?: [width: number, height: number]
  genres?: string[]
  releaseDate?: string | number
}

/** The answer for one index. */
export type ServiceResult = {index?: string; queryID?: string; hits: Hit[]; userData?: {contentPages?: ContentPage[]}[]}

type Found = {
  /** Of the search that found it. */
  queryID?: string
  images?: ImageAsset[]
}
export type SeriesResult = Omit<Series, 'images'> & Found & {objectType: 'series'; seriesID?: string; seasonID?: undefined}
export type SeasonResult = Omit<Season, 'images' | 'seriesID'> &
  Found & {objectType: 'season'; seriesID?: string; seasonID?: string; seriesTitle?: string; genres: Series['genres']; explicit?: boolean}
export type EpisodeResult = Episode & Found & {objectType: 'episode'}
export type CuratedMixResult = Found & {
  objectType: 'curatedmix'
  id: string
  objectID: string
  title?: string
  description?: string
  descriptionPlus?: string
  genres?: string[]
  episodeCountFull?: number
  seriesIDs?: string[]
  seriesTitles?: string[]
}

export const SEARCH_RESULT_TYPE_CONTENT_PAGE = 'SEARCH_RESULT_TYPE_CONTENT_PAGE'

/** A page that an editor has attached to a query. */
export type ContentPage = Partial<Omit<Series, 'images'>> & {
  title: string
  images?: ImageAsset[]
  objectType?: undefined
  seriesID?: string
  seasonID?: string
  queryID?: string
  /** The path of a link into the application. */
  location?: {screen?: string}
}
export type ContentPageResult = ContentPage & {type: typeof SEARCH_RESULT_TYPE_CONTENT_PAGE}

/** What stands under "Shows". */
export type ShowResult = SeriesResult | SeasonResult | CuratedMixResult

export type SearchResultSet = {episodes: EpisodeResult[]; series: ShowResult[]; contentPages: ContentPage[]}

const textOf = (texts: Hit['title'], kind: 'series' | 'season' | 'episode') => (typeof texts === 'object' ? texts?.[kind] : undefined)

function dateOf(given: Hit['releaseDate']): string | undefined {
  const date = new Date(given ?? Number.NaN)
  return Number.isNaN(date.getTime()) ? undefined : date.toISOString()
}

const genresOf = ({genres}: Hit): {items?: SeriesGenre[]} => ({items: genres?.map(name => ({genre: {id: name, name}}))})

function resultOf(hit: Hit, queryID?: string): EpisodeResult | ShowResult | undefined {
  const {objectType, imageUrl: url, imageSize: [width, height] = []} = hit
  const found = {...hit, images: [{url, width, height}], queryID}
  const textsOf = (kind: 'series' | 'season' | 'episode') => ({
    title: textOf(hit.title, kind),
    description: textOf(hit.description, kind),
    descriptionPlus: textOf(hit.descriptionPlus, kind),
  })
  switch (objectType) {
    case ITEM_TYPES.SERIES:
      return {...found, ...textsOf('series'), id: hit.seriesID, genres: genresOf(hit)} as SeriesResult
    case ITEM_TYPES.SEASON:
      return {...found, ...textsOf('season'), id: hit.seasonID, seriesTitle: textOf(hit.title, 'series'), genres: genresOf(hit)} as SeasonResult
    case ITEM_TYPES.EPISODE: {
      const series = {id: hit.seriesID, title: textOf(hit.title, 'series'), genres: genresOf(hit)}
      return {...found, ...textsOf('episode'), id: hit.episodeID ?? hit.objectID, releaseDate: dateOf(hit.releaseDate), series} as EpisodeResult
    }
    case ITEM_TYPES.CURATED_MIX:
      return {...found, id: hit.objectID, descriptionPlus: hit.description} as CuratedMixResult
    default:
      return undefined
  }
}

/** All results in the order of the answer. */
export function transformAlgoliaSearchResults(results: readonly ServiceResult[] = []): SearchResultSet {
  const set: SearchResultSet = {episodes: [], series: [], contentPages: []}
  for (const {hits, queryID, userData} of results) {
    for (const page of userData?.[0]?.contentPages ?? []) {
      // Several indices may bring the same page.
      if (!set.contentPages.some(({title}) => title === page.title)) set.contentPages.push(page)
    }
    for (const hit of hits) {
      const result = resultOf(hit, queryID)
      if (result?.objectType === ITEM_TYPES.EPISODE) set.episodes.push(result)
      else if (result) set.series.push(result)
    }
  }
  return set
}

/** A season is a part of this show. */
export const getSearchResultSeriesId = ({seriesID, id}: {seriesID?: string; id?: string}): string | undefined => seriesID ?? id
