import {files} from '../files/files'
import {type Asset, fileOf, folderOf, playlistOf} from './assets'
import {chooseVariant, localise} from './playlist'
import {storage} from './storage'
import {fetchFile, fetchText, type Stop} from './transfer'

type Progress = (share: number) => void // 0 to 1

/** Brings an asset's media to the device, or what is still missing of it. Resolves to its size in bytes. */
export async function keep(asset: Asset, stop: Stop, onProgress: Progress): Promise<number> {
  await files.mkdir(folderOf(asset.id))
  if (asset.bitrate !== null) return keepStream(asset, asset.bitrate, stop, onProgress)
  await fetchFile(stop, asset.url, fileOf(asset), onProgress)
  return (await files.stat(fileOf(asset))).size
}

async function keepStream({id, url}: Asset, bitrate: number, stop: Stop, onProgress: Progress): Promise<number> {
  const top = await fetchText(stop, url)
  const variant = chooseVariant(top, bitrate)
  const address = variant ? new URL(variant, url).href : url
  const stored = localise(variant ? await fetchText(stop, address) : top, address)

  let size = 0
  for (const [index, {url: from, name}] of stored.files.entries()) {
    const path = `${folderOf(id)}/${name}`
    await fetchFile(stop, from, path, share => onProgress((index + share) / stored.files.length))
    size += (await files.stat(path)).size
  }
  await storage.writeText(playlistOf(id), stored.text)
  return size
}
