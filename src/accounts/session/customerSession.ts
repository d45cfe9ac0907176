import {error, trace} from '#/core/logger/logger'
import {getUserIdSilently} from '#/data/session/currentUser'
import {fetchCurrentUserAndUpdateCache, INVALID_ACCESS_TOKEN, NOT_AUTHENTICATED, recheckSession} from '#/data/session/freshUser'
import type {AppThunk} from '#/data/store/rootReducer'
import {setShowTokenRefreshFailedMessage} from '#/data/store/slices/startup'
import {runExclusive} from '#/platform/async/runExclusive'
import {subscribeToCustomerData, updateCustomerData} from './customer'
import {signOut} from './signOut'

/** Rejects if the user pool does not confirm the session. A user whose session has ended there is signed out first. */
const refreshAndSubscribeCustomerData = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  try {
    const user = (await dispatch(fetchCurrentUserAndUpdateCache()))?.username
    if (!user) return error('refreshAndSubscribeCustomerData called with no user')
    // The stored copy is in use until this arrives. If the fetch fails, don't subscribe: updates may have been missed, and CustomerManager retries.
    if (!(await dispatch(updateCustomerData({user})))) return
    if (getState().customer.subscriber) return
    trace('dispatch subscribe to customer data')
    dispatch(subscribeToCustomerData({user}))
  } catch (failure) {
    error(`refreshAndSubscribeCustomerData:: ${failure}`)
    if (failure === NOT_AUTHENTICATED) {
      trace(`User session expired: ${failure}`)
      await signOut(dispatch)
    }
    throw failure
  }
}

/** Refreshes the customer record and subscribes to its updates, or signs out if the token has expired. One subscription at a time. */
export const followCustomer = (): AppThunk<Promise<void>> => dispatch => runExclusive(`followCustomer ${getUserIdSilently()}`, () => dispatch(follow()))

const follow = (): AppThunk<Promise<void>> => async dispatch => {
  try {
    await dispatch(refreshAndSubscribeCustomerData())
  } catch (failure) {
    // Other errors are already logged, and the next return to the app retries.
    if ((failure as Error | null)?.message !== INVALID_ACCESS_TOKEN) return
    error('Error while subscribing to customer data, signing user out')
    dispatch(setShowTokenRefreshFailedMessage(true))
    await signOut(dispatch)
  }
}

/** Called when the app returns to the foreground: the session may have ended meanwhile. An outage of the user pool does not end it. */
export const resumeSession = (): AppThunk<Promise<void>> => dispatch => {
  recheckSession()
  return dispatch(followCustomer())
}
