import type {Customer} from './records'

export const SUBSCRIPTION_PLUS = 'brimolaPlus'
export const SUBSCRIPTION_FREE = 'free'

/** Stands in until the listener's own record is known. */
export const defaultCustomer: Customer = {entitlement: SUBSCRIPTION_FREE}

export const hasBrimolaPlus = (customer?: Customer | null): boolean => customer?.entitlement === SUBSCRIPTION_PLUS
