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
import type {AppThunk} from '#/data/store/rootReducer'
import {CUSTOMER_SET_CUSTOMER, CUSTOMER_SET_SUBSCRIBER, CUSTOMER_SET_WAITING_TO_TOGGLE_ON_ATMOS, type CustomerState} from '#/data/store/slices/customer'
import {isRecent} from '#/platform/clock/recent'

// The user's customer record, above all their tier. It is also stored on the device, so that the tier is known offline.

const FETCH_TIMEOUT_MS = 3000

const toggleAtmos =
  (isAtmosEnabled: boolean): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const {settings} = getState().settings
    // Saving now would store defaults over the user's settings, which are still loading. CustomerManager calls again once they are loaded.
    if (!settings.isAsyncComplete) return
    if (isAtmosEnabled) trace('Toggle on Atmos')
    if (settings.isAtmosEnabled !== isAtmosEnabled) await dispatch(updateSettings({settingsToUpdate: {isAtmosEnabled}}))
  }

const waitForServer = (waitingToToggleOnAtmos: boolean) => ({type: CUSTOMER_SET_WAITING_TO_TOGGLE_ON_ATMOS, payload: {waitingToToggleOnAtmos}}) as const
const setSubscriber = (subscriber: CustomerState['subscriber']) => ({type: CUSTOMER_SET_SUBSCRIBER, payload: {subscriber}}) as const

/** Dolby Atmos needs the plus tier. After an upgrade it is enabled only once the server has pushed the new tier. */
export const setCustomer =
  ({customer, fromSubscription = false}: {customer: Customer; fromSubscription?: boolean}): AppThunk =>
  (dispatch, getState) => {
    const {customer: previous, waitingToToggleOnAtmos} = getState().customer
    const isPlus = hasBrimolaPlus(customer)
    const isUpgrade = isPlus && previous.entitlement === SUBSCRIPTION_FREE && deviceInfo.isAtmosCompatible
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

/** Loads the stored copy of the record, or a default one of the free tier. Null if the user has signed out meanwhile. */
export const getAsyncCustomerData =
  (user: string): AppThunk<Promise<Customer | null>> =>
  async dispatch => {
    const hasSignedOut = watchSignOut()
    const customer = (await getPersistedCustomerData(user)) ?? defaultCustomer
    if (hasSignedOut()) return null
    dispatch(setCustomer({customer}))
    return customer
  }

const fetchedAt = moduleState('user', () => 0)

/** The server's record, from the cache if it was fetched just now. Empty if the request fails. */
const requestCustomer =
  (user: string): AppThunk<Promise<Customer>> =>
  async (_dispatch, getState) => {
    if (isRecent(fetchedAt.value)) return getState().customer.customer
    const hasSignedOut = watchSignOut()
    const customer = await fetchCustomer({user})
    if (isKnown(customer) && !hasSignedOut()) fetchedAt.value = Date.now()
    return customer
  }

/** Fetches the server's record, and falls back to the stored copy after a timeout. Null if the user has signed out meanwhile. */
export const fetchCustomerData =
  ({user, networkCheckTimeout = FETCH_TIMEOUT_MS}: {user: string; networkCheckTimeout?: number}): AppThunk<Promise<Customer | null>> =>
  async dispatch => {
    const hasSignedOut = watchSignOut()
    // Tried even if NetInfo reports no connection: the user pool has just responded.
    const customer = await timeout({timeoutValue: networkCheckTimeout, callback: () => dispatch(requestCustomer(user))})
    if (hasSignedOut()) return null
    if (typeof customer === 'string' || !isKnown(customer)) {
      if (customer === TIMEOUT_ERROR) trace('Failed to fetch user before timeout, Getting Async Customer Data')
      return dispatch(getAsyncCustomerData(user))
    }
    dispatch(setCustomer({customer}))
    return customer
  }

/** Fetches the server's record without a timeout. Returns whether it arrived. */
export const updateCustomerData =
  ({user}: {user: string}): AppThunk<Promise<boolean>> =>
  async dispatch => {
    const hasSignedOut = watchSignOut()
    const customer = await dispatch(requestCustomer(user))
    if (hasSignedOut() || !isKnown(customer)) return false
    dispatch(setCustomer({customer}))
    return true
  }

const isKnown = (customer: Customer) => Object.keys(customer).length > 0

export const unsubscribeFromCustomerData = (): AppThunk => (dispatch, getState) => {
  const {subscriber} = getState().customer
  trace(`unsubscribeFromCustomerData; hasSubscription: ${subscriber !== null}`)
  if (!subscriber) return
  fetchedAt.value = 0 // from now on updates are missed
  subscriber.unsubscribe()
  dispatch(setSubscriber(null))
}

const wasSubscribed = moduleState('user', () => false)

export const subscribeToCustomerData =
  ({user}: {user: string}): AppThunk =>
  (dispatch, getState) => {
    getState().customer.subscriber?.unsubscribe()
    const isReturning = wasSubscribed.value
    wasSubscribed.value = true
    let hasUpdate = false
    // An update without a record says nothing about the tier.
    const handleUpdate = (customer: Customer) => {
      if (!isKnown(customer)) return
      hasUpdate = true
      dispatch(setCustomer({customer, fromSubscription: true}))
    }
    // The user may return from a purchase, which takes the server some seconds: the record may have changed after it was fetched, but before the
    // updates began. At startup, one request is enough.
    const handleStart = async () => {
      if (!isReturning) return
      const customer = await fetchCustomer({user})
      if (isKnown(customer) && !hasUpdate && getState().customer.subscriber === subscriber) dispatch(setCustomer({customer}))
    }
    // CustomerManager subscribes again.
    const handleEnd = () => getState().customer.subscriber === subscriber && dispatch(unsubscribeFromCustomerData())
    const subscriber = subscribeToCustomer({user, handleStart, handleUpdate, handleEnd})
    dispatch(setSubscriber(subscriber))
  }

/** The app waits for a record after a sign-in, so a signed-in user always gets one: if the server fails or times out, the stored copy. */
export const refreshCustomerData =
  ({networkCheckTimeout = FETCH_TIMEOUT_MS}: {networkCheckTimeout?: number}): AppThunk<Promise<Customer | null>> =>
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
