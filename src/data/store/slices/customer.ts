import type {Customer} from '#/data/content/records'
import type {ActionsOf} from './ActionsOf'

export const CUSTOMER_SET_CUSTOMER = 'CUSTOMER_SET_CUSTOMER'
export const CUSTOMER_SET_SUBSCRIBER = 'CUSTOMER_SET_SUBSCRIBER'
export const CUSTOMER_SET_USER_AGENT = 'CUSTOMER_SET_USER_AGENT'
export const CUSTOMER_SET_WAITING_TO_TOGGLE_ON_ATMOS = 'CUSTOMER_SET_WAITING_TO_TOGGLE_ON_ATMOS'

export type UserAgent = {userAgent: string}

export const initialState = {
  /** Without `entitlement` until the user's record has loaded. */
  customer: {} as Customer,
  /** The open subscription to changes of the record. */
  subscriber: null as {unsubscribe(): void} | null,
  userAgent: null as UserAgent | null,
  /** The user has upgraded on this device, but the server has not confirmed it yet. */
  waitingToToggleOnAtmos: false,
}
export type CustomerState = typeof initialState

export type CustomerAction = ActionsOf<{
  [CUSTOMER_SET_CUSTOMER]: {customer: Customer}
  [CUSTOMER_SET_SUBSCRIBER]: {subscriber: CustomerState['subscriber']}
  [CUSTOMER_SET_USER_AGENT]: {userAgent: UserAgent}
  [CUSTOMER_SET_WAITING_TO_TOGGLE_ON_ATMOS]: {waitingToToggleOnAtmos: boolean}
}>

export const setCustomerUserAgent = (userAgent: UserAgent) => ({type: CUSTOMER_SET_USER_AGENT, payload: {userAgent}}) as const

export function customerReducer(state: CustomerState = initialState, action: CustomerAction): CustomerState {
  switch (action.type) {
    case CUSTOMER_SET_CUSTOMER:
    case CUSTOMER_SET_SUBSCRIBER:
    case CUSTOMER_SET_USER_AGENT:
    case CUSTOMER_SET_WAITING_TO_TOGGLE_ON_ATMOS:
      return {...state, ...action.payload}
    default:
      return state
  }
}
