/*
 * Shows a user's account with its records, and changes it field by field. A PATCH body is checked
 * against the names in changers, then each entry is applied to a freshly read account. Single
 * fields go through the change functions of users.ts, while lists of records are exchanged as a
 * whole by replaceAll.
 */
import type {SeedUser} from '../seed/types.ts'
import {type Provider, providers, subjectOf} from './access.ts'
import {catalogue} from './catalogue.ts'
import {countSubscriptions} from './graphql/realtime.ts'
import {type Controls, decoded, Refusal} from './http.ts'
import {revokeSessions} from './pool.ts'
import {type Change, store} from './store.ts'
import {type Account, accountByEmail, changeAccount, changeCustomer, changeSetting, followChange, historyChange, identityChange, OWN_KINDS} from './users.ts'

// Test controls that read and change a user's account.

type UserChange = {
  entitlement: 'free' | 'brimolaPlus'
  superfan: boolean
  resetPassword: boolean
  deletion: Account['deletion']
  statistics: SeedUser['statistics']
  /** The lifetime of new tokens. */
  tokenSeconds: number
  /** Ends all sessions. */
  revoke: true
  /** Merged into the existing ones. Null removes one. */
  attributes: Partial<Record<'name' | 'birthdate' | 'gender' | 'phone_number', string | null>>
  /** This field and the next two replace all existing records. */
  identities: Provider[]
  /**
   * A plain string is a series id and becomes an active follow.
   */
  follows: (string | SeedUser['follows'][number])[]
  /** Newest first. */
  history: {episodeID: string; percentageCompleted: number}[]
}

function accountAt(path: string): Account {
  const account = accountByEmail(decoded(path))
  if (!account) throw new Refusal(404, {message: 'There is no such user.'})
  return account
}

/**
 * The password hash is left out and only its presence reported. The slice skips 'account', whose
 * fields are spread directly; the other kinds become arrays, even those with a single record.
 */
function describe({id, password, ...account}: Account) {
  const records = OWN_KINDS.slice(1).map(kind => [kind, store.list(kind, id)])
  return {...account, id, hasPassword: password !== null, ...Object.fromEntries(records), subscriptions: countSubscriptions(id)}
}

/**
 * Deletes by id, so a record's id must equal its key. The deletions come first in the transaction:
 * a record that is in both lists is then kept with its new value, while the other order would lose
 * it.
 */
function replaceAll(kind: string, user: string, changes: Change[]): void {
  const former = store.list<{id: string}>(kind, `${user}-`).map(({id}) => ({kind, key: id, value: undefined}))
  store.write([...former, ...changes])
}

/**
 * The name is a field of the account itself and cannot be removed, so null keeps the old one. For
 * the others, null drops the attribute and a missing key leaves it alone.
 */
function changeAttributes({id, name, attributes}: Account, changes: UserChange['attributes']): void {
  const {name: newName, ...others} = changes
  const kept = Object.entries({...attributes, ...others}).filter(([, value]) => value !== null)
  changeAccount(id, {name: newName ?? name, attributes: Object.fromEntries(kept)})
}

/**
 * The mapped type demands an entry for every field of UserChange. The keys also serve as the list
 * of names that a request may use.
 */
const changers: {[Key in keyof UserChange]: (account: Account, value: UserChange[Key]) => void} = {
  entitlement: ({id}, entitlement) => changeCustomer(id, {entitlement}),
  superfan: ({id}, superfan) => void changeSetting(id, {superfan}),
  resetPassword: ({id}, mustResetPassword) => changeAccount(id, {mustResetPassword}),
  deletion({id}, deletion) {
    // The email address and the providers of a deleted account can be used for a new one.
    if (deletion === 'deleted') replaceAll('identity', id, [])
    changeAccount(id, {deletion})
  },
  statistics: ({id}, statistics) => changeAccount(id, {statistics}),
  tokenSeconds: ({id}, tokenSeconds) => changeAccount(id, {tokenSeconds}),
  revoke: ({id}) => revokeSessions(id),
  attributes: changeAttributes,
  identities({id, email}, names) {
    // Checked before replaceAll, so a wrong name leaves the existing identities in place.
    if (!names.every(name => Object.hasOwn(providers, name))) throw new Refusal(400, {message: `Providers are ${Object.keys(providers).join(', ')}.`})
    replaceAll(
      'identity',
      id,
      names.map(name => identityChange(id, name, subjectOf(name, email), false)),
    )
  },
  follows({id}, follows) {
    const now = new Date()
    const records = follows.map(follow => (typeof follow === 'string' ? {seriesID: follow, status: 'active' as const} : follow))
    replaceAll(
      'favorite',
      id,
      records.map(follow => followChange(id, follow, now)),
    )
  },
  history({id}, history) {
    const now = Date.now()
    // For an episode that the catalogue lacks, the series is taken from the first four characters:
    // "1001001" gives "1001".
    const records = history.map(entry => ({...entry, seriesID: catalogue.episodes.get(entry.episodeID)?.seriesID ?? entry.episodeID.slice(0, 4)}))
    replaceAll(
      'history',
      id,
      records.map((entry, index) => historyChange(id, entry, new Date(now - index * 1000))),
    )
  },
}

/** Reads the account again for each change, because each one writes the whole record. */
function change(email: string, changes: Partial<UserChange>): void {
  // An unknown user gets a 404 even if the body is empty or has unknown names.
  accountAt(email)
  const unknown = Object.keys(changes).filter(key => !Object.hasOwn(changers, key))
  if (unknown.length) throw new Refusal(400, {message: `Unknown: ${unknown.join(', ')}. A user has ${Object.keys(changers).join(', ')}.`})
  // Each change is its own write, in the order of the body. If one is refused, those before it
  // stay.
  for (const [key, value] of Object.entries(changes)) {
    const apply = changers[key as keyof UserChange] as (account: Account, value: unknown) => void
    apply(accountAt(email), value)
  }
}

export const userControls: Controls['routes'] = {
  'GET /test/users/': (_, email) => describe(accountAt(email)),
  'PATCH /test/users/': async (call, email) => change(email, await call.json()),
}
