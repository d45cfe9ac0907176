import {randomBytes, randomUUID, scrypt, timingSafeEqual} from 'node:crypto'
import {promisify} from 'node:util'
import type {SeedUser, UserStatistics} from '../seed/types.ts'
import type {Provider} from './access.ts'
import {catalogue} from './catalogue.ts'
import {settings} from './settings.ts'
import {type Change, store} from './store.ts'

// The listeners' records. Those that belong to one listener begin their key with the user id.

export type Account = {
  id: string
  email: string
  name: string
  attributes: SeedUser['attributes']
  /** scrypt hash; null: signs in through a provider only. */
  password: string | null
  mustResetPassword: boolean
  deletion: 'deleting' | 'deleted' | null
  statistics: SeedUser['statistics']
  /** Life of new tokens. */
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
export type FederatedIdentity = Dated & {id: string; user: string; provider: Provider; externalID: string; usedForSignUp: boolean}

/** Kinds of records that belong to one listener. */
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
/** By address or by user id, as the user pool takes both for a user name. */
export const accountNamed = (name: string) => accountOf(name) ?? accountByEmail(name)
export const identitiesOf = (user: string) => store.list<FederatedIdentity>('identity', `${user}-`)
export const identityOf = (provider: Provider, externalID: string) =>
  store.list<FederatedIdentity>('identity').find(identity => identity.provider === provider && identity.externalID === externalID)

const NOTHING_HEARD: UserStatistics = {
  year: null,
  totalMinutesListened: 0,
  totalEpisodesCompleted: 0,
  mostActiveListeningTimeOfDay: null,
  mostListenedGenre: null,
  firstShowID: null,
  topShowIDs: [],
}

/** The year in review that both GraphQL and REST tell. */
export function statisticsOf(user: string | null, year?: string | null): UserStatistics | undefined {
  const known = accountOf(user ?? '')?.statistics
  const statistics = known && {...NOTHING_HEARD, ...known}
  return statistics && (!year || !statistics.year || String(statistics.year) === year) ? statistics : undefined
}

export const isEmail = (text: string) => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text)

const derive = promisify<string, Buffer, number, Buffer>(scrypt)

export async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(16)
  return `${salt.toString('base64')}:${(await derive(password, salt, 32)).toString('base64')}`
}

/** Takes as long for an account without a password, so that the time tells nobody which addresses have one. */
export async function passwordMatches(password: string, hash: string | null | undefined): Promise<boolean> {
  const [salt = '', expected = ''] = (hash ?? ':').split(':')
  const actual = await derive(password, Buffer.from(salt, 'base64'), 32)
  const wanted = Buffer.from(expected, 'base64')
  return wanted.length === actual.length && timingSafeEqual(wanted, actual)
}

type NewUser = Pick<Account, 'email' | 'name' | 'password'> & {
  id?: string
  identity?: {provider: Provider; externalID: string}
  confirmedEmail?: boolean
}

/** Account, customer and settings come into being together. */
function firstRecords({id = randomUUID(), email, name, password, identity, confirmedEmail}: NewUser, when: Date) {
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

export function createUser(user: NewUser): Account {
  const now = new Date()
  const {account, customer, setting} = firstRecords(user, now)
  const {id} = account
  const {identity} = user
  // An address whose former account is deleted may be used again.
  const former = accountByEmail(account.email)
  store.write([
    ...(former ? removalOf(former.id) : []),
    {kind: 'account', key: id, value: account},
    {kind: 'customer', key: id, value: customer},
    {kind: 'setting', key: id, value: setting},
    ...(identity ? [identityChange(id, identity.provider, identity.externalID, true, now)] : []),
  ])
  return account
}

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

/** Told the whole record at every change; returns how to stop. */
export function onCustomerChange(listener: CustomerListener): () => void {
  customerListeners.add(listener)
  return () => customerListeners.delete(listener)
}

export function changeCustomer(user: string, changes: Partial<Customer>): void {
  const customer = store.get<Customer>('customer', user)
  if (!customer) return
  const changed = {...customer, ...changes, updatedAt: new Date().toISOString()}
  store.put('customer', user, changed)
  for (const listener of customerListeners) listener(changed)
}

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

let seedPassword: Promise<string> | undefined

/**
 * Writes the seed's listeners into a new database, all or none. Those of a former start keep all that they have, but the password is the
 * one that is set now: whoever opens the back end to a network chose it for that.
 */
export async function seedUsers(seed: SeedUser[]): Promise<void> {
  const seeded = seed.flatMap(({id}) => accountOf(id) ?? []).filter(account => account.password !== null)
  const isNew = store.list('account').length === 0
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
  const now = settings.seedNow.getTime()
  const since = new Date(now - 90 * 86_400_000)
  const {account, customer, setting} = firstRecords({...one, password, identity: password === null ? one.identities[0] : undefined}, since)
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

export function followChange(user: string, follow: SeedUser['follows'][number], when: Date): Change {
  const id = `${user}-${follow.seriesID}`
  return {kind: 'favorite', key: id, value: {id, user, ...follow, createdAt: when.toISOString(), updatedAt: when.toISOString()}}
}

export function historyChange(user: string, entry: SeedUser['history'][number], when: Date): Change {
  const id = `${user}-${entry.episodeID}`
  const historyEpisodeID = catalogue.episodes.get(entry.episodeID)?.historyEpisodeId ?? entry.episodeID
  return {kind: 'history', key: id, value: {id, user, ...entry, historyEpisodeID, saved: false, updatedAt: when.toISOString()}}
}
