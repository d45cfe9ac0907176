import {debug, error, errorText, info, trace, warn} from '#/core/logger/logger'
import {DELETING_DOWNLOADS, DOWNLOADS_PREFIX_KEY, getAllAsyncKeys} from '#/core/storage/keys'
import {getAllAsyncStorageKeys, getAsyncStorageItem, removeAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import {parse} from '#/core/values'
import {isEntryOf} from '#/data/content/progress'
import type {DownloadedEpisodeItem, DownloadMetadataRecord, ListeningHistory, PlayerEpisode} from '#/data/content/records'
import {getUserId} from '#/data/session/currentUser'
import {runExclusive} from '#/platform/async/runExclusive'
import {files} from '#/platform/files/files'
import {phone} from '#/platform/phone/phone'
import {stopArtwork} from './artwork'
import * as engine from './engine'
import {cleanString, findPaths, getEpisodesPath, getMetadataKey, getVersionPath, paths} from './paths'

// A download is a folder with artwork, a metadata record and the engine's media. `startDownload.ts` creates it.

/** Milliseconds between swiping a download away and deleting it. */
export const SOFT_DELETE_TIMEOUT = 3500

// ---- Records

// Records are changed under a mutex by key: an update during a deletion would otherwise write the record again.

/** Returns the stored record as a JSON string. */
export const getDownloadedEpisodeData = (episodeId: string): Promise<string | null> => getAsyncStorageItem<string>(getMetadataKey(episodeId), null, false)

/** Returns null for a damaged record, so that the others stay readable. */
async function readRecord(episodeId: string): Promise<DownloadMetadataRecord | null> {
  const text = await getDownloadedEpisodeData(episodeId)
  const record = text ? (parse(text, 'episodeData fileHelper::readDownloadedEpisodes') as Partial<DownloadMetadataRecord> | null) : null
  return record?.episode?.id ? (record as DownloadMetadataRecord) : null
}

type Updater = (record: DownloadMetadataRecord) => DownloadMetadataRecord | Promise<DownloadMetadataRecord>

/** A no-op for an episode that is not downloaded. */
export async function updateEpisodeData({id, updater}: {id: string; updater: Updater}): Promise<void> {
  if (!cleanString(id)) return warn('update episode data needs an episode or id, and an updater function', {id})
  await runExclusive(getMetadataKey(id), () => rewrite(id, updater))
}

/** Call only while holding the record's mutex. */
async function rewrite(episodeId: string, updater: Updater) {
  const text = await getDownloadedEpisodeData(episodeId)
  if (!text) return
  try {
    await setAsyncStorageItem(getMetadataKey(episodeId), await updater(JSON.parse(text)))
  } catch (failure) {
    error('updateEpisodeData failed', {error: errorText(failure)})
  }
}

// ---- The list

type Assets = Awaited<ReturnType<typeof engine.listAssets>>

/** Returns the details of the engine's media, or null if it cannot be played. */
async function describeAsset({episode, isBrimolaPlus}: DownloadMetadataRecord, assets: Assets): Promise<DownloadedEpisodeItem['downloadInfo'] | null> {
  // While the user's own copy is downloading, another user's copy must not be listed.
  if (await engine.isEpisodePending(episode.id)) return null
  const {contentType, filePath} = assets[engine.getFullAssetID(episode.id, true)] ?? assets[engine.getFullAssetID(episode.id)] ?? {}
  if (!contentType) return null
  if (contentType === engine.ASSET_TYPE.FILE_IDENTIFIER) return filePath ? {...(await files.stat(filePath)), contentType} : null
  if (contentType !== engine.ASSET_TYPE.SEGMENTED_ASSET_IDENTIFIER) return {contentType}
  return {size: (await engine.getAssetProperties(episode.id, isBrimolaPlus))?.size, contentType}
}

/** All users of the device share the record, but each has their own position in the episode. */
function filterHistory(record: DownloadMetadataRecord, isIncluded: (entry: ListeningHistory) => boolean): DownloadMetadataRecord {
  const {episode} = record
  if (!episode.listeningHistory) return record
  const items = episode.listeningHistory.items?.filter(isIncluded) ?? []
  return {...record, episode: {...episode, listeningHistory: {...episode.listeningHistory, items}}}
}

const withoutHistoryOf = (userId: string) => (record: DownloadMetadataRecord) => filterHistory(record, entry => !isEntryOf(entry, userId))

async function readItem(userId: string, folderName: string, assets: Assets): Promise<DownloadedEpisodeItem | null> {
  const record = await readRecord(folderName)
  if (!record) return null
  const episodeData = filterHistory(record, entry => isEntryOf(entry, userId))
  const {episodePath, ...filePaths} = paths({userId, episodeId: folderName})
  const stored = new Map((await files.list(episodePath)).map(({path, size}) => [path, {path, size}]))
  const media = stored.get(filePaths.audioPlusPath) ?? stored.get(filePaths.audioPath)
  const asset = episodeData.isPenthera ? await describeAsset(episodeData, assets) : null
  if (episodeData.isPenthera ? !asset : !media) return null

  const ifStored = (path: string) => (stored.has(path) ? path : undefined)
  return {
    episodeData,
    downloadInfo: media ?? asset ?? undefined,
    seriesImagePath: ifStored(filePaths.seriesImagePath),
    seriesSmallImagePath: ifStored(filePaths.seriesSmallImagePath),
    audioPath: ifStored(filePaths.audioPath),
    audioPlusPath: ifStored(filePaths.audioPlusPath),
  }
}

/** Returns the user's playable downloads. Empty on failure. */
export async function readDownloadedEpisodes(): Promise<DownloadedEpisodeItem[]> {
  try {
    const userId = getUserId()
    if (!userId || !(await files.exists(getEpisodesPath(userId)))) return []
    const [assets, folders] = await Promise.all([engine.listAssets(), files.list(getEpisodesPath(userId))])
    const read = folders.map(({name}) =>
      runExclusive(getMetadataKey(name), () => readItem(userId, name, assets)).catch(failure => {
        warn('Read downloads episode error: ', {error: errorText(failure)})
        return null
      }),
    )
    const items = (await Promise.all(read)).filter(item => item !== null)
    const counts = {
      pentheraAssets: Object.keys(assets).length,
      pentheraFilteredEpisodes: items.filter(({episodeData}) => episodeData.isPenthera).length,
      allDownloadedEpisodes: folders.length,
      allFilteredEpisodes: items.length,
    }
    trace(
      `PentheraAssets:${counts.pentheraAssets},FilteredPentheraEps:${counts.pentheraFilteredEpisodes},downloadedEp:${counts.allDownloadedEpisodes},filteredEps:${counts.allFilteredEpisodes}`,
    )
    if (counts.pentheraFilteredEpisodes > counts.pentheraAssets) {
      warn('There are more Penthera records than there are Penthera Assets returns from Engine', counts)
    }
    return items
  } catch (failure) {
    warn('readDownloadedEpisodes error: ', {error: errorText(failure)})
    return []
  }
}

/** Returns the records of all downloads that the user has started and not deleted, finished or not. Empty on failure. */
export async function readRecords(): Promise<DownloadMetadataRecord[]> {
  try {
    const userId = getUserId()
    const records = await Promise.all((userId ? await listFolders(getEpisodesPath(userId)) : []).map(readRecord))
    return records.filter(record => record !== null)
  } catch (failure) {
    warn('readRecords', {error: errorText(failure)})
    return []
  }
}

/** Converts a listed download to the player's type. */
export function getDownloadedEpisodeById(episodeId: string, downloadedEpisodes: readonly DownloadedEpisodeItem[]): PlayerEpisode | null {
  const item = downloadedEpisodes.find(({episodeData}) => episodeData.episode.id === episodeId)
  return item ? {...item.episodeData.episode, seriesSmallImage: item.seriesSmallImagePath} : null
}

// ---- Deleting

const listFolders = async (path: string) => ((await files.exists(path)) ? (await files.list(path)).map(({name}) => name) : [])

/** Returns the episode folders of all other users on the device. The record and media of episodes that they have too must be kept. */
async function listFoldersOfOthers(userId: string): Promise<Set<string>> {
  const others = (await listFolders(getVersionPath())).filter(name => name !== userId)
  return new Set((await Promise.all(others.map(other => listFolders(getEpisodesPath(other))))).flat())
}

type Deletion = {
  episodeId: string
  userId?: string | null
  /** The media will not arrive. A copy that the user already had is kept. */
  isUnfinished?: boolean
}

/** Deletes the user's download. */
export async function deleteEpisode({episodeId, userId = getUserId(), isUnfinished = false}: Deletion): Promise<void> {
  const folder = findPaths('deleteEpisode', {userId, episodeId})
  if (!userId || !folder) return
  await runExclusive(folder.metadataKey, async () => {
    try {
      const isShared = (await listFoldersOfOthers(userId)).has(cleanString(episodeId))
      if (isUnfinished && !isShared && (await engine.getAssetProperties(episodeId))) return
      // Deletes the media first: if the app closes now, the record and folder are still there to find the rest.
      await (isShared ? rewrite(episodeId, withoutHistoryOf(userId)) : deleteAssets(episodeId))
      await removeFolder(folder.episodePath)
      if (!isShared) await removeAsyncStorageItem(folder.metadataKey)
    } catch (failure) {
      warn('deleteEpisode::', {error: errorText(failure)})
    }
  })
}

/** Deletes downloads that have not finished, so that they don't appear again if another user downloads the same episode. */
export async function deleteUnfinished(): Promise<void> {
  const assets = await engine.listAssets()
  const unfinished = (await readRecords()).filter(({episode: {id}}) => !assets[engine.getFullAssetID(id)] && !assets[engine.getFullAssetID(id, true)])
  await Promise.all(unfinished.map(({episode}) => deleteEpisode({episodeId: episode.id})))
}

async function removeFolder(path: string) {
  await stopArtwork(path)
  await files.remove(path)
}

async function deleteAssets(episodeId: string) {
  trace(`deleteEpisode::Deleting Penthera Asset: ${episodeId}`)
  try {
    await engine.deleteByAssetID(episodeId)
  } catch (failure) {
    debug('deleteEpisode::deleteByAssetID threw an error', errorText(failure))
  }
}

/** Deletes all downloads of one user, and their history in episodes that other users have too. */
export async function deleteDownloadsOf(userId: string): Promise<void> {
  try {
    const own = await listFolders(getEpisodesPath(userId))
    const shared = await listFoldersOfOthers(userId)
    const removeHistory = (id: string) => updateEpisodeData({id, updater: withoutHistoryOf(userId)})
    await Promise.all(own.map(name => (shared.has(name) ? removeHistory(name) : deleteRecord(name))))
    await removeFolder(`${getVersionPath()}/${userId}`) // last, because it lists what there is to delete
  } catch (failure) {
    warn('deleteDownloadsOf', {error: errorText(failure)})
  }
}

const deleteRecord = (folderName: string) =>
  runExclusive(getMetadataKey(folderName), async () => {
    await deleteAssets((await readRecord(folderName))?.episode.id ?? folderName)
    await removeAsyncStorageItem(getMetadataKey(folderName))
  })

/** Deletes the downloads of all users on the device. A failed step does not stop the others. */
export async function deleteAllDownloads(): Promise<void> {
  await setAsyncStorageItem(DELETING_DOWNLOADS, true)
  await deleteRecords()
  try {
    await removeFolder(getVersionPath())
  } catch (failure) {
    warn('Delete all downloads unlinking folder error: ', {error: errorText(failure)})
  }
  trace('Deleting All Penthera Assets')
  try {
    trace(`delete all downloads result : ${await engine.deleteAllDownloads()}`)
  } catch (failure) {
    error('Error deleting all downloads', {error: errorText(failure)})
  }
  await deleteTemporaryFiles()
  await removeAsyncStorageItem(DELETING_DOWNLOADS)
}

/** Continues a deletion that was interrupted when the app closed. */
export async function finishDeletion(): Promise<void> {
  if (await getAsyncStorageItem(DELETING_DOWNLOADS, false)) await deleteAllDownloads()
}

async function deleteRecords() {
  const keys = await getAllAsyncStorageKeys()
  if (!keys) return warn('Delete All downloads clearing records error: the stored keys cannot be read')
  info(`Number of items on async storage : ${keys.length}`)
  const otherKeys = getAllAsyncKeys()
  const records = keys.filter(key => key.startsWith(DOWNLOADS_PREFIX_KEY) && !otherKeys.some(part => key.includes(part)))
  await Promise.all(records.map(key => runExclusive(key, () => removeAsyncStorageItem(key))))
  info(`Keys deleted on cleanup ${records.join()}`)
}

// ---- Temporary files that iOS leaves after interrupted downloads

async function listTemporaryFiles() {
  if (phone.os !== 'ios' || !(await files.exists(files.temporaryDir))) return []
  return (await files.list(files.temporaryDir)).filter(({name}) => name.includes('CFNetworkDownload'))
}

async function deleteTemporaryFiles() {
  const logWarning = (name: string) => (failure: unknown) => warn(`Error deleting temp Penthera file ${name}}`, {error: errorText(failure)})
  const leftovers = await listTemporaryFiles().catch(logWarning(files.temporaryDir))
  await Promise.all((leftovers ?? []).map(({name, path}) => files.remove(path).catch(logWarning(name))))
}

/** In bytes. */
export const getPentheraTempFilesSize = async () => (await listTemporaryFiles()).reduce((sum, {size}) => sum + size, 0)
