import {error, errorText, warn} from '#/core/logger/logger'
import {ATTRIBUTES, EVENTS} from '#/data/analytics/events'
import {setAnalyticsUserAttributes} from '#/data/analytics/identity'
import type {QueryIdType} from '#/data/analytics/origin'
import {type EventProperties, trackEvent} from '#/data/analytics/track'
import type {Episode, Favorite, Series} from '#/data/content/records'
import {graphqlClient} from '#/data/graphql/client'
import {createFavorite, updateFavorite} from '#/data/graphql/documents/mutations'
import {favoritesByUserShowTitles, favoritesWithNewEpisodes} from '#/data/graphql/documents/user'
import {showNotice} from '#/data/modal/notices'
import {getUserId, watchSignOut} from '#/data/session/currentUser'
import {moduleState, onSignOut} from '#/data/session/signOutHooks'
import type {AppThunk} from '#/data/store/rootReducer'
import {type FavoriteShows, setFavorites} from '#/data/store/slices/favoritesList'
import {showToast} from '#/design/toasts/showToast'
import {runExclusive, runLatest} from '#/platform/async/runExclusive'
import {hasPassed} from '#/platform/clock/clock'
import {notifications} from '#/platform/notifications/notifications'
import {
  FAVORITE_STATUS_ACTIVE,
  FAVORITE_STATUS_INACTIVE,
  type FavoriteStatus,
  type FavoritesResponse,
  getFavoriteId,
  handleFavoriteShows,
  withFavorite,
} from './favorites'
import {alertMutexOf, isMissingRecord, saveNewEpisodeAlert} from './newEpisodeAlerts'

/** Page size of the followed shows. */
const LIMIT = 100

// ---- Following and unfollowing

export type FavoriteChange = {
  seriesID: string
  /** The show, if it is loaded already, so that My Shows can list it before the server responds. */
  series?: Series
  trackEventProps?: EventProperties
  includeQueryID?: QueryIdType
}
type FavoriteInput = {id: string; seriesID: string; status: FavoriteStatus; user: string}

/** The server's record of each show with a pending mutation. The store holds the optimistic update, and is rolled back to this one on failure. */
const rollbackRecords = moduleState('user', () => new Map<string, Favorite>())

const STALE_RESPONSE_MS = 30_000

/** Records that the server has just saved, with the time. They override stale responses, which were requested before that. */
const savedRecords = moduleState('user', () => new Map<string, {favorite: Favorite; at: number}>())

const getRecentlySaved = () => [...savedRecords.value.values()].flatMap(({favorite, at}) => (hasPassed(STALE_RESPONSE_MS, at) ? [] : favorite))

const mutexOf = (id: string) => `follow ${id}`

// After several quick presses, the last choice waits for the response to an earlier one. It cannot be sent without the session.
const awaitChanges = () =>
  runExclusive(
    [...rollbackRecords.value.keys()].flatMap(id => [mutexOf(id), alertMutexOf(id)]),
    async () => {},
  )
onSignOut({name: 'followed shows', save: awaitChanges})

const mutate = <Answer>(mutation: string, input: FavoriteInput) => graphqlClient.mutate<Answer>({mutation, variables: {input}})

/** Updates or creates the record. Returns the saved one, or undefined if that fails. */
async function send(input: FavoriteInput): Promise<Favorite | undefined> {
  try {
    return (await mutate<{updateFavorite: Favorite}>(updateFavorite, input)).data.updateFavorite
  } catch (failure) {
    if (!isMissingRecord(failure)) {
      warn('useFavoriteMutations -> updateOrCreateFavorite -> updateFavoriteMutation', {error: errorText(failure)})
      return
    }
  }
  try {
    return (await mutate<{createFavorite: Favorite}>(createFavorite, input)).data.createFavorite
  } catch (failure) {
    warn('useFavoriteMutations -> createFavoriteMutation', {error: errorText(failure)})
  }
}

/** Adds one record to the followed shows in the store, or removes it if it is inactive. */
const setFavorite =
  ({favorite}: {favorite?: Favorite | null}): AppThunk =>
  (dispatch, getState) => {
    if (favorite) dispatch(setFavorites(withFavorite(getState().favoritesList.favorites, favorite)))
  }

const updateOrCreateFavorite =
  ({seriesID, series, status}: Pick<FavoriteChange, 'seriesID' | 'series'> & {status: FavoriteStatus}): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const user = getUserId()
    if (!user) return
    const hasSignedOut = watchSignOut()
    const id = getFavoriteId({seriesID, user})
    if (!rollbackRecords.value.has(id))
      rollbackRecords.value.set(id, getState().favoritesList.favorites[seriesID] ?? {id, seriesID, status: FAVORITE_STATUS_INACTIVE})
    dispatch(setFavorite({favorite: {id, seriesID, series, status}}))

    if (getState().config.pn_service_enabled) void saveNewEpisodeAlert({seriesID, status})
    const isNewest = await runLatest(mutexOf(id), async () => {
      if (hasSignedOut()) return
      const favorite = await send({id, seriesID, status, user})
      if (!favorite || hasSignedOut()) return
      rollbackRecords.value.set(id, favorite)
      savedRecords.value.set(id, {favorite, at: Date.now()})
    })
    // After several quick presses, only the last one updates the store.
    if (!isNewest || hasSignedOut()) return
    const favorite = rollbackRecords.value.get(id)
    rollbackRecords.value.delete(id)
    dispatch(setFavorite({favorite}))
    if (favorite?.status !== status) showToast({type: 'error', text: 'Something went wrong.', key: 'follow'})
    await setFavoritesUserAttribute()
  }

