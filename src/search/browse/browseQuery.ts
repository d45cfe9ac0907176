import type {PickerGroup, PickerOption} from '#/catalogue/pickers/selection'
import {defaultConfig} from '#/core/config/defaults'
import {trace} from '#/core/logger/logger'
import {type BrowseFilter, getBrowseFilterByAppMode} from '#/data/content/appMode'
import {FILTER, SORT, type SortSettings, sortByKeyAscending, sortByKeyDescending} from '#/data/content/episodeLists'
import type {ModelConnection, Series, SeriesGenre} from '#/data/content/records'
import type {AppModeState} from '#/data/store/slices/appMode'

// What the list of all podcasts is asked for, by the listener's choices, the app mode and the home page.

/** The listener's choices stand under this key among those of the shows. */
export const BROWSE = 'browse'
export const LANGUAGE = 'Language'

const Sort = {SORT_A_Z: 'a-z', SORT_Z_A: 'z-a', SORT_TRENDING: 'trending', SORT_RECENT: 'recent'} as const

export type BrowseRecord = {[SORT]: string; [FILTER]: string[] | null; [LANGUAGE]: string[]}
export type BrowseSelection = {[BROWSE]: BrowseRecord}

// ---- What the pickers offer

const optionOf = (method: string, label: string, option: string): PickerOption => ({label, value: {method, option}})

export const sortGroup: PickerGroup = {
  label: SORT,
  options: [
    optionOf(SORT, 'Most Recent', Sort.SORT_RECENT),
    optionOf(SORT, 'Trending', Sort.SORT_TRENDING),
    optionOf(SORT, 'Show Title (A-Z)', Sort.SORT_A_Z),
    optionOf(SORT, 'Show Title (Z-A)', Sort.SORT_Z_A),
  ],
}

type ConfiguredLanguage = {key?: string; code?: string}

const createFilterFromConfigLanguageOptions = (languages: readonly ConfiguredLanguage[]): PickerOption[] =>
  languages.map(({key = '', code = ''}) => optionOf(LANGUAGE, key, code))

/** An emptied list leaves those that were there from the beginning. */
const builtInLanguages = createFilterFromConfigLanguageOptions(defaultConfig.filter_languages.filter(({code}) => code !== 'pt'))

export const getLanguageOptions = (configured?: readonly ConfiguredLanguage[]): PickerOption[] =>
  configured?.length ? createFilterFromConfigLanguageOptions(configured) : builtInLanguages

/** What the language button says. All of them, like none of them, is no choice. */
export function getLanguageLabel(chosen: readonly string[], options: readonly PickerOption[]): string {
  if (chosen.length === 1) return options.find(({value}) => value.option === chosen[0])?.label ?? LANGUAGE
  return chosen.length === 0 || chosen.length === options.length ? LANGUAGE : `${chosen.length} Languages`
}

/** The listener's last sort, in the language of their phone. */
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
  /** While app modes are on. */
  filter?: BrowseFilter
  /** While they are off. */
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

// ---- The genre query's answer, which the server neither filters nor sorts

/** A record of the list may lack its show. */
export type Listed = Series | null | undefined
export type GenreAnswer = {seriesGenresByGenre?: ModelConnection<SeriesGenre> | null}

type SortField = 'title' | 'latestEpisodeReleaseDate' | 'latestMonthlyPopularity'

const keyOf = (field: SortField) => (series: Listed) => {
  const key = series?.[field]
  if (!key) trace(`sortAndFilterSeriesByGenreResults: ${field} missing for series ID ${series?.id}`)
  return typeof key === 'string' && field === 'title' ? key.toLowerCase() : key || ''
}

export function sortAndFilterSeriesByGenreResults({seriesGenresByGenre}: GenreAnswer, {sort, languages}: QueryOptions): Listed[] {
  const all = (seriesGenresByGenre?.items ?? []).map(({series}) => series)
  const list = languages.length > 0 ? all.filter(series => languages.includes(series?.language ?? '')) : all
  switch (sort) {
    case Sort.SORT_A_Z:
      return sortByKeyAscending(list, keyOf('title'))
    case Sort.SORT_Z_A:
      return sortByKeyDescending(list, keyOf('title'))
    case Sort.SORT_RECENT:
      return sortByKeyDescending(list, keyOf('latestEpisodeReleaseDate'))
    case Sort.SORT_TRENDING:
      return sortByKeyDescending(list, keyOf('latestMonthlyPopularity'))
    default:
      return list
  }
}
