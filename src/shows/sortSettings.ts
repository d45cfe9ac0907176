import {SORT_SETTINGS_KEY} from '#/core/storage/keys'
import {getAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import type {SortSettings} from '#/data/content/episodeLists'
import type {AsyncAction} from '#/data/store/rootReducer'
import {rehydrateSort, selectSort, setSort} from '#/data/store/slices/sort'

// Every listener of the device shares these choices.

export const rehydrateSortSettings = (): AsyncAction<Promise<SortSettings>> => async dispatch => {
  const stored = await getAsyncStorageItem<SortSettings>(SORT_SETTINGS_KEY, {})
  const sortSettings = stored && typeof stored === 'object' ? stored : {}
  dispatch(rehydrateSort(sortSettings))
  return sortSettings
}

/** Changes the choices of one place, a show or the browse screen, and leaves the others alone. */
export const setPersistentSortSettings =
  (changes: SortSettings): AsyncAction =>
  async (dispatch, getState) => {
    dispatch(setSort(changes))
    void setAsyncStorageItem(SORT_SETTINGS_KEY, selectSort(getState()))
  }
