/*
 * Validates the GraphQL documents exported by the data modules against the backend's schema, then
 * runs the queries and mutations among them as a free and as a plus user. The texts are collected
 * while the module loads, because `describe.each` needs its list before any hook runs. For a run,
 * the user's id, common defaults and the entry from `variablesFor` are merged into one set of
 * variables. An operation fails if it returns errors or a null top-level field.
 */
import {readFileSync} from 'node:fs'
import {buildSchema, parse, validate} from 'graphql'
import {afterAll, beforeAll, describe, expect, it} from 'vitest'
import * as cars from '../../src/data/graphql/documents/cars.ts'
import * as content from '../../src/data/graphql/documents/content.ts'
import * as discovery from '../../src/data/graphql/documents/discovery.ts'
import * as history from '../../src/data/graphql/documents/history.ts'
import * as mutations from '../../src/data/graphql/documents/mutations.ts'
import * as screens from '../../src/data/graphql/documents/screens.ts'
import * as shows from '../../src/data/graphql/documents/shows.ts'
import * as listener from '../../src/data/graphql/documents/user.ts'
import {Backend, FREE, PLUS} from './support.ts'

const schema = buildSchema(readFileSync(new URL('../schema.graphql', import.meta.url), 'utf8'))
/**
 * Texts that do not start with an operation, such as fragments, give an empty array and drop out.
 * `query GetEpisode(…)` becomes kind `query` and name `GetEpisode`. If two modules export the same
 * name, the spread keeps only the later one.
 */
const documents = Object.values({...cars, ...content, ...discovery, ...history, ...listener, ...screens, ...mutations, ...shows}).flatMap(text => {
  const [, kind, name] = /^\s*(query|mutation|subscription)\s+(\w+)/.exec(text) ?? []
  return kind && name ? [{kind, name, text}] : []
})

const backend = new Backend()
beforeAll(() => backend.start())
afterAll(() => backend.end())

describe.each(documents)('$name', ({text}) => {
  // `validate` returns the list of violations, so an empty array means valid, while a syntax error
  // already throws in `parse`.
  it('is valid against the schema', () => expect(validate(schema, parse(text))).toEqual([]))
})

/** The variables of each operation, for a user who follows 1001 but not 1010. */
function variablesFor(user: string, providerToken: string): Record<string, object> {
  // The entries for creating and updating share this id, made of user and series, so they address
  // the same record.
  const follow = {id: `${user}-1010`, seriesID: '1010', status: 'active', user}
  const identity = {provider: 'SignInWithApple', token: providerToken, federatedIdToken: providerToken}
  return {
    GetEpisode: {id: '1006002:1'},
    GetEpisodeForDownload: {id: '1006002:1'},
    FetchSingleSeries: {id: '1001'},
    FetchSingleSeriesOrderAndImages: {id: '1001'},
    GetFavorite: {id: `${user}-1001`},
    GetDiscoveryScreen: {id: '3001'},
    NewReleaseQuery: {type: 'free', status: 'active', date: '2000-01-01T00:00:00.000Z'},
    SeriesGenresByGenre: {seriesID: null},
    LookUpUser: {email: 'free@example.com'},
    FederatedTokenSignIn: {...identity, delayAccountCreation: true},
    SetListeningHistories: {input: {items: [{id: `${user}-1001001`, episodeID: '1001001', seriesID: '1001', percentageCompleted: 12.3456}]}},
    LinkFederatedIdentity: identity,
    DeleteFederatedIdentity: {input: {id: `${user}-SignInWithApple`}},
    CreateFavorite: {input: follow},
    UpdateFavorite: {input: {...follow, status: 'inactive'}},
    CreateNewEpisodeAlert: {input: {...follow, platform: 'android'}},
    UpdateNewEpisodeAlert: {input: {...follow, platform: 'android', status: 'inactive'}},
    UpdateAccountSetting: {input: {id: user, playbackContinuous: false}},
    CreateAccountDeletionRequest: {input: {user, source: 'android'}},
  }
}
/**
 * Passed to every operation, whether it declares them or not, since GraphQL execution reads only
 * declared variables.
 */
const defaults = {
  type: 'home',
  slug: 'the-long-ferry',
  seriesID: '1001',
  seasonID: '1001-1',
  curatedMixID: '2001',
  genreID: 'fiction,comedy',
  includeSelectedSeason: false,
}

it.each([
  ['free', 'free@example.com', FREE],
  ['plus', 'plus@example.com', PLUS],
])('every operation returns data for the %s user', async (_, email, user) => {
  const {IdToken} = await backend.signIn(email)
  const guest = await backend.guest()
  const {token} = await (await backend.send('/test/provider-token', {body: {provider: 'SignInWithApple', email: `apple-${email}`}})).json()
  const variables = variablesFor(user, token)
  const failures: unknown[] = []
  // Runs one operation at a time, because the mutations change the user that the other operations
  // read. Subscriptions are only validated above.
  for (const {kind, name, text} of documents.filter(document => document.kind !== 'subscription')) {
    const isForGuests = name === 'LookUpUser' || name === 'FederatedTokenSignIn'
    // Later spreads win: `GetEpisode` replaces the user's id with `1006002:1`, and
    // `SeriesGenresByGenre` replaces the default `seriesID` with null. An operation without an
    // entry in `variables` keeps the defaults.
    const {data, errors} = await backend.graphql(text, {id: user, user, ...defaults, ...variables[name]}, isForGuests ? guest : IdToken)
    // Only top-level fields are checked for null; a null deeper in the data passes. Collecting the
    // failures lets one run report them together.
    if (errors || Object.values(data ?? {}).includes(null)) failures.push({kind, name, errors, data})
  }
  expect(failures, 'add the variables that a new operation needs to `variablesFor`').toEqual([])
})
