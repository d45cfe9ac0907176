import type {Customer} from './records'

export const SUBSCRIPTION_PLUS = 'brimolaPlus'
export const SUBSCRIPTION_FREE = 'free'

/** Used until the user's record has loaded. */
export const defaultCustomer: Customer = {entitlement: SUBSCRIPTION_FREE}

export const hasBrimolaPlus = (customer?: Customer | null): boolean => customer?.entitlement === SUBSCRIPTION_PLUS
