import {SUBSCRIPTION_FREE} from '#/data/content/tier'
import {useAppSelector} from './hooks'
import {isPlus} from './selectors'

export const useIsEntitled = (): boolean => useAppSelector(isPlus)

/** The listener's tier, "free" until the customer record is known. Whoever has to wait for the tier tests the record's own `entitlement`. */
export function useCustomerEntitlement() {
  const entitlement = useAppSelector(({customer: {customer}}) => (customer?.entitlement === undefined ? SUBSCRIPTION_FREE : customer.entitlement))
  return {isPlusUser: useIsEntitled(), entitlement}
}
