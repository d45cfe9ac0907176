import {useContext, useEffect} from 'react'
import {ATTRIBUTES} from '#/data/analytics/events'
import {setAnalyticsUserAttributes} from '#/data/analytics/identity'
import {setAnalyticsHomescreenName} from '#/data/analytics/origin'
import {useRetry} from '#/data/hooks/useRetry'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import type {AppThunk} from '#/data/store/rootReducer'
import {hasNetwork} from '#/data/store/selectors'
import {DeeplinkContext} from '#/navigation/links/contexts'
import {refreshRegionInfo, rehydrateWordmark, setPersistentWordmark} from './wordmarkActions'
import {getAppModeSlug} from './wordmarks'

/** Restores the selected home page, and keeps the user's region up to date. */
export function WordmarkManager() {
  const dispatch = useAppDispatch()
  const isOnline = useAppSelector(hasNetwork)
  const siteMode = useAppSelector(state => state.config.site_mode)
  const selectedWordmark = useAppSelector(state => state.wordmark.selectedWordmark)

  // A deep link selects the home page itself. If another link has replaced it before that, restore the stored page.
  const isUnselected = useContext(DeeplinkContext).route === null && !selectedWordmark
  useEffect(() => {
    void dispatch(restoreWordmark(isUnselected))
  }, [dispatch, isUnselected])

  useEffect(() => {
    if (!selectedWordmark) return
    setAnalyticsHomescreenName(selectedWordmark.name)
    void setAnalyticsUserAttributes([{key: ATTRIBUTES.APP_MODE, value: getAppModeSlug(selectedWordmark)}])
  }, [selectedWordmark])

  // biome-ignore lint/correctness/useExhaustiveDependencies(siteMode): it has the default modes of all regions
  useEffect(() => {
    if (isOnline) void dispatch(refreshRegionInfo())
  }, [dispatch, isOnline, siteMode])
  // Without a region, a new user has only one home page.
  const isRegionMissing = useAppSelector(state => !state.wordmark.region)
  useRetry(isRegionMissing, () => dispatch(refreshRegionInfo()))

  return null
}

const restoreWordmark =
  (isUnselected: boolean): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const {rehydrationDisabled} = getState().wordmark
    if (rehydrationDisabled && !isUnselected) return
    const stored = await dispatch(rehydrateWordmark())
    if (!getState().wordmark.selectedWordmark) await dispatch(setPersistentWordmark(stored))
  }
