import {useEffect, useMemo, useState} from 'react'
import {useRefetchOnReturn} from '#/core/hooks/useRefetchOnReturn'
import {error, errorText} from '#/core/logger/logger'
import {COMPLETE_PERCENTAGE, choosePlace, getEpisodeBookmark, type Place} from '#/data/content/progress'
import type {Episode, ListeningHistory, ModelConnection} from '#/data/content/records'
import {getListeningHistoryForSeries} from '#/data/graphql/documents/history'
import {useLiveQuery} from '#/data/graphql/useLiveQuery'
import {useUserId} from '#/data/session/currentUser'
import {useAppSelector} from '#/data/store/hooks'
import type {EpisodesById} from '#/data/store/slices/episodeList'
import {roundProgress} from '#/playback/player/calculations'

/** Percentages, 0 to 100, by episode id. */
export type ProgressById = Readonly<Record<string, number>>
/** The same with the moments that they are from. */
export type PlacesById = Readonly<Record<string, Place>>

/** From the server's entries, the latest update last. An entry of a replaced episode only fills a gap. */
export function readHistory(entries: readonly ListeningHistory[]): PlacesById {
  const progress: Record<string, Place> = {}
  for (const {episode, oldEpisodes, percentageCompleted, updatedAt} of entries) {
    const id = episode?.id ?? oldEpisodes?.items?.[0]?.id
    if (id && (episode?.id || !progress[id]?.percentageCompleted)) progress[id] = {percentageCompleted, updatedAt}
  }
  return progress
}

const getPlaces = (episodes: readonly Episode[]): PlacesById => Object.fromEntries(episodes.map(episode => [episode.id, getEpisodeBookmark(episode) ?? {}]))

/** What the player has saved since the application started. */
export const getLocalProgress = (episodes: EpisodesById): PlacesById => getPlaces(Object.values(episodes))

type Known = {
  /** The server's answer for the show. */
  cloud: PlacesById
  local: PlacesById
  /** Those of a playlist, which come from several shows, bring their own progress. */
  episodes?: readonly Episode[]
}

/** The listener may have gone on with an episode on another device since it was heard here. */
export function getNewestProgress({cloud, local, episodes = []}: Known): ProgressById {
  const own = getPlaces(episodes)
  const newest = (id: string) => roundProgress(choosePlace({here: local[id], record: own[id], server: cloud[id]})?.percentageCompleted ?? 0)
  return Object.fromEntries(Object.keys({...cloud, ...own, ...local}).map(id => [id, newest(id)]))
}

export const getCompletedEpisodeIds = (progress: ProgressById): ReadonlySet<string> =>
  new Set(Object.keys(progress).filter(id => (progress[id] ?? 0) >= COMPLETE_PERCENTAGE))

const PATIENCE_MS = 3000

/** The listener's progress in a show as the server knows it; undefined until it is here. Rows do not wait long: then Continue Listening has to do. */
export function useListeningHistoryCloud({seriesID}: {seriesID?: string}): PlacesById | undefined {
  const user = useUserId()
  const {data, failures, refetch} = useLiveQuery<{listeningHistoryByUserAndSeries?: ModelConnection<ListeningHistory> | null}>(getListeningHistoryForSeries, {
    variables: {seriesID, user},
    skip: !seriesID || !user,
    onError: failure => error('useListeningHistoryCloud', {error: errorText(failure)}),
  })
  useRefetchOnReturn(refetch)
  const unfinished = useAppSelector(state => state.listeningHistory.continueListeningEpisodes)
  const [isLate, setIsLate] = useState(false)
  useEffect(() => {
    if (!seriesID) return
    const timer = setTimeout(setIsLate, PATIENCE_MS, true)
    return () => clearTimeout(timer)
  }, [seriesID])
  const isMissing = isLate || failures > 0
  return useMemo(() => {
    if (data) return readHistory(data.listeningHistoryByUserAndSeries?.items ?? [])
    return isMissing ? getPlaces(unfinished) : undefined
  }, [data, isMissing, unfinished])
}
