import {files} from '../files/files'
import {type Asset, fileOf, folderOf, playlistOf} from './assets'
import {chooseVariant, localise, nameContent} from './playlist'
import {storage} from './storage'
import {fetchFile, fetchPlaylist, fetchVersion, NoMedia, type Stop} from './transfer'

type Progress = (share: number) => void // 0 to 1

/** Brings an asset's media to the device, or what is still missing of it. Resolves to its size in bytes. */
export async function keep(asset: Asset, stop: Stop, onProgress: Progress): Promise<number> {
  await files.mkdir(folderOf(asset.id))
  if (asset.bitrate !== null) return keepStream(asset, asset.bitrate, stop, onProgress)
  const findVersion = async () => keepVersion(asset.id, await fetchVersion(stop, asset.url))
  await fetchFile(stop, {fromUrl: asset.url, toFile: fileOf(asset), findVersion}, onProgress)
  return (await files.stat(fileOf(asset))).size
}

async function keepStream({id, url}: Asset, bitrate: number, stop: Stop, onProgress: Progress): Promise<number> {
  const top = await fetchPlaylist(stop, url)
  const variant = chooseVariant(top, bitrate)
  const address = variant ? new URL(variant, url).href : url
  const playlist = variant ? await fetchPlaylist(stop, address) : top
  await keepVersion(id, nameContent(address + playlist))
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

/** What an earlier try left is only worth keeping while the server still has the same content. */
async function keepVersion(id: string, version?: string): Promise<string | undefined> {
  const note = `${folderOf(id)}/version`
  const former = (await files.exists(note)) ? String.fromCharCode(...(await files.head(note))) : undefined
  // A network's log-in page has no version either. It must not cost what has arrived.
  if (former && !version) throw new NoMedia('The server does not know its file any more')
  if (former !== version) {
    await files.remove(folderOf(id))
    await files.mkdir(folderOf(id))
    if (version) await storage.writeText(note, version)
  }
  return version
}
