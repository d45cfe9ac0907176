import {warn} from '#/core/logger/logger'
import {keyOf, SEARCH_HISTORY_PREFIX_KEY, type StoredKey} from '#/core/storage/keys'
import {getAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import {getSorting, stableSort} from '#/core/values'
import {APP_MODES, getModeInForce, getSearchSuffixByAppMode} from '#/data/content/appMode'
import {getUserId} from '#/data/session/currentUser'
import type {AppThunk, RootState} from '#/data/store/rootReducer'
import type {AppMode} from '#/data/store/slices/appMode'
import {SEARCH_HISTORY_REHYDRATE, SEARCH_HISTORY_SET, type SearchHistoryEntry, type SearchHistoryItem} from '#/data/store/slices/search'

// The last ten search results that the user has opened, newest first. Each user has one list per app mode.

const MAX_ENTRIES = 10
const RESULT_TYPES = ['episode', 'series', 'season', 'curatedmix']

/** Null before sign-in: nothing is read or stored then. */
export function getStorageKey(mode: AppMode = APP_MODES.DEFAULT_MODE): StoredKey | null {
  const userId = getUserId()
  if (userId) return keyOf(SEARCH_HISTORY_PREFIX_KEY, userId, getSearchSuffixByAppMode(mode))
  warn('getStorageKey', {error: 'unauthenticated user'})
  return null
}

const getCurrentKey = ({appMode}: RootState) => getStorageKey(getModeInForce(appMode))

const isEntry = (value: unknown): value is SearchHistoryEntry => {
  const {ts, data} = (value ?? {}) as Partial<SearchHistoryEntry>
  return typeof ts === 'number' && typeof data === 'object' && data !== null
}

/** Earlier versions stored an object with the indexes as keys. */
function entriesOf(stored: unknown): SearchHistoryEntry[] {
  if (typeof stored !== 'object' || stored === null) return []
  const values = Array.isArray(stored) ? stored : Object.entries(stored).flatMap(([key, value]) => (/^\d+$/.test(key) ? [value] : []))
  return values.filter(isEntry)
}

export const rehydrateSearchHistory = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const storageKey = getCurrentKey(getState())
  const searchHistory = entriesOf(await getAsyncStorageItem(storageKey))
  // The mode or the user may have changed during the read.
  if (storageKey === getCurrentKey(getState())) dispatch({type: SEARCH_HISTORY_REHYDRATE, payload: {searchHistory, storageKey}})
}

const setPersistentSearchHistory =
  (searchHistory: SearchHistoryEntry[]): AppThunk =>
  (dispatch, getState) => {
    dispatch({type: SEARCH_HISTORY_SET, payload: {searchHistory}})
    void setAsyncStorageItem(getState().search.storageKey, searchHistory)
  }

/** Adds an opened result at the top of the list. */
export const putSearchHistory =
  (data: SearchHistoryItem): AppThunk =>
  (dispatch, getState) => {
    const {resultType, id, title, image, showTypes} = data
    if (!RESULT_TYPES.includes(resultType) || !id || !title || !image) return warn('putSearchHistory:: invalid inputs')
    if (!showTypes) warn('putSearchHistory:: missing showTypes')
    const others = getState().search.searchHistory.filter(entry => entry.data.id !== id)
    const newestFirst = stableSort([...others, {ts: Date.now(), data}], getSorting('desc', 'ts'))
    dispatch(setPersistentSearchHistory(newestFirst.slice(0, MAX_ENTRIES)))
  }

export const deleteSearchHistoryById =
  (id: string): AppThunk =>
  (dispatch, getState) =>
    dispatch(setPersistentSearchHistory(getState().search.searchHistory.filter(entry => entry.data.id !== id)))

export const deleteAllSearchHistory = (): AppThunk => dispatch => dispatch(setPersistentSearchHistory([]))
