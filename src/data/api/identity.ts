import {error, warn} from '#/core/logger/logger'
import {parse} from '#/core/values'
import type {FederatedIdentity, FederatedTokenSignInResult, IdentityProvider, ModelConnection} from '#/data/content/records'
import {graphqlClient} from '#/data/graphql/client'
import {deleteFederatedIdentity, linkFederatedIdentity} from '#/data/graphql/documents/mutations'
import {federatedTokenSignIn, getFederatedIdentitiesByUser, lookupUser} from '#/data/graphql/documents/user'
import {guestQuery} from '#/data/graphql/guestQuery'
import {getUserId} from '#/data/session/currentUser'
import {logged, withFallback} from './failures'

// ---- Before sign-in

/** The kind of account that an e-mail address belongs to. "OK": none. */
export const LookupUserStatus = {OK: 'OK', NATIVE: 'native', FEDERATED: 'federated', UNAVAILABLE: 'unavailable'} as const
export const LookupUserDeletionStatus = {DELETED: 'deleted', DELETING: 'deleting', OK: 'OK'} as const

/** Returns the kind of account that the address belongs to, and whether it is being deleted. Null if the request fails or the response is invalid. */
export async function lookUpAccount(email: string): Promise<{status?: string; deletionStatus?: string} | null> {
  const request = () => guestQuery<{lookupUser?: string | null}>({query: lookupUser, variables: {email}})
  const text = (await withFallback('doesUserExist', null, request, error))?.data.lookupUser
  const found = text ? parse(text, 'lookUpAccount') : null
  return found && typeof found === 'object' ? found : null
}

type TokenSwap = {
  provider: IdentityProvider
  token: string
  fullName?: string
  delayAccountCreation?: boolean
  confirmedEmail?: string
}

/** Creates an account if the user is new, so it must not be retried automatically. */
export const swapToken = ({provider, token, fullName, delayAccountCreation, confirmedEmail}: TokenSwap) =>
  withFallback('swapToken', null, () =>
    guestQuery<{federatedTokenSignIn?: FederatedTokenSignInResult | null}>({
      query: federatedTokenSignIn,
      variables: {provider, token, fullName, delayAccountCreation, confirmedEmail},
    }),
  )

// ---- Identities of the signed-in user. These functions reject, because screens show the error.

export async function getFederatedIdentities(): Promise<FederatedIdentity[] | null> {
  const {data} = await logged(
    'getFederatedIdentities',
    graphqlClient.query<{getFederatedIdentitiesByUser?: ModelConnection<FederatedIdentity> | null}>({
      query: getFederatedIdentitiesByUser,
      variables: {user: getUserId()},
      fetchPolicy: 'network-only',
    }),
  )
  const identities = data.getFederatedIdentitiesByUser?.items ?? null
  if (identities && identities.length > 1) warn('User has more than 1 linked identities', {count: identities.length})
  return identities
}

type LinkData = {
  linkFederatedIdentity?: {federatedIdentity?: FederatedIdentity | null; status?: 'LINKED' | 'ALREADY_LINKED' | 'ALREADY_LINKED_TO_OTHER'} | null
}

export const linkAccount = ({federatedToken, provider}: {federatedToken: string; provider: IdentityProvider}) =>
  logged('linkAccount', graphqlClient.mutate<LinkData>({mutation: linkFederatedIdentity, variables: {provider, federatedIdToken: federatedToken}}))

export const unlinkAccount = ({id}: {id: string}) =>
  logged(
    'unlinkAccount',
    graphqlClient.mutate<{deleteFederatedIdentity?: FederatedIdentity | null}>({mutation: deleteFederatedIdentity, variables: {input: {id}}}),
  )
