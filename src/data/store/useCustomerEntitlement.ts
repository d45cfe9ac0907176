import {SUBSCRIPTION_FREE, SUBSCRIPTION_PLUS} from '#/data/content/tier'
import {useAppSelector} from './hooks'

/** The listener's tier, "free" until the customer record is known. Whoever has to wait for the tier tests the record's own `entitlement`. */
export function useCustomerEntitlement() {
  const entitlement = useAppSelector(({customer: {customer}}) => (customer?.entitlement === undefined ? SUBSCRIPTION_FREE : customer.entitlement))
  return {isPlusUser: entitlement === SUBSCRIPTION_PLUS, entitlement}
}

export const useIsEntitled = (): boolean => useCustomerEntitlement().isPlusUser
