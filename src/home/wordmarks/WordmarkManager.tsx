import {useContext, useEffect} from 'react'
import {ATTRIBUTES} from '#/data/analytics/events'
import {setAnalyticsUserAttributes} from '#/data/analytics/identity'
import {setAnalyticsHomescreenName} from '#/data/analytics/origin'
import {useRetry} from '#/data/hooks/useRetry'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import type {AsyncAction} from '#/data/store/rootReducer'
import {hasNetwork} from '#/data/store/selectors'
import {DeeplinkContext} from '#/navigation/links/contexts'
import {refreshRegionInfo, rehydrateWordmark, setPersistentWordmark} from './wordmarkActions'
import {getAppModeSlug} from './wordmarks'

/** Restores the chosen home page and keeps what the region allows up to date. */
export function WordmarkManager() {
  const dispatch = useAppDispatch()
  const isOnline = useAppSelector(hasNetwork)
  const siteMode = useAppSelector(state => state.config.site_mode)
  const selectedWordmark = useAppSelector(state => state.wordmark.selectedWordmark)

  // A link chooses the home page itself, unless another one has taken its place.
  const isLeftOpen = useContext(DeeplinkContext).route === null && !selectedWordmark
  useEffect(() => {
    void dispatch(restoreUnlessChosen(isLeftOpen))
  }, [dispatch, isLeftOpen])

  useEffect(() => {
    if (!selectedWordmark) return
    setAnalyticsHomescreenName(selectedWordmark.name)
    void setAnalyticsUserAttributes([{key: ATTRIBUTES.APP_MODE, value: getAppModeSlug(selectedWordmark)}])
  }, [selectedWordmark])

  // biome-ignore lint/correctness/useExhaustiveDependencies(siteMode): it tells which modes every region has
  useEffect(() => {
    if (isOnline) void dispatch(refreshRegionInfo())
  }, [dispatch, isOnline, siteMode])
  // Until then a new listener has but one home page.
  const isRegionMissing = useAppSelector(state => !state.wordmark.region)
  useRetry(isRegionMissing, () => dispatch(refreshRegionInfo()))

  return null
}

const restoreUnlessChosen =
  (isLeftOpen: boolean): AsyncAction<Promise<void>> =>
  async (dispatch, getState) => {
    const {rehydrationDisabled} = getState().wordmark
    if (rehydrationDisabled && !isLeftOpen) return
    const stored = await dispatch(rehydrateWordmark())
    if (!getState().wordmark.selectedWordmark) await dispatch(setPersistentWordmark(stored))
  }
