import {SEARCH_HISTORY_DEFAULT_SUFFIX_KEY, SEARCH_HISTORY_KIDS_SUFFIX_KEY} from '#/core/storage/keys'
import type {AppMode, AppModeState} from '#/data/store/slices/appMode'
import {SERIES_TYPE} from './episodeLists'
import type {Episode, Series} from './records'

// The selected home page sets the mode. In kids mode the application shows child-friendly shows only.

export const APP_MODES = {DEFAULT_MODE: 'DEFAULT_MODE', KIDS_MODE: 'KIDS_MODE'} as const

/** While app modes are disabled the mode is still tracked, but has no effect. */
export const isKidsMode = ({enabled, mode}: AppModeState): boolean => enabled && mode === APP_MODES.KIDS_MODE

/** Kids mode hides shows that aren't child-friendly, and their episodes. */
export const suitsMode = (appMode: AppModeState, series?: Pick<Partial<Series>, 'childFriendly'> | null): boolean =>
  !isKidsMode(appMode) || Boolean(series?.childFriendly)

/** The mode that applies to searches and the search history. */
export const getModeInForce = ({enabled, mode}: AppModeState): AppMode => (enabled && mode ? mode : APP_MODES.DEFAULT_MODE)

/** Kids mode has its own search history. */
export const getSearchSuffixByAppMode = (mode: AppModeState['mode']): string =>
  mode === APP_MODES.KIDS_MODE ? SEARCH_HISTORY_KIDS_SUFFIX_KEY : SEARCH_HISTORY_DEFAULT_SUFFIX_KEY

export type BrowseFilter = {seriesType: {ne: string}; childFriendly?: {eq: boolean}}

export const getBrowseFilterByAppMode = (enabled: boolean, mode: AppModeState['mode']): BrowseFilter => ({
  seriesType: {ne: SERIES_TYPE.PRODUCT_TIE_IN},
  ...(isKidsMode({enabled, mode}) && {childFriendly: {eq: true}}),
})

type EpisodeFilter = AppModeState & {episodes?: Episode[] | null; limit?: number; genre?: string | null}

/** The episodes that a row on Home shows. The genre of the home page only applies while app modes are disabled. */
export function getFilteredEpisodesByAppMode({enabled, mode, episodes, limit, genre}: EpisodeFilter): Episode[] {
  const shown = (episodes ?? []).filter(({series}) => {
    if (enabled) return suitsMode({enabled, mode}, series)
    return !genre || Boolean(series?.genreKeywords?.includes(genre))
  })
  return limit ? shown.slice(0, limit) : shown
}
