/*
 * Answers GraphQL queries and mutations about one listener's favorites, listening history, alerts,
 * settings and statistics. Queries read the listener's entries from the store through `recordsOf`,
 * filter them, join them with the catalogue from `records()` and hand the result to `list` or
 * `page`. Mutations on favorites and alerts go through `create` and `update`, while history
 * entries are merged and written as a batch. The user ID comes from the context, and store keys
 * that begin with it tie an entry to its owner.
 */
import {randomUUID} from 'node:crypto'
import {GraphQLError} from 'graphql'
import {signToken} from '../access.ts'
import {type Episode, records, type Series, sortBy} from '../records.ts'
import {store} from '../store.ts'
import {
  type AccountSetting,
  type Customer,
  changeAccount,
  changeSetting,
  type Favorite,
  identitiesOf,
  type ListeningHistory,
  type NewEpisodeAlert,
  statisticsOf,
} from '../users.ts'
import type {Context, Resolvers} from './context.ts'
import {type Condition, type ListArguments, list, meets, page} from './lists.ts'

// The records of a single user. That is always the user of the token: `assertPermitted` has rejected arguments with another user's id.

const COMPLETE = 95
const PLAYBACK_TOKEN_LIFE = 86_400
const FAVORITES_PAGE = 20

type Input<T> = {input: T}
type HistoryArguments = ListArguments & {
  updatedAt?: Condition
  episodeID?: Condition
  seriesIDUpdatedAt?: Record<'eq' | 'beginsWith', Condition | null | undefined>
}

/**
 * Keys have to begin with the user ID and a dash. Without a user the result is empty, since the
 * template would otherwise search for the text "undefined-".
 */
const recordsOf = <T>(kind: string, {user}: Context) => (user ? store.list<T>(kind, `${user}-`) : [])
/**
 * Unfollowing leaves the record in the store with another status, so code that means followed
 * series has to go through this filter.
 */
const follows = (context: Context) => recordsOf<Favorite>('favorite', context).filter(favorite => favorite.status === 'active')
/**
 * Gives nothing for a series that has left the catalogue. Callers that build lists drop such gaps
 * with `flatMap` and `?? []`.
 */
const seriesOf = ({seriesID}: {seriesID: string}) => records().series.get(seriesID)
/**
 * ISO strings in UTC sort as text in the order of time, which the sorting and prefix conditions on
 * `updatedAt` depend on.
 */
const timestamp = () => new Date().toISOString()

/** The episode of an entry, or its replacement. */
const episodeOf = (entry: ListeningHistory) => records().episodes.get(entry.episodeID) ?? records().episodesByHistoryId.get(entry.historyEpisodeID)?.[0]

function history({updatedAt, episodeID, seriesIDUpdatedAt, ...args}: HistoryArguments, context: Context) {
  // The series ID has to match exactly in both forms; only the time is compared by prefix under
  // `beginsWith`. For example, {beginsWith: {seriesID: 's1', updatedAt: '2024-05'}} selects the
  // entries of s1 from May 2024. If both forms are given, the fields of `eq` win.
  const key = {...seriesIDUpdatedAt?.beginsWith, ...seriesIDUpdatedAt?.eq}
  const entries = recordsOf<ListeningHistory>('history', context).filter(
    entry =>
      meets(entry.updatedAt, updatedAt) &&
      meets(entry.episodeID, episodeID) &&
      meets(entry.seriesID, {eq: key.seriesID}) &&
      meets(entry.updatedAt, {[seriesIDUpdatedAt?.eq ? 'eq' : 'beginsWith']: key.updatedAt}),
  )
  return list(entries, 'updatedAt', args)
}

/** For follows and alerts. Fails when the record exists. */
function create<T extends object>(kind: string, {id, ...input}: {id: string} & T, {user}: Context) {
  if (store.get(kind, id)) throw new GraphQLError('The conditional request failed: the record exists already.')
  // The computed fields follow the spread, so the input can't set its own user or creation time.
  const record = {...input, id, user, createdAt: timestamp(), updatedAt: timestamp()}
  store.put(kind, id, record)
  return record
}

/**
 * Lookup and write happen without an `await` between them, so no other request can change the
 * record in the meantime.
 */
function update<T extends object>(kind: string, {id, ...input}: {id: string} & T) {
  const former = store.get<T>(kind, id)
  // The application detects this status code and then creates the record.
  if (!former) throw new GraphQLError('Request failed: no such record. Status Code: 400')
  // Nulls are removed before merging, so a null in the input keeps the stored value instead of
  // clearing it.
  const record = {...former, ...withoutNulls(input), id, updatedAt: timestamp()}
  store.put(kind, id, record)
  return record
}

/** Removes keys that are null or undefined. */
const withoutNulls = (input: object) => Object.fromEntries(Object.entries(input).filter(([, value]) => value != null))

