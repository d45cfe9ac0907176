import type {StoredKey} from '#/core/storage/keys'
import type {ActionsOf} from './ActionsOf'

export const SEARCH_HISTORY_REHYDRATE = 'SEARCH_HISTORY_REHYDRATE'
export const SEARCH_HISTORY_SET = 'SEARCH_HISTORY_SET'

/** A search result that the user has opened, with the data of its card. */
export type SearchHistoryItem = {
  resultType: 'episode' | 'series' | 'season' | 'curatedmix'
  /** A season has the id of its show. */
  id: string
  title: string
  image: string | number | {uri: string}
  seriesTitle?: string
  seasonID?: string
  seriesID?: string
  showTypes?: string
  queryID?: string
}
export type SearchHistoryEntry = {
  /** When it was opened, in milliseconds. */
  ts: number
  data: SearchHistoryItem
}

export const initialState = {
  /** Newest first. */
  searchHistory: [] as SearchHistoryEntry[],
  /** The storage key of this list, which depends on the user and the app mode. Null: the list is not stored. */
  storageKey: null as StoredKey | null,
}
export type SearchState = typeof initialState

export type SearchAction = ActionsOf<{
  [SEARCH_HISTORY_REHYDRATE]: {searchHistory: SearchHistoryEntry[]; storageKey: StoredKey | null}
  [SEARCH_HISTORY_SET]: {searchHistory: SearchHistoryEntry[]}
}>

export function searchHistoryReducer(state: SearchState = initialState, action: SearchAction): SearchState {
  switch (action.type) {
    case SEARCH_HISTORY_REHYDRATE:
    case SEARCH_HISTORY_SET:
      return {...state, ...action.payload}
    default:
      return state
  }
}
