import {type LinkOutcome, onLinkAccountHandler, readLinkedIdentities} from '#/accounts/session/linking'
import type {ThirdPartyName} from '#/accounts/session/onboardingTexts'
import {leaveProvider, logInWith} from '#/accounts/session/providers'
import {LookupUserStatus, lookUpAccount, unlinkAccount} from '#/data/api/identity'
import {getCurrentUser} from '#/data/session/currentUser'
import type {AsyncAction} from '#/data/store/rootReducer'

/** The listener logs in at the provider first. Undefined when that came to nothing. */
export const link =
  (provider: ThirdPartyName): AsyncAction<Promise<LinkOutcome | undefined>> =>
  async dispatch => {
    const account = await logInWith(provider)
    if (!account) return undefined
    try {
      return await dispatch(onLinkAccountHandler({identityToken: account.token, linkedProvider: provider}))
    } finally {
      leaveProvider(provider)
    }
  }

/** Whether the listener could still sign in without the provider: with a password. Null when nobody can tell. */
export async function hasPassword(): Promise<boolean | null> {
  const account = await lookUpAccount(getCurrentUser()?.attributes?.email ?? '')
  if (!account?.status) return null
  return account.status === LookupUserStatus.NATIVE
}

/** Tells whether the provider leads to the account no more. */
export async function unlink(id: string): Promise<boolean> {
  try {
    await unlinkAccount({id})
    return true
  } catch {
    // It is in the log; the listener is told by the caller.
    const identities = await readLinkedIdentities()
    return identities?.every(identity => identity.id !== id) ?? false
  }
}
