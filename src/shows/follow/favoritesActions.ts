import {error, errorText, warn} from '#/core/logger/logger'
import {ATTRIBUTES, EVENTS} from '#/data/analytics/events'
import {setAnalyticsUserAttributes} from '#/data/analytics/identity'
import type {QueryIdType} from '#/data/analytics/origin'
import {type EventProperties, trackEvent} from '#/data/analytics/track'
import type {Episode, Favorite, Series} from '#/data/content/records'
import {graphqlClient} from '#/data/graphql/client'
import {favoritesByUserShowTitles, favoritesWithNewEpisodes} from '#/data/graphql/documents/listener'
import {createFavorite, updateFavorite} from '#/data/graphql/documents/mutations'
import {showNotice} from '#/data/modal/notices'
import {getUserId, getUserIdSilently} from '#/data/session/currentUser'
import {moduleState} from '#/data/session/signOutHooks'
import type {AsyncAction} from '#/data/store/rootReducer'
import {type FavoriteShows, setFavorites} from '#/data/store/slices/favoritesList'
import {runLatest} from '#/platform/async/runExclusive'
import {hasPassed} from '#/platform/clock/clock'
import {notifications} from '#/platform/notifications/notifications'
import {
  FAVORITE_STATUS_ACTIVE,
  FAVORITE_STATUS_INACTIVE,
  type FavoriteStatus,
  type FavoritesAnswer,
  getFavoriteId,
  handleFavoriteShows,
  withFavorite,
} from './favorites'
import {isMissingRecord, saveNewEpisodeAlert} from './newEpisodeAlerts'

/** One page of followed shows. */
const LIMIT = 100

// ---- Following and unfollowing

export type FavoriteChange = {
  seriesID: string
  /** What is known of a show that is followed now: My Shows need not wait for the server's record of it. */
  series?: Series
  trackEventProps?: EventProperties
  includeQueryID?: QueryIdType
}
type FavoriteInput = {id: string; seriesID: string; status: FavoriteStatus; user: string}

/** What the server holds of each show whose follow is being written: the screen shows the listener's wish meanwhile. */
const held = moduleState('user', () => new Map<string, Favorite>())

const ON_ITS_WAY_MS = 30_000

/** What the server has taken, and when. An answer that was on its way by then does not know of it. */
const taken = moduleState('user', () => new Map<string, {favorite: Favorite; at: number}>())

const getTakenLately = () => [...taken.value.values()].flatMap(({favorite, at}) => (hasPassed(ON_ITS_WAY_MS, at) ? [] : favorite))

const mutate = <Answer>(mutation: string, input: FavoriteInput) => graphqlClient.mutate<Answer>({mutation, variables: {input}})

/** The server's record as it is now, or nothing after a failure. */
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

/** Puts one show's record into the list of followed shows, or takes the show out. */
const setFavorite =
  ({favorite}: {favorite?: Favorite | null}): AsyncAction<void> =>
  (dispatch, getState) => {
    if (favorite) dispatch(setFavorites(withFavorite(getState().favoritesList.favorites, favorite)))
  }

const updateOrCreateFavorite =
  ({seriesID, series, status}: Pick<FavoriteChange, 'seriesID' | 'series'> & {status: FavoriteStatus}): AsyncAction =>
  async (dispatch, getState) => {
    const user = getUserId()
    if (!user) return
    const id = getFavoriteId({seriesID, user})
    if (!held.value.has(id)) held.value.set(id, getState().favoritesList.favorites[seriesID] ?? {id, seriesID, status: FAVORITE_STATUS_INACTIVE})
    dispatch(setFavorite({favorite: {id, seriesID, series, status}}))

    if (getState().config.pn_service_enabled) void saveNewEpisodeAlert({seriesID, status})
    const isNewest = await runLatest(`follow ${id}`, async () => {
      const favorite = await send({id, seriesID, status, user})
      if (!favorite) return
      held.value.set(id, favorite)
      taken.value.set(id, {favorite, at: Date.now()})
    })
    // Of several presses the last one settles the show.
    if (!isNewest) return
    const favorite = held.value.get(id)
    held.value.delete(id)
    if (getUserIdSilently() !== user) return
    dispatch(setFavorite({favorite}))
    await setFavoritesUserAttribute()
  }

