/*
 * Keeps accounts and their customer, setting, identity, favorite and history records in the store.
 * Functions ending in Change, and removalOf, only build changes, so that createUser, seedUsers and
 * the test controls can write several in one transaction. The functions that change a record read
 * it, merge the new fields into a copy and put that back. Changes to customers are also passed to
 * the listeners. Passwords are stored as salted scrypt hashes.
 */
import {randomBytes, randomUUID, scrypt, timingSafeEqual} from 'node:crypto'
import {promisify} from 'node:util'
import type {SeedUser, UserStatistics} from '../seed/types.ts'
import type {Provider} from './access.ts'
import {catalogue} from './catalogue.ts'
import {settings} from './settings.ts'
import {type Change, store} from './store.ts'

// Accounts and the records that belong to them. The keys of those records start with the user id.

export type Account = {
  /**
   * Also the key of the account, customer and setting records. The keys of the other kinds are
   * this id, a hyphen and a second part.
   */
  id: string
  email: string
  name: string
  attributes: SeedUser['attributes']
  /** The scrypt hash, or null for an account that can only sign in with a provider. */
  password: string | null
  mustResetPassword: boolean
  deletion: 'deleting' | 'deleted' | null
  statistics: SeedUser['statistics']
  /** The lifetime of new tokens. */
  tokenSeconds: number
  createdAt: string
}
type Dated = {createdAt: string; updatedAt: string}
export type Customer = Dated & {
  id: string
  user: string
  entitlement: 'free' | 'brimolaPlus'
  referringShow: string | null
  signUpProvider: string
  /**
   * Null for an account that signed up with a password, otherwise whether the provider's email
   * address was confirmed.
   */
  thirdPartyEmailConfirmed: boolean | null
  passwordResetAt: string | null
}
export type AccountSetting = Dated & {id: string; user: string; superfan: boolean; timezone: string | null; customerQueueID: string | null; customerQueue: null}
export type Favorite = Dated & {id: string; user: string; seriesID: string; status: 'active' | 'inactive'}
export type NewEpisodeAlert = Favorite & {platform: string | null}
export type ListeningHistory = {
  id: string
  user: string
  episodeID: string
  historyEpisodeID: string
  seriesID: string
  percentageCompleted: number
  saved: boolean
  updatedAt: string
}
/**
 * The id is made of user and provider, so a user has at most one identity per provider.
 */
export type FederatedIdentity = Dated & {id: string; user: string; provider: Provider; externalID: string; usedForSignUp: boolean}

/** The kinds of records that belong to one user. */
export const OWN_KINDS = ['account', 'customer', 'setting', 'identity', 'favorite', 'alert', 'history']

const START_SETTINGS = {
  playbackContinuous: true,
  downloadsNewEpisodes: false,
  downloadsDeletePlayedEpisodes: false,
  downloadsAllowWiFiOnly: true,
  notificationsEnablePushIOS: false,
  notificationsEnablePushAndroid: true,
  notificationsNewsOptIn: true,
  superfan: false,
  adOptOut: false,
  timezone: null,
  customerQueueID: null,
  customerQueue: null,
}

export const accountOf = (user: string) => store.get<Account>('account', user)
export const accountByEmail = (email: string) => store.list<Account>('account').find(account => account.email === email.trim().toLowerCase())
/** By email address or user id, since the user pool accepts both as the user name. */
export const accountNamed = (name: string) => accountOf(name) ?? accountByEmail(name)
/**
 * The hyphen ends the user id, so that a longer id with the same beginning doesn't match.
 */
export const identitiesOf = (user: string) => store.list<FederatedIdentity>('identity', `${user}-`)
export const identityOf = (provider: Provider, externalID: string) =>
  store.list<FederatedIdentity>('identity').find(identity => identity.provider === provider && identity.externalID === externalID)

const NO_STATISTICS: UserStatistics = {
  year: null,
  totalMinutesListened: 0,
  totalEpisodesCompleted: 0,
  mostActiveListeningTimeOfDay: null,
  mostListenedGenre: null,
  firstShowID: null,
  topShowIDs: [],
}

/** The year in review, for both GraphQL and REST. */
export function statisticsOf(user: string | null, year?: string | null): UserStatistics | undefined {
  // Gives undefined for an unknown user, for an account without statistics and for another year:
  // with statistics of 2024, "2023" finds nothing. Without a requested or a stored year, whatever
  // is stored is returned, with gaps filled from NO_STATISTICS.
  const known = accountOf(user ?? '')?.statistics
  const statistics = known && {...NO_STATISTICS, ...known}
  return statistics && (!year || !statistics.year || String(statistics.year) === year) ? statistics : undefined
}

