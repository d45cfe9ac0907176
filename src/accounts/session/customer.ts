import {deviceInfo} from '#/core/deviceInfo'
import {error, trace} from '#/core/logger/logger'
import {TIMEOUT_ERROR, timeout} from '#/core/timeout'
import {fetchCustomer, subscribeToCustomer} from '#/data/api/customer'
import {getPersistedCustomerData, persistCustomerData} from '#/data/api/customerCache'
import type {Customer} from '#/data/content/records'
import {defaultCustomer, hasBrimolaPlus, SUBSCRIPTION_FREE} from '#/data/content/tier'
import {getUserIdSilently, watchSignOut} from '#/data/session/currentUser'
import {fetchCurrentUserTestNetworkSpeed} from '#/data/session/freshUser'
import {moduleState, onSignOut} from '#/data/session/signOutHooks'
import {updateSettings} from '#/data/settings/settingsStore'
import type {AsyncAction} from '#/data/store/rootReducer'
import {CUSTOMER_SET_CUSTOMER, CUSTOMER_SET_SUBSCRIBER, CUSTOMER_SET_WAITING_TO_TOGGLE_ON_ATMOS, type CustomerState} from '#/data/store/slices/customer'
import {isRecent} from '#/platform/clock/recent'

// The listener's record at the publisher, above all the tier. It is kept on the device too, so that the tier is known offline.

const FETCH_TIMEOUT_MS = 3000

const toggleAtmos =
  (isAtmosEnabled: boolean): AsyncAction =>
  async (dispatch, getState) => {
    const {settings} = getState().settings
    // A change would be kept with whatever stands there until the listener's own settings arrive. CustomerManager comes back to it then.
    if (!settings.isAsyncComplete) return
    if (isAtmosEnabled) trace('Toggle on Atmos')
    if (settings.isAtmosEnabled !== isAtmosEnabled) await dispatch(updateSettings({settingsToUpdate: {isAtmosEnabled}}))
  }

const waitForServer = (waitingToToggleOnAtmos: boolean) => ({type: CUSTOMER_SET_WAITING_TO_TOGGLE_ON_ATMOS, payload: {waitingToToggleOnAtmos}}) as const
const setSubscriber = (subscriber: CustomerState['subscriber']) => ({type: CUSTOMER_SET_SUBSCRIBER, payload: {subscriber}}) as const

/** Dolby Atmos goes with the plus tier. After an upgrade it is switched on once the server has announced the new tier by itself. */
export const setCustomer =
  ({customer, fromSubscription = false}: {customer: Customer; fromSubscription?: boolean}): AsyncAction<void> =>
  (dispatch, getState) => {
    const {customer: former, waitingToToggleOnAtmos} = getState().customer
    const isPlus = hasBrimolaPlus(customer)
    const isUpgrade = isPlus && former.entitlement === SUBSCRIPTION_FREE && deviceInfo.isAtmosCompatible
    if (isUpgrade) trace('Entitlement changed from free to brimolaPlus, device supports Atmos')
    if (isUpgrade && !fromSubscription) {
      trace('Wait for Backend to Update before toggling on atmos')
      dispatch(waitForServer(true))
    }
    dispatch({type: CUSTOMER_SET_CUSTOMER, payload: {customer}})
    void persistCustomerData(customer)
    if (!isPlus) void dispatch(toggleAtmos(false))
    else if (fromSubscription && (isUpgrade || waitingToToggleOnAtmos)) {
      trace(isUpgrade ? 'Entitlement change came from BE' : 'Updating Customer from BE and currently waiting to toggle on atmos')
      void dispatch(toggleAtmos(true))
      dispatch(waitForServer(false))
    }
  }

/** The device's copy of the record, or that of a free listener. Null when the listener has left meanwhile. */
export const getAsyncCustomerData =
  (user: string): AsyncAction<Promise<Customer | null>> =>
  async dispatch => {
    const hasLeft = watchSignOut()
    const customer = (await getPersistedCustomerData(user)) ?? defaultCustomer
    if (hasLeft()) return null
    dispatch(setCustomer({customer}))
    return customer
  }

