import {trace} from '#/core/logger/logger'
import {sortByKeyDescending} from '#/data/content/episodeLists'
import type {DownloadedEpisodeItem} from '#/data/content/records'

/** What the library lists of the downloads, the latest first. Kids see only what is made for them. */
export function getDownloadRows(downloadedEpisodes: readonly DownloadedEpisodeItem[], isForKids: boolean): DownloadedEpisodeItem[] {
  const listed = downloadedEpisodes.filter(({isSoftDelete, episodeData}) => !isSoftDelete && (!isForKids || episodeData.episode.series?.childFriendly))
  return sortByKeyDescending(listed, ({episodeData}) => {
    if (!episodeData.downloadTime) trace(`A download without a time: ${episodeData.episode.id}`)
    return episodeData.downloadTime ?? 0
  })
}