export const isEmail = (text: string) => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text)

/**
 * The type arguments pick the overload without options, so scrypt runs with Node's default cost. A
 * change of cost would make the stored hashes unusable, as they don't record it.
 */
const derive = promisify<string, Buffer, number, Buffer>(scrypt)

export async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(16)
  // Base64 contains no colon, so passwordMatches can split the text again. 16 bytes of salt and 32
  // of hash give 24 + 1 + 44 = 69 characters.
  return `${salt.toString('base64')}:${(await derive(password, salt, 32)).toString('base64')}`
}

/** Also hashes when there is no account, so that the response time doesn't reveal which email addresses are registered. */
export async function passwordMatches(password: string, hash: string | null | undefined): Promise<boolean> {
  // A missing hash is split into two empty parts. The derivation still runs, and then the lengths
  // 0 and 32 differ, so the result is false.
  const [salt = '', expected = ''] = (hash ?? ':').split(':')
  const actual = await derive(password, Buffer.from(salt, 'base64'), 32)
  const wanted = Buffer.from(expected, 'base64')
  // The lengths are compared first because timingSafeEqual throws when they differ.
  return wanted.length === actual.length && timingSafeEqual(wanted, actual)
}

type NewUser = Pick<Account, 'email' | 'name' | 'password'> & {
  id?: string
  identity?: {provider: Provider; externalID: string}
  confirmedEmail?: boolean
}

/** The records that every new user needs. */
function initialRecords({id = randomUUID(), email, name, password, identity, confirmedEmail}: NewUser, when: Date) {
  const dates = {createdAt: when.toISOString(), updatedAt: when.toISOString()}
  const account: Account = {
    id,
    email: email.trim().toLowerCase(),
    name,
    attributes: {},
    password,
    mustResetPassword: false,
    deletion: null,
    statistics: null,
    tokenSeconds: 3600,
    createdAt: dates.createdAt,
  }
  const customer: Customer = {
    id,
    user: id,
    entitlement: 'free',
    referringShow: null,
    signUpProvider: identity?.provider ?? 'COGNITO',
    thirdPartyEmailConfirmed: identity ? Boolean(confirmedEmail) : null,
    passwordResetAt: null,
    ...dates,
  }
  return {account, customer, setting: {id, user: id, ...START_SETTINGS, ...dates}}
}

/**
 * Removes any account that has the same address, whatever its deletion state, so the caller must
 * first make sure that the address is free to use.
 */
export function createUser(user: NewUser): Account {
  const now = new Date()
  const {account, customer, setting} = initialRecords(user, now)
  const {id} = account
  const {identity} = user
  // The email address of a deleted account can be used again.
  const former = accountByEmail(account.email)
  // One transaction, so that a failure leaves the former account whole and no half-made new one.
  // The removals come first, so they cannot delete a record just written.
  store.write([
    ...(former ? removalOf(former.id) : []),
    {kind: 'account', key: id, value: account},
    {kind: 'customer', key: id, value: customer},
    {kind: 'setting', key: id, value: setting},
    ...(identity ? [identityChange(id, identity.provider, identity.externalID, true, now)] : []),
  ])
  return account
}

/**
 * The prefix finds both the records whose key is the user id and those whose key continues after
 * it.
 */
function removalOf(user: string): Change[] {
  return OWN_KINDS.flatMap(kind => store.list<{id: string}>(kind, user).map(({id}) => ({kind, key: id, value: undefined})))
}

export function identityChange(
  user: string,
  provider: Provider,
  externalID: string,
  usedForSignUp: boolean,
  when = new Date(),
): Change & {value: FederatedIdentity} {
  const id = `${user}-${provider}`
  const value = {id, user, provider, externalID, usedForSignUp, createdAt: when.toISOString(), updatedAt: when.toISOString()}
  return {kind: 'identity', key: id, value}
}

type CustomerListener = (customer: Customer) => void
const customerListeners = new Set<CustomerListener>()

/** Calls the listener with the whole record after each change. Returns an unsubscribe function. */
export function onCustomerChange(listener: CustomerListener): () => void {
  // A set holds a function once: a listener added twice is called once, and one unsubscribe ends
  // it.
  customerListeners.add(listener)
  return () => customerListeners.delete(listener)
}

