import {files} from '../files/files'
import {type Asset, fileOf, folderOf, playlistOf} from './assets'
import {chooseVariant, hashPlaylist, localise} from './playlist'
import {storage} from './storage'
import {fetchFile, fetchPlaylist, fetchVersion, NoMedia, type Stop} from './transfer'

type Progress = (share: number) => void // 0 to 1

/** Downloads an asset's media, or resumes the download. Returns the size in bytes. */
export async function downloadAsset(asset: Asset, stop: Stop, onProgress: Progress): Promise<number> {
  await files.mkdir(folderOf(asset.id))
  if (asset.bitrate !== null) return downloadStream(asset, asset.bitrate, stop, onProgress)
  const findVersion = async () => checkVersion(asset.id, await fetchVersion(stop, asset.url))
  await fetchFile(stop, {fromUrl: asset.url, toFile: fileOf(asset), findVersion: files.resumesDownloads ? undefined : findVersion}, onProgress)
  return (await files.stat(fileOf(asset))).size
}

async function downloadStream({id, url}: Asset, bitrate: number, stop: Stop, onProgress: Progress): Promise<number> {
  const top = await fetchPlaylist(stop, url)
  const variant = chooseVariant(top, bitrate)
  const address = variant ? new URL(variant, url).href : url
  const playlist = variant ? await fetchPlaylist(stop, address) : top
  await checkVersion(id, hashPlaylist(address + playlist))
  const stored = localise(playlist, address)

  let size = 0
  for (const [index, {url: fromUrl, name, isKey}] of stored.files.entries()) {
    const toFile = `${folderOf(id)}/${name}`
    await fetchFile(stop, {fromUrl, toFile, isKey}, share => onProgress((index + share) / stored.files.length))
    size += (await files.stat(toFile)).size
  }
  await storage.writeText(playlistOf(id), stored.text)
  return size
}

/** Deletes a partial download if the server's content has changed since. */
async function checkVersion(id: string, version?: string): Promise<string | undefined> {
  const versionFile = `${folderOf(id)}/version`
  const previous = (await files.exists(versionFile)) ? String.fromCharCode(...(await files.head(versionFile))) : undefined
  // A captive portal's log-in page has no version either, and must not delete the partial download.
  if (previous && !version) throw new NoMedia('The server does not know its file any more')
  if (previous !== version) {
    await files.remove(folderOf(id))
    await files.mkdir(folderOf(id))
    if (version) await storage.writeText(versionFile, version)
  }
  return version
}
