import {errorText, trace, warn} from '#/core/logger/logger'
import {SET_LISTENING_HISTORY_TIMEOUT, timeout} from '#/core/timeout'
import {getHistoryID} from '#/data/content/progress'
import type {Episode, ListenerStats, ListeningHistory, ModelConnection} from '#/data/content/records'
import {graphqlClient} from '#/data/graphql/client'
import {continueListeningCard, getListenerStats, listeningHistoryByUserAndEpisodeMinimal, listeningHistoryByUserMinimal} from '#/data/graphql/documents/history'
import {setListeningHistories} from '#/data/graphql/documents/mutations'
import {useLiveQuery} from '#/data/graphql/useLiveQuery'
import {getUserId, useUserId} from '#/data/session/currentUser'
import {logged, withFallback} from './failures'

type ListeningHistoryInput = {id: string; episodeID: string; historyEpisodeID?: string | null; seriesID: string; percentageCompleted: number}

type HistoryConnection = ModelConnection<ListeningHistory> | null

// ---- Saving progress

type Saved = {id: string; percentageCompleted: number}
type Histories = {histories?: {items: ListeningHistoryInput[]}; user?: string | null; signal?: AbortSignal}

async function setListeningHistory({histories = {items: []}, user, signal}: Histories): Promise<Saved[] | null | undefined> {
  if (!user) throw new Error('Called setListeningHistory with no userID, and getUserId() returned null')
  const {data} = await logged(
    'setListeningHistory',
    graphqlClient.mutate<{setListeningHistories?: ModelConnection<Saved> | null}>({
      mutation: setListeningHistories,
      variables: {input: histories},
      fetchPolicy: 'no-cache',
      signal,
    }),
  )
  return data.setListeningHistories?.items
}

type Progress = Partial<Omit<ListeningHistoryInput, 'id'>> & {
  /** Progress from the offline queue. If there is any, the fields of the single episode are ignored. */
  episodes?: Partial<ListeningHistoryInput>[]
}

const isValid = (entry: Partial<ListeningHistoryInput>): entry is ListeningHistoryInput =>
  Boolean(entry.id && entry.seriesID && entry.episodeID) && entry.percentageCompleted != null

/** Resolves once the server has stored the progress, or if there is nothing to store. Rejects otherwise: the caller then has to keep the progress. */
export async function saveListeningHistory({episodes = [], ...single}: Progress): Promise<void> {
  const user = getUserId()
  if (!user) throw new Error('saveListeningHistory:: no userID available')

  const {episodeID, historyEpisodeID, seriesID, percentageCompleted = -1} = single
  const isSingle = episodes.length === 0 && episodeID && seriesID && percentageCompleted >= 0
  const entries = isSingle ? [{id: getHistoryID(user, episodeID), episodeID, historyEpisodeID, seriesID, percentageCompleted}] : episodes
  const items = entries.filter(isValid)
  if (items.length === 0) return warn('saveListeningHistory:: no valid episodes')

  const request = new AbortController()
  const saved = await timeout({
    callback: setListeningHistory,
    callbackParameters: {user, histories: {items}, signal: request.signal},
    timeoutValue: SET_LISTENING_HISTORY_TIMEOUT,
    name: 'setListeningHistory',
  })
  if (!Array.isArray(saved) || saved.length === 0) {
    // Otherwise it could still arrive later and overwrite newer progress.
    request.abort()
    throw new Error(`saveListeningHistory:: no histories updated - sent ${items.length} histories`)
  }
  trace(`saveListeningHistory:: updated ${saved.length} histories`)
}

// ---- Reading progress

/** Returns null if there are none for this year. Rejects if the request fails, because the screen shows the error. */
export async function getListeningStatsByUser(year?: number | null): Promise<ListenerStats['eoy'] | null> {
  const user = getUserId()
  if (!user) return null
  const {data} = await logged(
    'getListeningStatsByUser',
    graphqlClient.query<{getListenerStats?: ListenerStats | null}>({
      query: getListenerStats,
      variables: {user, ...(year && {year: String(year)})},
      fetchPolicy: 'network-only',
    }),
  )
  return data.getListenerStats?.eoy ?? null
}

