import {SORT_SETTINGS_KEY} from '#/core/storage/keys'
import {getAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import type {SortSettings} from '#/data/content/episodeLists'
import type {AppThunk} from '#/data/store/rootReducer'
import {rehydrateSort, selectSort, setSort} from '#/data/store/slices/sort'

// These settings are per device, not per user.

export const rehydrateSortSettings = (): AppThunk<Promise<SortSettings>> => async dispatch => {
  const stored = await getAsyncStorageItem<SortSettings>(SORT_SETTINGS_KEY, {})
  const sortSettings = stored && typeof stored === 'object' ? stored : {}
  dispatch(rehydrateSort(sortSettings))
  return sortSettings
}

/** Merges in the settings of one show or of the browse screen. */
export const setPersistentSortSettings =
  (changes: SortSettings): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    dispatch(setSort(changes))
    void setAsyncStorageItem(SORT_SETTINGS_KEY, selectSort(getState()))
  }
