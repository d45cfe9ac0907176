import {useEffect, useMemo, useState} from 'react'
import {SHORT_ABSENCE_MS, useRefetchOnReturn} from '#/core/hooks/useRefetchOnReturn'
import {error, errorText, trace} from '#/core/logger/logger'
import {COMPLETE_PERCENTAGE, choosePlace, getEpisodeBookmark, type Place} from '#/data/content/progress'
import type {Episode, ListeningHistory, ModelConnection} from '#/data/content/records'
import {getListeningHistoryForSeries} from '#/data/graphql/documents/history'
import {useLiveQuery} from '#/data/graphql/useLiveQuery'
import {useUserId} from '#/data/session/currentUser'
import {useAppSelector} from '#/data/store/hooks'
import type {EpisodesById} from '#/data/store/slices/episodeList'
import {roundProgress} from '#/playback/player/calculations'

/** Percentages (0 to 100) by episode id. */
export type ProgressById = Readonly<Record<string, number>>
/** The same with timestamps. */
export type PlacesById = Readonly<Record<string, Place>>

/** Progress by episode from the server's entries, oldest first. Entries of an episode's replaced version are only a fallback. */
export function readHistory(entries: readonly ListeningHistory[]): PlacesById {
  const progress: Record<string, Place> = {}
  for (const {episode, oldEpisodes, percentageCompleted, updatedAt} of entries) {
    const id = episode?.id ?? oldEpisodes?.items?.[0]?.id
    if (id && (episode?.id || !progress[id]?.percentageCompleted)) progress[id] = {percentageCompleted, updatedAt}
  }
  return progress
}

const getPlaces = (episodes: readonly Episode[]): PlacesById => Object.fromEntries(episodes.map(episode => [episode.id, getEpisodeBookmark(episode) ?? {}]))

/** The progress that the player has saved since the app started. */
export const getLocalProgress = (episodes: EpisodesById): PlacesById => getPlaces(Object.values(episodes))

type ProgressSources = {
  /** The progress from the server. */
  cloud: PlacesById
  local: PlacesById
  /** Episodes with their own progress, as in playlists, whose episodes come from several shows. */
  episodes?: readonly Episode[]
}

/** Picks the latest progress of each episode, as the user may have continued on another device. */
export function getNewestProgress({cloud, local, episodes = []}: ProgressSources): ProgressById {
  const own = getPlaces(episodes)
  const newest = (id: string) => roundProgress(choosePlace({here: local[id], record: own[id], server: cloud[id]})?.percentageCompleted ?? 0)
  return Object.fromEntries(Object.keys({...cloud, ...own, ...local}).map(id => [id, newest(id)]))
}

export const getCompletedEpisodeIds = (progress: ProgressById): ReadonlySet<string> =>
  new Set(Object.keys(progress).filter(id => (progress[id] ?? 0) >= COMPLETE_PERCENTAGE))

const TIMEOUT_MS = 3000

/** The user's progress in a show from the server; undefined while it loads. After a timeout or an error, falls back to Continue Listening. */
export function useListeningHistoryCloud({seriesID}: {seriesID?: string}): PlacesById | undefined {
  const user = useUserId()
  const {data, failures, refetch} = useLiveQuery<{listeningHistoryByUserAndSeries?: ModelConnection<ListeningHistory> | null}>(getListeningHistoryForSeries, {
    variables: {seriesID, user},
    skip: !seriesID || !user,
    onCompleted: ({listeningHistoryByUserAndSeries: history}) => trace(`Show::fetchListeningHistory - success: ${history?.items?.length ?? 0}`),
    onError: failure => error('fetchListeningHistoryForSeries', {error: errorText(failure)}),
  })
  useRefetchOnReturn(refetch, SHORT_ABSENCE_MS)
  const unfinished = useAppSelector(state => state.listeningHistory.continueListeningEpisodes)
  const [hasTimedOut, setHasTimedOut] = useState(false)
  useEffect(() => {
    if (!seriesID) return
    const timer = setTimeout(setHasTimedOut, TIMEOUT_MS, true)
    return () => clearTimeout(timer)
  }, [seriesID])
  const isMissing = hasTimedOut || failures > 0
  return useMemo(() => {
    if (data) return readHistory(data.listeningHistoryByUserAndSeries?.items ?? [])
    return isMissing ? getPlaces(unfinished) : undefined
  }, [data, isMissing, unfinished])
}
