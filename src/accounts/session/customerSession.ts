import {error, trace} from '#/core/logger/logger'
import {getUserIdSilently} from '#/data/session/currentUser'
import {doubtSession, fetchCurrentUserAndUpdateCache, INVALID_ACCESS_TOKEN, NOT_AUTHENTICATED} from '#/data/session/freshUser'
import type {AsyncAction} from '#/data/store/rootReducer'
import {setShowTokenRefreshFailedMessage} from '#/data/store/slices/startup'
import {runExclusive} from '#/platform/async/runExclusive'
import {subscribeToCustomerData, updateCustomerData} from './customer'
import {signOut} from './signOut'

/** Rejects when the user pool does not confirm the listener; one who is no longer signed in there is signed out here first. */
const refreshAndSubscribeCustomerData = (): AsyncAction => async (dispatch, getState) => {
  try {
    const user = (await dispatch(fetchCurrentUserAndUpdateCache()))?.username
    if (!user) return error('refreshAndSubscribeCustomerData called with no user')
    // Nobody waits for this record: the device's copy is in place. Without the server's, changes may have been missed, and CustomerManager asks again.
    if (!(await dispatch(updateCustomerData({user})))) return
    if (getState().customer.subscriber) return
    trace('dispatch subscribe to customer data')
    dispatch(subscribeToCustomerData({user}))
  } catch (failure) {
    error(`refreshAndSubscribeCustomerData:: ${failure}`)
    if (failure === NOT_AUTHENTICATED) await signOut(dispatch)
    throw failure
  }
}

/** Brings the customer record up to date and keeps it so, or ends a session whose token has expired. One subscription at a time. */
export const followCustomer = (): AsyncAction => dispatch => runExclusive(`followCustomer ${getUserIdSilently()}`, () => dispatch(follow()))

const follow = (): AsyncAction => async dispatch => {
  try {
    await dispatch(refreshAndSubscribeCustomerData())
  } catch (failure) {
    // Any other failure is in the log, and the next return to the application tries again.
    if ((failure as Error | null)?.message !== INVALID_ACCESS_TOKEN) return
    error('Error while subscribing to customer data, signing user out')
    dispatch(setShowTokenRefreshFailedMessage(true))
    await signOut(dispatch)
  }
}

/** The listener is back in the application: the session may have ended in the meantime. A pool that is out of order says nothing about that. */
export const resumeSession = (): AsyncAction => dispatch => {
  doubtSession()
  return dispatch(followCustomer())
}
