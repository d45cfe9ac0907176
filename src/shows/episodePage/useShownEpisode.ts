import {useMemo} from 'react'
import {useEpisode} from '#/data/api/episodes'
import {choosePlace, getEpisodeBookmark, getHistoryID, withHistory} from '#/data/content/progress'
import {useAsyncData} from '#/data/hooks/useAsyncData'
import type {EpisodeRouteParams} from '#/data/screens'
import {useUserId} from '#/data/session/currentUser'
import {useAppSelector} from '#/data/store/hooks'
import {getLocalListeningHistory} from '#/playback/player/progress/historyQueue'

/**
 * The episode of the page: from the route parameters, the server or a download. Its `listeningHistory` has the user's latest progress from all
 * sources.
 */
export function useShownEpisode({episode: fromRoute, episodeID}: EpisodeRouteParams) {
  const user = useUserId()
  const {episode: fetched, loading, retry} = useEpisode({episodeID: episodeID ?? fromRoute?.id})
  const stored = useAppSelector(
    ({downloads}) => downloads.downloadedEpisodes.find(({episodeData}) => episodeData.episode.id === (fromRoute?.id ?? episodeID))?.episodeData.episode,
  )
  const record = fromRoute ?? fetched ?? stored
  const id = record?.id ?? ''
  const localEpisode = useAppSelector(state => state.episodeList.episodes[id])
  const {data} = useAsyncData(useMemo(() => (id ? async () => ({waiting: await getLocalListeningHistory(id)}) : null), [id]))

  const episode = useMemo(() => {
    const [here, own, server] = [localEpisode, record, fetched].map(getEpisodeBookmark)
    const place = choosePlace({here, waiting: data?.waiting, record: own, server})
    if (!record || !place) return record
    const {percentageCompleted, updatedAt} = place
    return withHistory(record, {id: getHistoryID(user, id), percentageCompleted, updatedAt})
  }, [record, fetched, localEpisode, data, user, id])
  return {episode, isWaiting: !episode && loading, retry}
}
