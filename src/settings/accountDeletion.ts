import {signOut} from '#/accounts/session/signOut'
import {error, errorText} from '#/core/logger/logger'
import {LAST_LOGIN_KEY} from '#/core/storage/keys'
import {getAllAsyncStorageKeys, removeAsyncStorageItem} from '#/core/storage/storage'
import {requestAccountDeletion} from '#/data/api/customer'
import {LookupUserDeletionStatus, lookUpAccount} from '#/data/api/identity'
import {getCurrentUser, getUserId} from '#/data/session/currentUser'
import type {AsyncAction} from '#/data/store/rootReducer'
import {showLanding} from '#/navigation/rootNavigation'
import {deleteDownloadsOf} from '#/playback/downloads/fileStore'

/** The request may have arrived although its answer was lost: the account itself tells. */
async function isBeingDeleted(email = ''): Promise<boolean> {
  return (await lookUpAccount(email))?.deletionStatus === LookupUserDeletionStatus.DELETING
}

async function request(user: string | null | undefined, email: string | undefined): Promise<boolean> {
  try {
    await requestAccountDeletion({user})
    return true
  } catch (failure) {
    error('Request Account Deletion', {error: errorText(failure)})
    return isBeingDeleted(email)
  }
}

/** Nobody will sign in to this account again: the device keeps nothing that bears its name. */
async function forgetForGood(userId: string, sub: string) {
  const keys = (await getAllAsyncStorageKeys()) ?? []
  const own = keys.filter(key => key === LAST_LOGIN_KEY || key.includes(userId) || key.includes(sub))
  await Promise.all([...own.map(removeAsyncStorageItem), deleteDownloadsOf(userId)])
}

/** "refused": nothing has changed. "signedIn": the account is being deleted, but the listener could not be signed out. */
type DeletionOutcome = 'refused' | 'signedIn' | 'signedOut'

/** Has the account deleted, which takes the server some days, and takes leave of the listener at once. */
export const deleteAccount = (): AsyncAction<Promise<DeletionOutcome>> => async dispatch => {
  const userId = getUserId()
  const {sub, email} = getCurrentUser()?.attributes ?? {}
  if (!(await request(userId, email)) || !userId) return 'refused'
  if (!(await signOut(dispatch))) return 'signedIn'
  await forgetForGood(userId, sub || userId)
  dispatch(showLanding({showDeleteRequestSubmittedModal: true}))
  return 'signedOut'
}