/** Newest first. Null if the request fails. */
export async function getListeningHistoryByEpisodeMinimal({episodeID}: {episodeID?: string | null}): Promise<ListeningHistory[] | null> {
  const user = getUserId()
  if (!user || !episodeID) return []
  return withFallback('getListeningHistoryByEpisode', null, () => queryHistoryOfEpisode(user, episodeID))
}

async function queryHistoryOfEpisode(user: string, episodeID: string): Promise<ListeningHistory[]> {
  const {data} = await graphqlClient.query<{listeningHistoryByUserAndEpisode?: HistoryConnection}>({
    query: listeningHistoryByUserAndEpisodeMinimal,
    variables: {episodeID: {eq: episodeID}, user},
    fetchPolicy: 'network-only',
  })
  return data.listeningHistoryByUserAndEpisode?.items ?? []
}

async function queryRecentHistory(variables: {limit: number; user: string; updatedAt?: {ge: string}}): Promise<ListeningHistory[]> {
  const {data} = await graphqlClient.query<{listeningHistoryByUser?: HistoryConnection}>({
    query: listeningHistoryByUserMinimal,
    variables: {sortDirection: 'DESC', ...variables},
    fetchPolicy: 'network-only',
  })
  if (!data.listeningHistoryByUser) throw new Error('The server answered without a list')
  return data.listeningHistoryByUser.items ?? []
}

/** What the user played last, newest first. Null if the request fails. */
export async function getRecentListeningHistoryMinimal({limit = 1}: {limit?: number} = {}): Promise<ListeningHistory[] | null> {
  const user = getUserId()
  return user ? withFallback('getRecentListeningHistory', null, () => queryRecentHistory({limit, user})) : []
}

/** Progress saved from any device since `updatedAt`, and that of these episodes whenever it was saved. Rejects if a request fails. */
export async function queryListeningHistorySince(updatedAt: string | null, episodeIDs: string[] = []): Promise<ListeningHistory[]> {
  const user = getUserId()
  if (!user) throw new Error('fetchListeningHistorySince: no userID available')
  const result = await timeout({
    callback: () =>
      Promise.all([
        updatedAt ? queryRecentHistory({limit: 10_000, user, updatedAt: {ge: updatedAt}}) : [],
        ...episodeIDs.map(episodeID => queryHistoryOfEpisode(user, episodeID)),
      ]),
    timeoutValue: SET_LISTENING_HISTORY_TIMEOUT,
    name: 'queryListeningHistorySince',
  })
  if (typeof result === 'string') throw new Error(`fetchListeningHistorySince: ${result}`)
  return result.flat()
}

type ContinueListeningHistory = ListeningHistory & {episode: Episode}

/** An episode that was replaced since is in `oldEpisodes`. */
const episodeOf = ({episode, oldEpisodes}: ListeningHistory): Episode | undefined => (episode?.id ? episode : oldEpisodes?.items?.[0])

/** The episode of the show that the user played last. */
export function useContinueListeningCard({seriesID, skip = false}: {seriesID?: string | null; skip?: boolean}): {
  history: ContinueListeningHistory | null
  loading: boolean
} {
  const user = useUserId()
  const {data, loading} = useLiveQuery<{listeningHistoryByUserAndSeries?: HistoryConnection}>(continueListeningCard, {
    variables: {seriesIDUpdatedAt: {beginsWith: {seriesID}}, limit: 1, sortDirection: 'DESC', user},
    skip: skip || !user || !seriesID,
    onError: failure => warn('useContinueListeningCard -> useQuery', {error: errorText(failure)}),
  })
  const entry = data?.listeningHistoryByUserAndSeries?.items?.find(item => episodeOf(item)?.id)
  const episode = entry && episodeOf(entry)
  return {history: episode ? {...entry, episode: {...episode}} : null, loading: loading && !data}
}
