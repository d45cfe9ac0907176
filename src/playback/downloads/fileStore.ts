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

// A download is a folder with artwork, a metadata record and the engine's media. `startDownload.ts` makes it.

/** How long a swiped download waits for its deletion, in milliseconds. */
export const SOFT_DELETE_TIMEOUT = 3500

// ---- Records

// A record is changed in turn, under its key: an update that overlaps a deletion would write the record back.

/** The stored record as JSON text. */
export const getDownloadedEpisodeData = (episodeId: string): Promise<string | null> => getAsyncStorageItem<string>(getMetadataKey(episodeId), null, false)

/** Null also for a damaged record: it must not take the others along. */
async function readRecord(episodeId: string): Promise<DownloadMetadataRecord | null> {
  const text = await getDownloadedEpisodeData(episodeId)
  const record = text ? (parse(text, 'episodeData fileHelper::readDownloadedEpisodes') as Partial<DownloadMetadataRecord> | null) : null
  return record?.episode?.id ? (record as DownloadMetadataRecord) : null
}

type Updater = (record: DownloadMetadataRecord) => DownloadMetadataRecord | Promise<DownloadMetadataRecord>

/** Does nothing for an episode that is not downloaded. */
export async function updateEpisodeData({id, updater}: {id: string; updater: Updater}): Promise<void> {
  if (!cleanString(id)) return warn('updateEpisodeData: the episode id names no record', {id})
  await runExclusive(getMetadataKey(id), () => rewrite(id, updater))
}

/** Only in the record's turn. */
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

/** What is known of the engine's media, or nothing when it cannot be played. */
async function describeAsset({episode, isBrimolaPlus}: DownloadMetadataRecord, assets: Assets): Promise<DownloadedEpisodeItem['downloadInfo'] | null> {
  // Until the user's own copy has arrived, another listener's copy does not count.
  if (await engine.isEpisodePending(episode.id)) return null
  const {contentType, filePath} = assets[engine.getFullAssetID(episode.id, true)] ?? assets[engine.getFullAssetID(episode.id)] ?? {}
  if (!contentType) return null
  if (contentType === engine.ASSET_TYPE.FILE_IDENTIFIER) return filePath ? {...(await files.stat(filePath)), contentType} : null
  if (contentType !== engine.ASSET_TYPE.SEGMENTED_ASSET_IDENTIFIER) return {contentType}
  return {size: (await engine.getAssetProperties(episode.id, isBrimolaPlus))?.size, contentType}
}

/** The record serves all listeners of the device, but each of them has a place of their own in the episode. */
function withPlaces(record: DownloadMetadataRecord, isWanted: (entry: ListeningHistory) => boolean): DownloadMetadataRecord {
  const {episode} = record
  if (!episode.listeningHistory) return record
  const items = episode.listeningHistory.items?.filter(isWanted) ?? []
  return {...record, episode: {...episode, listeningHistory: {...episode.listeningHistory, items}}}
}

const withoutPlacesOf = (userId: string) => (record: DownloadMetadataRecord) => withPlaces(record, entry => !isEntryOf(entry, userId))

async function readItem(userId: string, folderName: string, assets: Assets): Promise<DownloadedEpisodeItem | null> {
  const record = await readRecord(folderName)
  if (!record) return null
  const episodeData = withPlaces(record, entry => isEntryOf(entry, userId))
  const {episodePath, ...places} = paths({userId, episodeId: folderName})
  const stored = new Map((await files.list(episodePath)).map(({path, size}) => [path, {path, size}]))
  const media = stored.get(places.audioPlusPath) ?? stored.get(places.audioPath)
  const asset = episodeData.isPenthera ? await describeAsset(episodeData, assets) : null
  if (episodeData.isPenthera ? !asset : !media) return null

  const present = (path: string) => (stored.has(path) ? path : undefined)
  return {
    episodeData,
    downloadInfo: media ?? asset ?? undefined,
    seriesImagePath: present(places.seriesImagePath),
    seriesSmallImagePath: present(places.seriesSmallImagePath),
    audioPath: present(places.audioPath),
    audioPlusPath: present(places.audioPlusPath),
  }
}

/** The listener's downloads that can be played. Empty on failure. */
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
    const fromEngine = items.filter(({episodeData}) => episodeData.isPenthera)
    trace(`PentheraAssets:${Object.keys(assets).length},FilteredPentheraEps:${fromEngine.length},downloadedEp:${folders.length},filteredEps:${items.length}`)
    return items
  } catch (failure) {
    warn('readDownloadedEpisodes error: ', {error: errorText(failure)})
    return []
  }
}

/** All that the listener has asked for and not deleted since, whether it has arrived or not. Empty on failure. */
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

