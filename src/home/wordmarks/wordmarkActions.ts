import {PREVIOUSWORDMARK_KEY, SELECTEDWORDMARK_KEY} from '#/core/storage/keys'
import {getAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import {setAppMode} from '#/data/store/actions/appMode'
import type {AppThunk} from '#/data/store/rootReducer'
import {REHYDRATE_WORDMARK, SET_PREVIOUS_WORDMARK, SET_WORDMARK, setRegionModes} from '#/data/store/slices/wordmark'
import {resetSearch} from '#/navigation/rootNavigation'
import {fetchRegionInfo, writeAsyncRegionInfo} from './regionInfo'
import {defaultWordmarkSelection, getAppModeFromWordmark, isSiteModeEnabledForRegion, notEnabledForRegion, WORDMARK_HOMEPAGES, type Wordmark} from './wordmarks'

/** Restores the stored home page, unless the user has selected another one in the meantime. */
export const rehydrateWordmark = (): AppThunk<Promise<Wordmark>> => async (dispatch, getState) => {
  const {site_mode: siteMode = {}, wordmark_list: wordmarkList} = getState().config
  const {region, regionEnabledModes} = getState().wordmark
  const [stored, previous] = await Promise.all([getAsyncStorageItem<Wordmark>(SELECTEDWORDMARK_KEY), getAsyncStorageItem<Wordmark>(PREVIOUSWORDMARK_KEY)])

  const isUnavailable =
    stored &&
    siteMode.siteModeEnabled &&
    stored.value !== WORDMARK_HOMEPAGES.HOME &&
    !isSiteModeEnabledForRegion({wordmark: stored, regionEnabledModes, siteMode})
  if (isUnavailable) notEnabledForRegion(stored, region)

  const wordmark = stored && !isUnavailable ? stored : defaultWordmarkSelection(wordmarkList)
  if (!getState().wordmark.rehydrationDisabled) {
    dispatch(setAppMode(getAppModeFromWordmark(wordmark, 'DEFAULT_MODE')))
    dispatch({type: REHYDRATE_WORDMARK, payload: {selectedWordmark: wordmark, previousWordmark: stored && previous}})
  }
  return wordmark
}

export const setPersistentWordmark =
  (wordmark: Wordmark | null): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const previous = getState().wordmark.selectedWordmark
    if (previous?.value === wordmark?.value) return
    // The results may not suit the new home page. Reset them here, before a link that selects the page opens its screen.
    if (previous) resetSearch()
    dispatch({type: SET_WORDMARK, payload: {selectedWordmark: wordmark}})
    const mode = getAppModeFromWordmark(wordmark, getState().appMode.mode)
    if (mode) dispatch(setAppMode(mode))
    dispatch({type: SET_PREVIOUS_WORDMARK, payload: {previousWordmark: previous}})
    void setAsyncStorageItem(SELECTEDWORDMARK_KEY, wordmark)
    void setAsyncStorageItem(PREVIOUSWORDMARK_KEY, previous)
  }

/** Fetches the site modes of the user's region. If that fails, the old ones stay. */
export const refreshRegionInfo = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const regionInfo = await fetchRegionInfo(getState().config.site_mode)
  if (!regionInfo?.region || !regionInfo.regionEnabledModes) return
  dispatch(setRegionModes(regionInfo))
  await writeAsyncRegionInfo(regionInfo)
}