/** New episodes are announced only where the phone allows notifications. */
const checkNotificationPermission = (): AsyncAction => async dispatch => {
  try {
    if ((await notifications.permission()) !== 'granted') dispatch(showNotice('notificationsBlocked'))
  } catch (failure) {
    error('useFavoriteMutations -> checkNotificationPermission', {error: errorText(failure)})
  }
}

export const addFavorite =
  ({seriesID, series, trackEventProps, includeQueryID}: FavoriteChange): AsyncAction =>
  async dispatch => {
    try {
      await Promise.all([dispatch(updateOrCreateFavorite({seriesID, series, status: FAVORITE_STATUS_ACTIVE})), dispatch(checkNotificationPermission())])
      trackEvent(EVENTS.FAVORITE_FAVORITE, trackEventProps, includeQueryID)
    } catch (failure) {
      error('useFavoriteMutations -> addFavorite', {error: errorText(failure)})
    }
  }

export const deleteFavorite =
  ({seriesID, trackEventProps, includeQueryID}: FavoriteChange): AsyncAction =>
  async dispatch => {
    try {
      await dispatch(updateOrCreateFavorite({seriesID, status: FAVORITE_STATUS_INACTIVE}))
      trackEvent(EVENTS.FAVORITE_UNFAVORITE, trackEventProps, includeQueryID)
    } catch (failure) {
      error('useFavoriteMutations -> deleteFavorite', {error: errorText(failure)})
    }
  }

// ---- What the server answers

/** A show whose follow is being written keeps what the listener sees; the answer is what a refusal goes back to. */
export const receiveFavorite =
  (favorite?: Favorite | null): AsyncAction<void> =>
  dispatch => {
    if (!favorite || getTakenLately().some(({id}) => id === favorite.id)) return
    if (held.value.has(favorite.id)) held.value.set(favorite.id, favorite)
    else dispatch(setFavorite({favorite}))
  }

/** Replaces the list of followed shows, except for shows whose follow is being written. */
export const receiveFavorites =
  (favorites: FavoriteShows): AsyncAction<void> =>
  (dispatch, getState) => {
    const shown = getState().favoritesList.favorites
    const known = getTakenLately().reduce(withFavorite, favorites)
    let next = known
    for (const [id, {seriesID}] of held.value) {
      if (!seriesID) continue
      const inactive: Favorite = {id, seriesID, status: FAVORITE_STATUS_INACTIVE}
      held.value.set(id, known[seriesID] ?? inactive)
      next = withFavorite(next, shown[seriesID] ?? inactive)
    }
    dispatch(setFavorites(next))
  }

/** Tells analytics which shows the listener follows. After a failure it keeps what it knows. */
async function setFavoritesUserAttribute(): Promise<void> {
  const user = getUserId()
  if (!user) return
  try {
    const variables = {user, status: {eq: FAVORITE_STATUS_ACTIVE}, limit: LIMIT}
    const {data} = await graphqlClient.query<FavoritesAnswer>({query: favoritesByUserShowTitles, variables, fetchPolicy: 'network-only'})
    const items = (data.favoritesByUser?.items ?? []).filter(({series}) => series)
    await setAnalyticsUserAttributes([
      {key: ATTRIBUTES.FAVORITE_SHOWS, value: items.map(({series}) => series?.title)},
      {key: ATTRIBUTES.NOTIFICATION_NEW_EPISODE, value: items.map(({series}) => series?.id)},
    ])
  } catch (failure) {
    warn('setFavoritesUserAttribute', {error: errorText(failure)})
  }
}

/** The newest episode of each followed show unless it was heard; null when the server does not tell. */
export async function fetchNewEpisodesFromMyShows(): Promise<Episode[] | null> {
  const user = getUserId()
  if (!user) return null
  try {
    const variables = {user, status: {eq: FAVORITE_STATUS_ACTIVE}, limit: LIMIT}
    const {data} = await graphqlClient.query<FavoritesAnswer>({query: favoritesWithNewEpisodes, variables, fetchPolicy: 'network-only'})
    return handleFavoriteShows(data.favoritesByUser?.items)
  } catch (failure) {
    warn('fetchNewEpisodesFromMyShows', {error: errorText(failure)})
    return null
  }
}
