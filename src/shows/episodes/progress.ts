import {useCallback, useState} from 'react'
import {trace} from '#/core/logger/logger'
import {newestOnly} from '#/core/order/lateAnswers'
import {fetchListeningHistoryForSeries} from '#/data/api/series'
import {COMPLETE_PERCENTAGE, getEpisodeProgress} from '#/data/content/progress'
import type {ListeningHistory} from '#/data/content/records'
import {getUserId} from '#/data/session/currentUser'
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

/** The listener's progress in a show as the server knows it; `fetchListeningHistory` asks for it. */
export function useListeningHistoryCloud({seriesID}: {seriesID?: string}) {
  const [listeningHistoryCloud, setListeningHistoryCloud] = useState<ProgressById>()
  const [runs] = useState(newestOnly)

  const fetchListeningHistory = useCallback(async () => {
    const isNewest = runs.begin()
    const entries = await fetchListeningHistoryForSeries({variables: {seriesID, user: getUserId()}})
    if (!isNewest()) return
    setListeningHistoryCloud(readHistory(entries))
    trace(`Show::fetchListeningHistory - success: ${entries.length}`)
  }, [runs, seriesID])

  return {listeningHistoryCloud, fetchListeningHistory}
}
