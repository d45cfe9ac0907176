import {useAppSelector} from './hooks'
import {isPlus} from './selectors'

/** The listener has the plus tier. Whoever has to wait until the tier is known tests the record's own `entitlement`. */
export const useIsEntitled = (): boolean => useAppSelector(isPlus)
