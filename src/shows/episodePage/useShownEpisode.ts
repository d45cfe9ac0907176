import {useMemo} from 'react'
import {useEpisode} from '#/data/api/episodes'
import {choosePlace, getEpisodeBookmark, getHistoryID, withHistory} from '#/data/content/progress'
import {useAsyncData} from '#/data/hooks/useAsyncData'
import type {EpisodeParams} from '#/data/screens'
import {useUserId} from '#/data/session/currentUser'
import {useAppSelector} from '#/data/store/hooks'
import {getLocalListeningHistory} from '#/playback/player/progress/historyQueue'

/**
 * The page's episode: the one that was handed in, the server's, or the copy of a download. It carries the newest progress that is known of
 * the listener, wherever that stands.
 */
export function useShownEpisode({episode: handedIn, episodeID}: EpisodeParams) {
  const user = useUserId()
  const {episode: fetched, loading, retry} = useEpisode({episodeID: episodeID ?? handedIn?.id})
  const stored = useAppSelector(
    ({downloads}) => downloads.downloadedEpisodes.find(({episodeData}) => episodeData.episode.id === (handedIn?.id ?? episodeID))?.episodeData.episode,
  )
  const record = handedIn ?? fetched ?? stored
  const id = record?.id ?? ''
  const heardHere = useAppSelector(state => state.episodeList.episodes[id])
  const {answer} = useAsyncData(useMemo(() => (id ? async () => ({waiting: await getLocalListeningHistory(id)}) : null), [id]))

  const episode = useMemo(() => {
    const [here, own, server] = [heardHere, record, fetched].map(getEpisodeBookmark)
    const place = choosePlace({here, waiting: answer?.waiting, record: own, server})
    if (!record || !place) return record
    const {percentageCompleted, updatedAt} = place
    return withHistory(record, {id: getHistoryID(user, id), percentageCompleted, updatedAt})
  }, [record, fetched, heardHere, answer, user, id])
  return {episode, isWaiting: !episode && loading, retry}
}