/**
 * Does nothing for an unknown user. The record is stored before the listeners run, so they can
 * already read it from the store. Records written directly, as by createUser or seedUsers, don't
 * reach them.
 */
export function changeCustomer(user: string, changes: Partial<Customer>): void {
  const customer = store.get<Customer>('customer', user)
  if (!customer) return
  const changed = {...customer, ...changes, updatedAt: new Date().toISOString()}
  store.put('customer', user, changed)
  for (const listener of customerListeners) listener(changed)
}

/**
 * The merge is shallow: attributes or statistics given here replace the old object, so a caller
 * that wants to keep parts of it must merge them first.
 */
export function changeAccount(user: string, changes: Partial<Account>): void {
  const account = accountOf(user)
  if (account) store.put('account', user, {...account, ...changes})
}

export function changeSetting(user: string, changes: Partial<AccountSetting>): AccountSetting | undefined {
  const setting = store.get<AccountSetting>('setting', user)
  if (!setting) return undefined
  const changed = {...setting, ...changes, updatedAt: new Date().toISOString()}
  store.put('setting', user, changed)
  return changed
}

/**
 * Keeps the promise, so that repeated seeding, as by the test reset, derives the slow hash once
 * per process. All seeded users with a password share the result.
 */
let seedPassword: Promise<string> | undefined

/**
 * Writes the seeded users into a new database. An existing database keeps their data, but they get the current SEED_PASSWORD, which may have
 * been changed to open the back end to a network.
 */
export async function seedUsers(seed: SeedUser[]): Promise<void> {
  // Seeded accounts that are gone, or that only sign in with a provider, are dropped here and so
  // get no password.
  const seeded = seed.flatMap(({id}) => accountOf(id) ?? []).filter(account => account.password !== null)
  const isNew = store.list('account').length === 0
  // Comparing the first account is enough to skip the write, since seeding gives all of them the
  // same hash.
  if (!isNew && (await passwordMatches(settings.seedPassword, seeded[0]?.password))) return
  seedPassword ??= hashPassword(settings.seedPassword)
  const password = await seedPassword
  store.write(
    isNew
      ? seed.flatMap(one => seedRecords(one, one.password === null ? null : password))
      : seeded.map(account => ({kind: 'account', key: account.id, value: {...account, password}})),
  )
}

function seedRecords(one: SeedUser, password: string | null): Change[] {
  // Dates count from the configured time instead of the clock, so they are the same on each run
  // with the same setting.
  const now = settings.seedNow.getTime()
  const since = new Date(now - 90 * 86_400_000)
  // The identity passed here only shapes the customer record. The identity records themselves are
  // built from one.identities below.
  const {account, customer, setting} = initialRecords({...one, password, identity: password === null ? one.identities[0] : undefined}, since)
  const {id: user, attributes, entitlement, signUpProvider, mustResetPassword, deletion, statistics} = one
  return [
    {kind: 'account', key: user, value: {...account, attributes, mustResetPassword, deletion, statistics}},
    {kind: 'customer', key: user, value: {...customer, entitlement, signUpProvider}},
    {kind: 'setting', key: user, value: setting},
    ...one.identities.map(({provider, externalID, usedForSignUp}) => identityChange(user, provider, externalID, usedForSignUp, since)),
    ...one.follows.map(follow => followChange(user, follow, since)),
    ...one.history.map((entry, index) => historyChange(user, entry, new Date(now - (index + 1) * 3_600_000))),
  ]
}

/**
 * One record per user and series: following a series again replaces the record, including its
 * createdAt.
 */
export function followChange(user: string, follow: SeedUser['follows'][number], when: Date): Change {
  const id = `${user}-${follow.seriesID}`
  return {kind: 'favorite', key: id, value: {id, user, ...follow, createdAt: when.toISOString(), updatedAt: when.toISOString()}}
}

/**
 * The key uses the episode's own id. The historyEpisodeID comes from the catalogue and may differ;
 * an episode that is not in the catalogue gets its own id there as well.
 */
export function historyChange(user: string, entry: SeedUser['history'][number], when: Date): Change {
  const id = `${user}-${entry.episodeID}`
  const historyEpisodeID = catalogue.episodes.get(entry.episodeID)?.historyEpisodeId ?? entry.episodeID
  return {kind: 'history', key: id, value: {id, user, ...entry, historyEpisodeID, saved: false, updatedAt: when.toISOString()}}
}
