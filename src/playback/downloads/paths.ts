import {DOWNLOADS_ASYNC_STORAGE_VERSION} from '#/core/env'
import {trace, warn} from '#/core/logger/logger'
import {DOWNLOADS_PREFIX_KEY, keyOf} from '#/core/storage/keys'
import {files} from '#/platform/files/files'

// Each user has their own folders. The record and the engine's media are shared by all users of the device.

/** Removes characters that are not allowed in the name of a folder or a record. */
export const cleanString = (text: string): string => text.replace(/[^a-zA-Z0-9\-()!*@]/g, '')

export const getVersionPath = () => `${files.documentsDir}/${DOWNLOADS_ASYNC_STORAGE_VERSION}`
export const getEpisodesPath = (userId: string) => `${getVersionPath()}/${userId}/episodes`

/** For logs: the path without the folder that is named after the user. */
export const getLoggedPath = (path: string) => path.slice(path.lastIndexOf('/episodes/') + 1)

export const getMetadataKey = (episodeId: string) => keyOf(DOWNLOADS_PREFIX_KEY, cleanString(episodeId))

const SERIES_IMAGE = 'seriesImage.png'
const SERIES_SMALL_IMAGE = 'seriesSmallImage.png'
// Older downloads have their media next to the artwork. They are still read, but no longer created.
const AUDIO = 'audio.mp3'
const AUDIO_PLUS = 'audioPlus.mp3'

export type DownloadPaths = ReturnType<typeof paths>
export function paths({userId, episodeId}: {userId: string; episodeId: string}) {
  const episodePath = `${getEpisodesPath(userId)}/${cleanString(episodeId)}`
  return {
    episodePath,
    audioPath: `${episodePath}/${AUDIO}`,
    audioPlusPath: `${episodePath}/${AUDIO_PLUS}`,
    seriesImagePath: `${episodePath}/${SERIES_IMAGE}`,
    seriesSmallImagePath: `${episodePath}/${SERIES_SMALL_IMAGE}`,
    metadataKey: getMetadataKey(episodeId),
  }
}

/** Returns null for an empty name, since the path would then be the folder of all episodes or all users. */
export function findPaths(caller: string, {userId, episodeId}: {userId?: string | null; episodeId: string}): DownloadPaths | null {
  if (!userId) trace('No userId was passed into paths')
  else if (!cleanString(episodeId)) warn(`${caller}: the episode id names no folder`, {episodeId})
  else return paths({userId, episodeId})
  return null
}
