import {type LinkOutcome, onLinkAccountHandler, readLinkedIdentities} from '#/accounts/session/linking'
import type {ThirdPartyName} from '#/accounts/session/onboardingTexts'
import {logInWith, signOutOfProvider} from '#/accounts/session/providers'
import {LookupUserStatus, lookUpAccount, unlinkAccount} from '#/data/api/identity'
import {getCurrentUser} from '#/data/session/currentUser'
import type {AppThunk} from '#/data/store/rootReducer'

/** Has the user log in at the provider, then links it. Undefined if the log-in was cancelled or failed. */
export const link =
  (provider: ThirdPartyName): AppThunk<Promise<LinkOutcome | undefined>> =>
  async dispatch => {
    const account = await logInWith(provider)
    if (!account) return undefined
    try {
      return await dispatch(onLinkAccountHandler({identityToken: account.token, linkedProvider: provider}))
    } finally {
      signOutOfProvider(provider)
    }
  }

/** Whether the user could still sign in without the provider. Null if the request fails. */
export async function hasPassword(): Promise<boolean | null> {
  const account = await lookUpAccount(getCurrentUser()?.attributes?.email ?? '')
  if (!account?.status) return null
  return account.status === LookupUserStatus.NATIVE
}

/** Returns whether the provider is unlinked now. */
export async function unlink(id: string): Promise<boolean> {
  try {
    await unlinkAccount({id})
    return true
  } catch {
    // Already logged. The response may have been lost, so check the account itself.
    const identities = await readLinkedIdentities()
    return identities?.every(identity => identity.id !== id) ?? false
  }
}
