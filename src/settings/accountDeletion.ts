import {signOut} from '#/accounts/session/signOut'
import {error, errorText} from '#/core/logger/logger'
import {LAST_LOGIN_KEY} from '#/core/storage/keys'
import {getAllAsyncStorageKeys, removeAsyncStorageItem} from '#/core/storage/storage'
import {requestAccountDeletion} from '#/data/api/customer'
import {LookupUserDeletionStatus, lookUpAccount} from '#/data/api/identity'
import {getCurrentUser, getUserId} from '#/data/session/currentUser'
import type {AppThunk} from '#/data/store/rootReducer'
import {showLanding} from '#/navigation/rootNavigation'
import {deleteDownloadsOf} from '#/playback/downloads/fileStore'

/** The request can succeed although its response is lost, so check the account itself. */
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

/** Deletes all data of this user from the device, also what a sign-out leaves for their next sign-in. */
async function deleteLocalData(userId: string, sub: string) {
  const keys = (await getAllAsyncStorageKeys()) ?? []
  const own = keys.filter(key => key === LAST_LOGIN_KEY || key.includes(userId) || key.includes(sub))
  await Promise.all([...own.map(removeAsyncStorageItem), deleteDownloadsOf(userId)])
}

/** "refused": nothing has changed. "signedIn": the account is being deleted, but the sign-out failed. */
type DeletionOutcome = 'refused' | 'signedIn' | 'signedOut'

/** Requests the deletion, which takes the server some days, and signs the user out at once. */
export const deleteAccount = (): AppThunk<Promise<DeletionOutcome>> => async dispatch => {
  const userId = getUserId()
  const {sub, email} = getCurrentUser()?.attributes ?? {}
  if (!(await request(userId, email)) || !userId) return 'refused'
  if (!(await signOut(dispatch))) return 'signedIn'
  await deleteLocalData(userId, sub || userId)
  dispatch(showLanding({showDeleteRequestSubmittedModal: true}))
  return 'signedOut'
}