export const userResolvers: Resolvers = {
  Query: {
    listeningHistoryByUser: (_, args: HistoryArguments, context) => history(args, context),
    listeningHistoryByUserAndEpisode: (_, args: HistoryArguments, context) => history(args, context),
    listeningHistoryByUserAndSeries: (_, args: HistoryArguments, context) => history(args, context),
    getContinueListeningCollectionData: (_, args: ListArguments, context) => {
      // Both bounds are exclusive: an entry at 94.99 percent is still offered, while one at 0 or
      // 95 is not.
      const entries = recordsOf<ListeningHistory>('history', context).filter(entry => entry.percentageCompleted > 0 && entry.percentageCompleted < COMPLETE)
      const episodes = sortBy(entries, 'updatedAt', true).flatMap(entry => episodeOf(entry) ?? [])
      // An old entry and a newer one can lead to the same episode. The set keeps the first
      // occurrence, so the sorted order survives.
      return page([...new Set(episodes)], args)
    },
    getNewEpisodesFromMyShowsCollectionData: (_, args: ListArguments, context) => {
      const episodes = follows(context).flatMap(({seriesID}) => records().episodesOfSeries.get(seriesID) ?? [])
      // The filter and direction come after the caller's arguments and override them.
      return list(episodes, 'releaseDate', {...args, filter: {episodeType: {eq: 'full'}}, sortDirection: 'DESC'})
    },
    favoritesByUser: (_, {status, ...args}: ListArguments & {status?: Condition}, context) =>
      list(
        recordsOf<Favorite>('favorite', context).filter(favorite => meets(favorite.status, status)),
        'status',
        args,
      ),
    getFavorite: (_, {id}: {id: string}) => store.get<Favorite>('favorite', id),
    getUserFavoriteSeries: (_, {limit, page: number}: {limit?: number; page?: number}, context) => {
      // A limit of zero or less becomes 1, which also keeps the division for `total_pages` from
      // dividing by zero.
      const size = Math.max(limit ?? FAVORITES_PAGE, 1)
      const current = Math.max(number ?? 1, 1)
      const series = sortBy(follows(context), 'seriesID').flatMap(favorite => seriesOf(favorite) ?? [])
      // Pages count from 1: page 2 with size 20 takes the series at indexes 20 to 39, and a page
      // past the end is empty. Each series gets its image of width 1400, or else its last one.
      const items = series
        .slice((current - 1) * size, current * size)
        .map(one => ({...one, image: one.images.find(image => image.width === 1400) ?? one.images.at(-1)}))
      return {items, page: current, page_size: size, total_pages: Math.ceil(series.length / size)}
    },
    getCustomer: (_, {id}: {id: string}) => store.get<Customer>('customer', id),
    getAccountSetting: (_, {id}: {id: string}) => store.get<AccountSetting>('setting', id),
    getFederatedIdentitiesByUser: (_, __, {user}) => page(identitiesOf(user ?? ''), {}),
    getEpisodePlaybackToken: (_, __, {user}) => ({token: signToken({sub: user, token_use: 'playback'}, PLAYBACK_TOKEN_LIFE)}),
    getListenerStats: (_, {year}: {year?: string}, {user}) => {
      const statistics = statisticsOf(user, year)
      if (!statistics) return {eoy: null}
      // The show IDs are taken out of the totals, and the series they refer to are returned in
      // their place.
      const {firstShowID, topShowIDs, ...totals} = statistics
      return {eoy: {...totals, firstShow: records().series.get(firstShowID ?? ''), mostListenedToShow: records().series.get(topShowIDs[0] ?? '')}}
    },
  },
  Series: {
    favorites: (series: Series, {userStatus, ...args}: ListArguments & {userStatus?: {eq?: {status?: string}}}, context) => {
      // The key joins user and series, so there is at most one favorite per series and the page
      // holds one item or none.
      const favorite = context.user ? store.get<Favorite>('favorite', `${context.user}-${series.id}`) : undefined
      return page(favorite && meets(favorite.status, {eq: userStatus?.eq?.status}) ? [favorite] : [], args)
    },
  },
  Favorite: {series: seriesOf},
  ListeningHistory: {
    episode: (entry: ListeningHistory) => records().episodes.get(entry.episodeID),
    oldEpisodes: (entry: ListeningHistory) => {
      // Complements `episode`: the episodes found by history ID are returned only if the entry's
      // own episode is no longer in the catalogue.
      const replaced = !records().episodes.has(entry.episodeID)
      return page<Episode>(replaced ? (records().episodesByHistoryId.get(entry.historyEpisodeID) ?? []) : [], {})
    },
  },
  Mutation: {
    setListeningHistories: (
      _,
      {input}: Input<{items: (Partial<ListeningHistory> & {id: string; episodeID: string; percentageCompleted: number})[]}>,
      context,
    ) => {
      // Later spreads win: the default, then the stored entry, then the input, then the computed
      // fields. A partial item thus keeps its stored values. Percentages are rounded to two
      // decimals, so 33.3333 becomes 33.33. Items are merged before anything is written, so two
      // items with the same ID don't see each other's values.
      const items = input.items.map(item => ({
        saved: false,
        ...store.get<ListeningHistory>('history', item.id),
        ...item,
        user: context.user,
        historyEpisodeID: item.historyEpisodeID ?? records().episodes.get(item.episodeID)?.historyEpisodeId ?? item.episodeID,
        percentageCompleted: Math.round(item.percentageCompleted * 100) / 100,
        updatedAt: timestamp(),
      }))
      store.write(items.map(value => ({kind: 'history', key: value.id, value})))
      // Clears the history held in the context, so that resolvers running later in this request
      // don't use entries from before the write.
      context.history = undefined
      return page(items, {})
    },
    createFavorite: (_, {input}: Input<Favorite>, context) => create('favorite', input, context),
    updateFavorite: (_, {input}: Input<Favorite>) => update('favorite', input),
    createNewEpisodeAlert: (_, {input}: Input<NewEpisodeAlert>, context) => create('alert', input, context),
    updateNewEpisodeAlert: (_, {input}: Input<NewEpisodeAlert>) => update('alert', input),
    updateAccountSetting: (_, {input: {id, ...changes}}: Input<AccountSetting>) => changeSetting(id, withoutNulls(changes)),
    // Only marks the account. The user pool then refuses sign-in and token refresh for it. The
    // returned ID is random and isn't kept here.
    createAccountDeletionRequest: (_, __, {user}) => {
      changeAccount(user ?? '', {deletion: 'deleting'})
      return {id: randomUUID()}
    },
  },
}
