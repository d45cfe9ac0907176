/*
 * Exchanges provider tokens for one-time codes, and links or removes provider identities on an
 * account. Each token is verified first, and the provider's `sub` is the key that finds an
 * identity, not the email address. Guests reach only the lookup and the exchange;
 * `assertPermitted` has refused them the mutations before a resolver runs.
 */
import {GraphQLError} from 'graphql'
import {type Provider, readProviderToken} from '../access.ts'
import {issueOneTimeCode} from '../pool.ts'
import {store} from '../store.ts'
import {accountByEmail, accountOf, createUser, type FederatedIdentity, identitiesOf, identityChange, identityOf, isEmail} from '../users.ts'
import type {Resolvers} from './context.ts'

// Sign-in with Google, Apple and Amazon: two fields for guests, and account linking for signed-in users.

type Exchange = {provider: Provider; token: string; fullName?: string; delayAccountCreation?: boolean; confirmedEmail?: string}

function verifyToken(provider: Provider, token: string) {
  const verified = readProviderToken(provider, token)
  if (!verified) throw new GraphQLError('The provider token is not valid.')
  return verified
}

const providersOf = (user: string) => identitiesOf(user).map(identity => identity.provider)

/**
 * A deleted account reports status `OK`, like an unknown address, because `exchange` lets its
 * address be used again. An account in any other deletion state still reports `native` or
 * `federated`, depending on whether it has a password.
 */
function lookUp(address: string) {
  if (!isEmail(address)) return {status: 'unavailable', deletionStatus: 'OK'}
  const account = accountByEmail(address)
  if (!account || account.deletion === 'deleted') return {status: 'OK', deletionStatus: account?.deletion ?? 'OK'}
  return {status: account.password ? 'native' : 'federated', deletionStatus: account.deletion ?? 'OK'}
}

function exchange({provider, token, fullName, delayAccountCreation, confirmedEmail}: Exchange) {
  const verified = verifyToken(provider, token)
  const known = accountOf(identityOf(provider, verified.sub)?.user ?? '')
  // A known identity signs in at once, so `fullName`, `confirmedEmail` and `delayAccountCreation`
  // have no effect for it.
  if (known) {
    const {id: user, email} = known
    return {status: 'EXISTING_USER', code: issueOneTimeCode(user), user, email, existingProviders: providersOf(user)}
  }
  const email = confirmedEmail?.trim().toLowerCase() || verified.email
  if (!isEmail(email)) throw new GraphQLError('Invalid email address format.')
  const taken = accountByEmail(email)
  // An email address is no proof of ownership: its owner has to sign in and link the provider.
  if (taken && taken.deletion !== 'deleted') return {status: 'EMAIL_ALREADY_EXISTS', email: taken.email, existingProviders: providersOf(taken.id)}
  // Nothing has been stored at this point and no code is issued. The client has to call again
  // without the flag to create the account.
  if (delayAccountCreation) return {status: 'NEW_USER', email}
  const identity = {provider, externalID: verified.sub}
  const {id: user} = createUser({email, name: fullName ?? verified.name ?? '', password: null, identity, confirmedEmail: Boolean(confirmedEmail)})
  return {status: 'NEW_USER', code: issueOneTimeCode(user), user, email, existingProviders: [provider]}
}

function link(user: string, provider: Provider, token: string) {
  const verified = verifyToken(provider, token)
  const linked = identityOf(provider, verified.sub)
  // Must come before the check for another provider, so that linking the same identity twice
  // reports `ALREADY_LINKED` instead of failing.
  if (linked) return linked.user === user ? {status: 'ALREADY_LINKED', federatedIdentity: linked} : {status: 'ALREADY_LINKED_TO_OTHER'}
  if (identitiesOf(user).length) throw new GraphQLError('Another provider is linked to this account already.')
  const change = identityChange(user, provider, verified.sub, false)
  store.write([change])
  return {status: 'LINKED', federatedIdentity: change.value}
}

export const identityResolvers: Resolvers = {
  Query: {
    lookupUser: (_, {email}: {email?: string}) => JSON.stringify(lookUp(email?.trim() ?? '')),
    // Although this is a query, it can create an account and it issues a code, so it is not a
    // plain read.
    federatedTokenSignIn: (_, args: Exchange) => exchange(args),
  },
  Mutation: {
    linkFederatedIdentity: (_, {provider, federatedIdToken}: {provider: Provider; federatedIdToken: string}, {user}) =>
      link(user ?? '', provider, federatedIdToken),
    // The id needs no ownership check here: `assertPermitted` requires every `id` in a mutation to
    // be the caller's id or to start with it and a hyphen.
    deleteFederatedIdentity: (_, {input: {id}}: {input: {id: string}}) => {
      const identity = store.get<FederatedIdentity>('identity', id)
      if (!identity) throw new GraphQLError('There is no such identity.')
      store.remove('identity', id)
      return identity
    },
  },
}
