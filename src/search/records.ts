import {ITEM_TYPES} from '#/data/content/media'
import type {Episode, ImageAsset, Season, Series, SeriesGenre} from '#/data/content/records'

// Transforms the hits of the search service into the records that the result cards use.

type Texts = {series?: string; season?: string; episode?: string} | null

/** Hits have many more fields. All of them are copied to the result. */
type Hit = {
  objectID: string
  objectType?: string
  seriesID?: string
  seasonID?: string
  episodeID?: string
  /** A string in a playlist, and so are its descriptions. */
  title?: Texts | string
  description?: Texts | string
  descriptionPlus?: Texts | string
  imageUrl?: string
  imageSize?: [width: number, height: number]
  genres?: string[]
  releaseDate?: string | number
}

/** The response for one index. */
export type ServiceResult = {index?: string; queryID?: string; hits: Hit[]; userData?: {contentPages?: ContentPage[]}[]}

type Found = {
  /** ID of the search that returned it. */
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

/** A page that editors have attached to a query. */
export type ContentPage = Partial<Omit<Series, 'images'>> & {
  title: string
  images?: ImageAsset[]
  objectType?: undefined
  seriesID?: string
  seasonID?: string
  queryID?: string
  /** Path of a deep link. */
  location?: {screen?: string}
}
export type ContentPageResult = ContentPage & {type: typeof SEARCH_RESULT_TYPE_CONTENT_PAGE}

/** Results of the "Shows" tab. */
export type ShowResult = SeriesResult | SeasonResult | CuratedMixResult

export type SearchResultSet = {episodes: EpisodeResult[]; series: ShowResult[]; contentPages: ContentPage[]}

const getText = (texts: Hit['title'], kind: 'series' | 'season' | 'episode') => (typeof texts === 'object' ? texts?.[kind] : undefined)

function parseDate(value: Hit['releaseDate']): string | undefined {
  const date = new Date(value ?? Number.NaN)
  return Number.isNaN(date.getTime()) ? undefined : date.toISOString()
}

const getGenres = ({genres}: Hit): {items?: SeriesGenre[]} => ({items: genres?.map(name => ({genre: {id: name, name}}))})

function toResult(hit: Hit, queryID?: string): EpisodeResult | ShowResult | undefined {
  const {objectType, imageUrl: url, imageSize: [width, height] = []} = hit
  const shared = {...hit, images: [{url, width, height}], queryID}
  const getTexts = (kind: 'series' | 'season' | 'episode') => ({
    title: getText(hit.title, kind),
    description: getText(hit.description, kind),
    descriptionPlus: getText(hit.descriptionPlus, kind),
  })
  switch (objectType) {
    case ITEM_TYPES.SERIES:
      return {...shared, ...getTexts('series'), id: hit.seriesID, genres: getGenres(hit)} as SeriesResult
    case ITEM_TYPES.SEASON:
      return {...shared, ...getTexts('season'), id: hit.seasonID, seriesTitle: getText(hit.title, 'series'), genres: getGenres(hit)} as SeasonResult
    case ITEM_TYPES.EPISODE: {
      const series = {id: hit.seriesID, title: getText(hit.title, 'series'), genres: getGenres(hit)}
      return {...shared, ...getTexts('episode'), id: hit.episodeID ?? hit.objectID, releaseDate: parseDate(hit.releaseDate), series} as EpisodeResult
    }
    case ITEM_TYPES.CURATED_MIX:
      return {...shared, id: hit.objectID, descriptionPlus: hit.description} as CuratedMixResult
    default:
      return undefined
  }
}

/** Keeps the order of the response. */
export function transformAlgoliaSearchResults(results: readonly ServiceResult[] = []): SearchResultSet {
  const set: SearchResultSet = {episodes: [], series: [], contentPages: []}
  for (const {hits, queryID, userData} of results) {
    for (const page of userData?.[0]?.contentPages ?? []) {
      // Several indices may return the same page.
      if (!set.contentPages.some(({title}) => title === page.title)) set.contentPages.push(page)
    }
    for (const hit of hits) {
      const result = toResult(hit, queryID)
      if (result?.objectType === ITEM_TYPES.EPISODE) set.episodes.push(result)
      else if (result) set.series.push(result)
    }
  }
  return set
}

/** The show's ID. For a season that is `seriesID`, for a show `id`. */
export const getSearchResultSeriesId = ({seriesID, id}: {seriesID?: string; id?: string}): string | undefined => seriesID ?? id
