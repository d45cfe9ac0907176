import {useCallback, useState} from 'react'
import {isKidsMode} from '#/data/content/appMode'
import {useAsyncData} from '#/data/hooks/useAsyncData'
import {useRetry} from '#/data/hooks/useRetry'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {isOffline} from '#/data/store/selectors'
import {fetchCarHome} from './homeCollections'

/**
 * The rows of the home screen, undefined until they are here, null when they could not be had. Whatever is missing is asked for again, and
 * what is here stays until there is as much of it anew.
 */
export function useCarHome() {
  const dispatch = useAppDispatch()
  // Until the tier is known nobody can say which rows are the listener's.
  const tier = useAppSelector(state => state.customer.customer.entitlement)
  const canAsk = !useAppSelector(isOffline) && Boolean(tier)
  const isForKids = useAppSelector(state => isKidsMode(state.appMode))
  // biome-ignore lint/correctness/useExhaustiveDependencies: each tier, and children, have a home page of their own
  const ask = useCallback(() => dispatch(fetchCarHome()), [dispatch, tier, isForKids])
  const {answer, retry} = useAsyncData(canAsk ? ask : null)
  useRetry(answer?.isWhole === false, retry)
  const [home, setHome] = useState(answer)
  const isPoorer = home && answer !== undefined && (!answer || (home.isWhole && !answer.isWhole))
  if (home !== answer && !isPoorer) setHome(answer)
  return {rows: home === null ? null : home?.rows, refresh: retry}
}