/** A listed download as the player takes it. */
export function getDownloadedEpisodeById(episodeId: string, downloadedEpisodes: readonly DownloadedEpisodeItem[]): PlayerEpisode | null {
  const item = downloadedEpisodes.find(({episodeData}) => episodeData.episode.id === episodeId)
  return item ? {...item.episodeData.episode, seriesSmallImage: item.seriesSmallImagePath} : null
}

// ---- Deleting

const listFolders = async (path: string) => ((await files.exists(path)) ? (await files.list(path)).map(({name}) => name) : [])

/** The episodes' folders of everybody else on the device. Record and media of what they have too stay for them. */
async function listFoldersOfOthers(userId: string): Promise<Set<string>> {
  const others = (await listFolders(getVersionPath())).filter(name => name !== userId)
  return new Set((await Promise.all(others.map(other => listFolders(getEpisodesPath(other))))).flat())
}

type Deletion = {
  episodeId: string
  userId?: string | null
  /** Its media will not come. A copy that the user has had before stays. */
  isUnfinished?: boolean
}

/** Removes a download of the listener. */
export async function deleteEpisode({episodeId, userId = getUserId(), isUnfinished = false}: Deletion): Promise<void> {
  const place = findPaths('deleteEpisode', {userId, episodeId})
  if (!userId || !place) return
  await runExclusive(place.metadataKey, async () => {
    try {
      const isShared = (await listFoldersOfOthers(userId)).has(cleanString(episodeId))
      if (isUnfinished && !isShared && (await engine.getAssetProperties(episodeId))) return
      // The largest part first: if the application ends now, nobody could find the rest to delete it.
      await (isShared ? rewrite(episodeId, withoutPlacesOf(userId)) : deleteAssets(episodeId))
      await removeFolder(place.episodePath)
      if (!isShared) await removeAsyncStorageItem(place.metadataKey)
    } catch (failure) {
      warn('deleteEpisode::', {error: errorText(failure)})
    }
  })
}

/** Gives up what has not arrived. Should somebody else download it later, it is theirs alone. */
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

/** Removes all that one listener has downloaded, and their places in what others have too. */
export async function deleteDownloadsOf(userId: string): Promise<void> {
  try {
    const own = await listFolders(getEpisodesPath(userId))
    const shared = await listFoldersOfOthers(userId)
    const forgetPlace = (id: string) => updateEpisodeData({id, updater: withoutPlacesOf(userId)})
    await Promise.all(own.map(name => (shared.has(name) ? forgetPlace(name) : deleteRecord(name))))
    await removeFolder(`${getVersionPath()}/${userId}`) // last: it is the list of what there is to delete
  } catch (failure) {
    warn('deleteDownloadsOf', {error: errorText(failure)})
  }
}

const deleteRecord = (folderName: string) =>
  runExclusive(getMetadataKey(folderName), async () => {
    await deleteAssets((await readRecord(folderName))?.episode.id ?? folderName)
    await removeAsyncStorageItem(getMetadataKey(folderName))
  })

/** Removes what every listener of the device has downloaded, each part whatever becomes of the others. */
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

/** The application may have ended in the middle of it. */
export async function finishDeletion(): Promise<void> {
  if (await getAsyncStorageItem(DELETING_DOWNLOADS, false)) await deleteAllDownloads()
}

async function deleteRecords() {
  const keys = (await getAllAsyncStorageKeys()) ?? []
  info(`Number of items on async storage : ${keys.length} ${keys.join()}`)
  const kept = getAllAsyncKeys()
  const records = keys.filter(key => key.startsWith(DOWNLOADS_PREFIX_KEY) && !kept.some(part => key.includes(part)))
  await Promise.all(records.map(key => runExclusive(key, () => removeAsyncStorageItem(key))))
  info(`Keys deleted on cleanup ${records.join()}`)
}

// ---- What iOS keeps of downloads that were broken off

async function listTemporaryFiles() {
  if (phone.os !== 'ios' || !(await files.exists(files.temporaryDir))) return []
  return (await files.list(files.temporaryDir)).filter(({name}) => name.includes('CFNetworkDownload'))
}

async function deleteTemporaryFiles() {
  const warnOf = (name: string) => (failure: unknown) => warn(`Error deleting temp Penthera file ${name}}`, {error: errorText(failure)})
  const leftovers = await listTemporaryFiles().catch(warnOf(files.temporaryDir))
  await Promise.all((leftovers ?? []).map(({name, path}) => files.remove(path).catch(warnOf(name))))
}

/** Bytes. */
export const getPentheraTempFilesSize = async () => (await listTemporaryFiles()).reduce((sum, {size}) => sum + size, 0)
