import {useCallback, useState} from 'react'
import {trace} from '#/core/logger/logger'
import {isKidsMode} from '#/data/content/appMode'
import {useAsyncData} from '#/data/hooks/useAsyncData'
import {useRetry} from '#/data/hooks/useRetry'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {isOffline} from '#/data/store/selectors'
import {phone} from '#/platform/phone/phone'
import {catchUpWithOtherDevices} from '#/playback/player/progress/position'
import {fetchCarHome} from './homeCollections'

/**
 * Returns the rows of the home screen: undefined while loading, null on failure. Retries while parts are missing, and keeps the current rows until
 * a response is at least as complete.
 */
export function useCarHome() {
  const dispatch = useAppDispatch()
  // The rows depend on the user's tier, so wait until it is known.
  const tier = useAppSelector(state => state.customer.customer.entitlement)
  const canFetch = !useAppSelector(isOffline) && Boolean(tier)
  const isForKids = useAppSelector(state => isKidsMode(state.appMode))
  // biome-ignore lint/correctness/useExhaustiveDependencies: the home page depends on the tier and on kids mode
  const fetchHome = useCallback(() => {
    if (phone.os === 'ios') trace('[CarPlay] - Fetch Home Data')
    // The rows show the player's own position for the episode that is in it.
    void dispatch(catchUpWithOtherDevices())
    return dispatch(fetchCarHome())
  }, [dispatch, tier, isForKids])
  const {data, retry} = useAsyncData(canFetch ? fetchHome : null)
  useRetry(data?.isWhole === false, retry)
  const [home, setHome] = useState(data)
  const isLessComplete = home && data !== undefined && (!data || (home.isWhole && !data.isWhole))
  if (home !== data && !isLessComplete) setHome(data)
  return {rows: home === null ? null : home?.rows, refresh: retry}
}
