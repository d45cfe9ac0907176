import {useEffect, useMemo, useState} from 'react'
import {error, errorText} from '#/core/logger/logger'
import {COMPLETE_PERCENTAGE, getEpisodeProgress} from '#/data/content/progress'
import type {ListeningHistory, ModelConnection} from '#/data/content/records'
import {getListeningHistoryForSeries} from '#/data/graphql/documents/history'
import {useLiveQuery} from '#/data/graphql/useLiveQuery'
import {useUserId} from '#/data/session/currentUser'
import type {EpisodesById} from '#/data/store/slices/episodeList'
import {roundProgress} from '#/playback/player/calculations'

/** Percentages, 0 to 100, by episode id. */
export type ProgressById = Readonly<Record<string, number>>

/** From the server's entries, the latest update last. An entry of a replaced episode only fills a gap. */
export function readHistory(entries: readonly ListeningHistory[]): ProgressById {
  const progress: Record<string, number> = {}
  for (const {episode, oldEpisodes, percentageCompleted} of entries) {
    const id = episode?.id ?? oldEpisodes?.items?.[0]?.id
    if (id && (episode?.id || !progress[id])) progress[id] = roundProgress(percentageCompleted ?? 0)
  }
  return progress
}

/** What the player has saved of the show since the application started. */
export const getLocalProgress = (episodes: EpisodesById, seriesID?: string): ProgressById =>
  Object.fromEntries(
    Object.values(episodes)
      .filter(episode => episode.seriesID === seriesID)
      .map(episode => [episode.id, roundProgress(getEpisodeProgress(episode))]),
  )

export const getCompletedEpisodeIds = (progress: ProgressById): ReadonlySet<string> =>
  new Set(Object.keys(progress).filter(id => (progress[id] ?? 0) >= COMPLETE_PERCENTAGE))

const UNKNOWN: ProgressById = {}
const PATIENCE_MS = 3000

/** The listener's progress in a show as the server knows it; undefined until it is here. Rows do not wait long for it. */
export function useListeningHistoryCloud({seriesID}: {seriesID?: string}): ProgressById | undefined {
  const user = useUserId()
  const {data, failures} = useLiveQuery<{listeningHistoryByUserAndSeries?: ModelConnection<ListeningHistory> | null}>(getListeningHistoryForSeries, {
    variables: {seriesID, user},
    fetchPolicy: 'cache-and-network',
    skip: !seriesID || !user,
    onError: failure => error('useListeningHistoryCloud', {error: errorText(failure)}),
  })
  const [isLate, setIsLate] = useState(false)
  useEffect(() => {
    const timer = setTimeout(setIsLate, PATIENCE_MS, true)
    return () => clearTimeout(timer)
  }, [])
  const isMissing = isLate || failures > 0
  return useMemo(() => {
    if (data) return readHistory(data.listeningHistoryByUserAndSeries?.items ?? [])
    return isMissing ? UNKNOWN : undefined
  }, [data, isMissing])
}