/** Shows a notice if the system blocks our notifications of new episodes. */
const checkNotifcationsPermissions = (): AppThunk<Promise<void>> => async dispatch => {
  try {
    if ((await notifications.permission()) !== 'granted') dispatch(showNotice('notificationsBlocked'))
  } catch (failure) {
    error('useFavoriteMutations -> checkNotifcationsPermissions', {error: errorText(failure)})
  }
}

export const addFavorite =
  ({seriesID, series, trackEventProps, includeQueryID}: FavoriteChange): AppThunk<Promise<void>> =>
  async dispatch => {
    try {
      await Promise.all([dispatch(updateOrCreateFavorite({seriesID, series, status: FAVORITE_STATUS_ACTIVE})), dispatch(checkNotifcationsPermissions())])
      trackEvent(EVENTS.FAVORITE_FAVORITE, trackEventProps, includeQueryID)
    } catch (failure) {
      error('useFavoriteMutations -> addFavorite', {error: errorText(failure)})
    }
  }

export const deleteFavorite =
  ({seriesID, trackEventProps, includeQueryID}: FavoriteChange): AppThunk<Promise<void>> =>
  async dispatch => {
    try {
      await dispatch(updateOrCreateFavorite({seriesID, status: FAVORITE_STATUS_INACTIVE}))
      trackEvent(EVENTS.FAVORITE_UNFAVORITE, trackEventProps, includeQueryID)
    } catch (failure) {
      error('useFavoriteMutations -> deleteFavorite', {error: errorText(failure)})
    }
  }

// ---- Responses

/** Stores a fetched record. While a mutation is pending, the optimistic update stays, and the record is only kept for a rollback. */
export const receiveFavorite =
  (favorite?: Favorite | null): AppThunk =>
  dispatch => {
    if (!favorite || getRecentlySaved().some(({id}) => id === favorite.id)) return
    if (rollbackRecords.value.has(favorite.id)) rollbackRecords.value.set(favorite.id, favorite)
    else dispatch(setFavorite({favorite}))
  }

/** Replaces the list of followed shows, except for shows with a pending mutation. */
export const receiveFavorites =
  (favorites: FavoriteShows): AppThunk =>
  (dispatch, getState) => {
    const shown = getState().favoritesList.favorites
    const known = getRecentlySaved().reduce(withFavorite, favorites)
    let next = known
    for (const [id, {seriesID}] of rollbackRecords.value) {
      if (!seriesID) continue
      const inactive: Favorite = {id, seriesID, status: FAVORITE_STATUS_INACTIVE}
      rollbackRecords.value.set(id, known[seriesID] ?? inactive)
      next = withFavorite(next, shown[seriesID] ?? inactive)
    }
    dispatch(setFavorites(next))
  }

/** Sends the followed shows to analytics. */
async function setFavoritesUserAttribute(): Promise<void> {
  const user = getUserId()
  if (!user) return
  try {
    const variables = {user, status: {eq: FAVORITE_STATUS_ACTIVE}, limit: LIMIT}
    const {data} = await graphqlClient.query<FavoritesResponse>({query: favoritesByUserShowTitles, variables, fetchPolicy: 'network-only'})
    const items = (data.favoritesByUser?.items ?? []).filter(({series}) => series)
    await setAnalyticsUserAttributes([
      {key: ATTRIBUTES.FAVORITE_SHOWS, value: items.map(({series}) => series?.title)},
      {key: ATTRIBUTES.NOTIFICATION_NEW_EPISODE, value: items.map(({series}) => series?.id)},
    ])
  } catch (failure) {
    warn('setFavoritesUserAttribute', {error: errorText(failure)})
  }
}

/** The newest unfinished episode of each followed show. Null if the request fails. */
export async function fetchNewEpisodesFromMyShows(): Promise<Episode[] | null> {
  const user = getUserId()
  if (!user) return null
  try {
    const variables = {user, status: {eq: FAVORITE_STATUS_ACTIVE}, limit: LIMIT}
    const {data} = await graphqlClient.query<FavoritesResponse>({query: favoritesWithNewEpisodes, variables, fetchPolicy: 'network-only'})
    return handleFavoriteShows(data.favoritesByUser?.items)
  } catch (failure) {
    warn('fetchNewEpisodesFromMyShows', {error: errorText(failure)})
    return null
  }
}
