import {useCallback} from 'react'
import {useAnswer} from '#/core/hooks/useAnswer'
import {useRepetition} from '#/core/hooks/useRepetition'
import {SUBSCRIPTION_PLUS} from '#/data/content/tier'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {isOffline} from '#/data/store/selectors'
import {shouldLoadKidsEpisode} from '#/home/appMode'
import {fetchCarHome} from './homeCollections'

/** The rows of the home screen, undefined until they are here, null when they could not be had. Whatever is missing is asked for again. */
export function useCarHome() {
  const dispatch = useAppDispatch()
  // Until the tier is known nobody can say which rows are the listener's.
  const tier = useAppSelector(state => state.customer.customer.entitlement)
  const canAsk = !useAppSelector(isOffline) && Boolean(tier)
  const isForKids = useAppSelector(state => shouldLoadKidsEpisode(state.appMode))
  // biome-ignore lint/correctness/useExhaustiveDependencies: children have a home page of their own
  const ask = useCallback(() => dispatch(fetchCarHome({isEntitled: tier === SUBSCRIPTION_PLUS})), [dispatch, tier, isForKids])
  const {answer, askAgain} = useAnswer(canAsk ? ask : null)
  useRepetition(answer?.isWhole === false, askAgain)
  return {rows: answer === null ? null : answer?.rows, refresh: askAgain}
}
