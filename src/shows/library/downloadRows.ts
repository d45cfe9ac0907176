import {trace} from '#/core/logger/logger'
import {sortByKeyDescending} from '#/data/content/episodeLists'
import type {DownloadedEpisodeItem} from '#/data/content/records'

/** The downloads to list, newest first. Kids mode shows only child-friendly ones. */
export function getDownloadRows(downloadedEpisodes: readonly DownloadedEpisodeItem[], isForKids: boolean): DownloadedEpisodeItem[] {
  const listed = downloadedEpisodes.filter(({isSoftDelete, episodeData}) => !isSoftDelete && (!isForKids || episodeData.episode.series?.childFriendly))
  return sortByKeyDescending(listed, ({episodeData}) => {
    if (!episodeData.downloadTime) trace(`A download without a time: ${episodeData.episode.id}`)
    return episodeData.downloadTime ?? 0
  })
}
