import {useAppSelector} from './hooks'
import {isPlus} from './selectors'

/** The user has the plus tier. Also false until the tier is known: to wait for it, check the customer's `entitlement`. */
export const useIsEntitled = (): boolean => useAppSelector(isPlus)