const toldAt = moduleState('user', () => 0)

/** The record as the server has it: empty when it cannot be had. */
const askForCustomer =
  (user: string): AsyncAction<Promise<Customer>> =>
  async (_dispatch, getState) => {
    if (isRecent(toldAt.value)) return getState().customer.customer
    const hasLeft = watchSignOut()
    const customer = await fetchCustomer({user})
    if (isKnown(customer) && !hasLeft()) toldAt.value = Date.now()
    return customer
  }

/** The server's record, or the device's copy when there is no answer in time. Null when the listener has left meanwhile. */
export const fetchCustomerData =
  ({user, networkCheckTimeout = FETCH_TIMEOUT_MS}: {user: string; networkCheckTimeout?: number}): AsyncAction<Promise<Customer | null>> =>
  async dispatch => {
    const hasLeft = watchSignOut()
    // Also when the last report said that there is no network: the user pool has just answered.
    const customer = await timeout({timeoutValue: networkCheckTimeout, callback: () => dispatch(askForCustomer(user))})
    if (hasLeft()) return null
    if (typeof customer === 'string' || !isKnown(customer)) {
      if (customer === TIMEOUT_ERROR) trace('Failed to fetch user before timeout, Getting Async Customer Data')
      return dispatch(getAsyncCustomerData(user))
    }
    dispatch(setCustomer({customer}))
    return customer
  }

/** Waits for the server's record as long as it takes. Tells whether it came. */
export const updateCustomerData =
  ({user}: {user: string}): AsyncAction<Promise<boolean>> =>
  async dispatch => {
    const hasLeft = watchSignOut()
    const customer = await dispatch(askForCustomer(user))
    if (hasLeft() || !isKnown(customer)) return false
    dispatch(setCustomer({customer}))
    return true
  }

const isKnown = (customer: Customer) => Object.keys(customer).length > 0

export const unsubscribeFromCustomerData = (): AsyncAction<void> => (dispatch, getState) => {
  const {subscriber} = getState().customer
  trace(`unsubscribeFromCustomerData; hasSubscription: ${subscriber !== null}`)
  if (!subscriber) return
  toldAt.value = 0 // from now on changes are missed
  subscriber.unsubscribe()
  dispatch(setSubscriber(null))
}

export const subscribeToCustomerData =
  ({user}: {user: string}): AsyncAction<void> =>
  (dispatch, getState) => {
    getState().customer.subscriber?.unsubscribe()
    // An update without a record says nothing about the listener's tier.
    const handleUpdate = (customer: Customer) => isKnown(customer) && dispatch(setCustomer({customer, fromSubscription: true}))
    // CustomerManager opens the next one.
    const handleEnd = () => getState().customer.subscriber === subscriber && dispatch(unsubscribeFromCustomerData())
    const subscriber = subscribeToCustomer({user, handleUpdate, handleEnd})
    dispatch(setSubscriber(subscriber))
  }

/** After a sign-in the application waits for a record: whoever is known to be signed in gets one, whatever fails or does not answer. */
export const refreshCustomerData =
  ({networkCheckTimeout = FETCH_TIMEOUT_MS}: {networkCheckTimeout?: number}): AsyncAction<Promise<Customer | null>> =>
  async dispatch => {
    const user = await dispatch(fetchCurrentUserTestNetworkSpeed(networkCheckTimeout))
    if (!user) {
      error('refreshCustomerData called with no user')
      return null
    }
    if (typeof user !== 'string') return dispatch(fetchCustomerData({user: user.username, networkCheckTimeout}))
    error(`refreshCustomerData:: ${user}`)
    const userId = getUserIdSilently()
    return userId ? dispatch(getAsyncCustomerData(userId)) : null
  }

onSignOut({name: 'customer record', end: dispatch => dispatch(unsubscribeFromCustomerData())})
