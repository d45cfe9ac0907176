import type {PickerGroup, PickerOption} from '#/catalogue/pickers/selection'
import {defaultConfig} from '#/core/config/defaults'
import {trace} from '#/core/logger/logger'
import {type BrowseFilter, getBrowseFilterByAppMode} from '#/data/content/appMode'
import {FILTER, SORT, type SortSettings, sortByKeyAscending, sortByKeyDescending} from '#/data/content/episodeLists'
import type {ModelConnection, Series, SeriesGenre} from '#/data/content/records'
import type {AppModeState} from '#/data/store/slices/appMode'

// Builds the query for all podcasts from the user's filters, the app mode and the selected home page.

/** The key of this screen's settings in `SortSettings`, next to the IDs of shows. */
export const BROWSE = 'browse'
export const LANGUAGE = 'Language'

const Sort = {SORT_A_Z: 'a-z', SORT_Z_A: 'z-a', SORT_TRENDING: 'trending', SORT_RECENT: 'recent'} as const

export type BrowseRecord = {[SORT]: string; [FILTER]: string[] | null; [LANGUAGE]: string[]}
export type BrowseSelection = {[BROWSE]: BrowseRecord}

// ---- Options of the pickers

const createOption = (method: string, label: string, option: string): PickerOption => ({label, value: {method, option}})

export const sortGroup: PickerGroup = {
  label: SORT,
  options: [
    createOption(SORT, 'Most Recent', Sort.SORT_RECENT),
    createOption(SORT, 'Trending', Sort.SORT_TRENDING),
    createOption(SORT, 'Show Title (A-Z)', Sort.SORT_A_Z),
    createOption(SORT, 'Show Title (Z-A)', Sort.SORT_Z_A),
  ],
}

type ConfiguredLanguage = {key?: string; code?: string}

const createFilterFromConfigLanguageOptions = (languages: readonly ConfiguredLanguage[]): PickerOption[] =>
  languages.map(({key = '', code = ''}) => createOption(LANGUAGE, key, code))

/** Used if the configured list is empty. */
const builtInLanguages = createFilterFromConfigLanguageOptions(defaultConfig.filter_languages.filter(({code}) => code !== 'pt'))

export const getLanguageOptions = (configured?: readonly ConfiguredLanguage[]): PickerOption[] =>
  configured?.length ? createFilterFromConfigLanguageOptions(configured) : builtInLanguages

/** The text of the language button. Selecting all languages is the same as selecting none. */
export function getLanguageLabel(chosen: readonly string[], options: readonly PickerOption[]): string {
  if (chosen.length === 1) return options.find(({value}) => value.option === chosen[0])?.label ?? LANGUAGE
  return chosen.length === 0 || chosen.length === options.length ? LANGUAGE : `${chosen.length} Languages`
}

/** The initial selection: the stored sort order, and the device's language. */
export function getFirstSelection(stored: SortSettings, locale: string): BrowseSelection {
  const {[SORT]: sort, [FILTER]: filter} = (stored[BROWSE] ?? {}) as Partial<BrowseRecord>
  return {[BROWSE]: {[SORT]: sort ?? Sort.SORT_TRENDING, [FILTER]: filter ?? null, [LANGUAGE]: getLocaleLanguages(locale)}}
}

export const getLocaleLanguages = (locale: string): string[] => (locale.includes('en') ? ['en'] : [])

// ---- The query

type QueryOptions = {
  sort?: string
  languages: readonly string[]
  limit: number
  /** Only while app modes are enabled. */
  filter?: BrowseFilter
  /** Only while app modes are disabled. */
  genre?: string | null
}

function getCombinedGenres(first?: readonly string[] | null, second?: readonly string[] | null): string | null {
  return first || second ? [...(first ?? []), ...(second ?? [])].join(',') : null
}

export function buildQueryOptions(isAppModeEnabled: boolean, {browse}: BrowseSelection, mode: AppModeState['mode'], wordmarkGenre: string): QueryOptions {
  const shared = {sort: browse[SORT], languages: browse[LANGUAGE], limit: 10_000}
  if (isAppModeEnabled) return {...shared, filter: getBrowseFilterByAppMode(isAppModeEnabled, mode)}
  return {...shared, genre: getCombinedGenres(browse[FILTER], wordmarkGenre ? [wordmarkGenre] : null)}
}

function getSortVariables(sort: string): {field: string; direction: 'asc' | 'desc'} {
  if (sort === Sort.SORT_A_Z) return {field: 'title', direction: 'asc'}
  if (sort === Sort.SORT_Z_A) return {field: 'title', direction: 'desc'}
  return {field: sort === Sort.SORT_TRENDING ? 'latestMonthlyPopularity' : 'latestEpisodeReleaseDate', direction: 'desc'}
}

export function buildQueryVariables(isByGenre: boolean, {sort, languages, limit, filter, genre}: QueryOptions) {
  if (isByGenre) return {limit, genreID: genre}
  const inLanguages = languages.length > 0 && {language: {match: languages.join(',')}}
  return {
    limit,
    ...(sort && {sort: getSortVariables(sort)}),
    ...((filter || inLanguages) && {filter: {...filter, ...inLanguages}}),
  }
}

// ---- Results of the genre query, which the server neither filters nor sorts

/** The show may be missing in a record. */
export type Listed = Series | null | undefined
export type GenreResponse = {seriesGenresByGenre?: ModelConnection<SeriesGenre> | null}

type SortField = 'title' | 'latestEpisodeReleaseDate' | 'latestMonthlyPopularity'

const getSortKey = (field: SortField) => (series: Listed) => {
  const key = series?.[field]
  if (!key) trace(`sortAndFilterSeriesByGenreResults: ${field} missing for series ID ${series?.id}`)
  return typeof key === 'string' && field === 'title' ? key.toLowerCase() : key || ''
}

export function sortAndFilterSeriesByGenreResults({seriesGenresByGenre}: GenreResponse, {sort, languages}: QueryOptions): Listed[] {
  const all = (seriesGenresByGenre?.items ?? []).map(({series}) => series)
  const list = languages.length > 0 ? all.filter(series => languages.includes(series?.language ?? '')) : all
  switch (sort) {
    case Sort.SORT_A_Z:
      return sortByKeyAscending(list, getSortKey('title'))
    case Sort.SORT_Z_A:
      return sortByKeyDescending(list, getSortKey('title'))
    case Sort.SORT_RECENT:
      return sortByKeyDescending(list, getSortKey('latestEpisodeReleaseDate'))
    case Sort.SORT_TRENDING:
      return sortByKeyDescending(list, getSortKey('latestMonthlyPopularity'))
    default:
      return list
  }
}
