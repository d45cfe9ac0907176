import {files} from '../files/files'
import {keyValue} from '../keyValue/keyValue'

// Each asset has its own record, so that two tabs of one browser don't overwrite each other's downloads.

export type Asset = {
  id: string
  url: string
  bitrate: number | null // of a stream, in bits per second; null for a file
  isComplete: boolean
  size: number
  askedAt: number
  isAutomatic?: boolean // not started by the user
}

const PREFIX = 'downloadEngine/'
const folder = () => `${files.documentsDir}/downloadEngine`

// Ids come from outside: escapes all characters that have a meaning in a path or URL.
const safeName = (id: string) => id.replace(/[^\w-]/g, character => `~${character.charCodeAt(0).toString(16)}`)

/** Don't store paths: the documents folder moves with each update of the application. */
export const folderOf = (id: string) => `${folder()}/${safeName(id)}`
export const fileOf = ({id, url}: Asset) => `${folderOf(id)}/media.${/^[^?#]*\.mp4(?:[?#]|$)/i.test(url) ? 'mp4' : 'mp3'}`
export const playlistOf = (id: string) => `${folderOf(id)}/index.m3u8`

function parse(text: string): Partial<Asset> | null {
  try {
    return JSON.parse(text)
  } catch {
    return null
  }
}

/** Returns null for a damaged record, so that the others can still be read. */
export async function readAsset(id: string): Promise<Asset | null> {
  const asset = parse((await keyValue.read(PREFIX + id)) ?? '')
  return asset?.id === id && typeof asset.url === 'string' ? (asset as Asset) : null
}

export const writeAsset = (asset: Asset) => keyValue.write(PREFIX + asset.id, JSON.stringify(asset))
export const removeAsset = (id: string) => keyValue.remove(PREFIX + id)

const readIds = async () => (await keyValue.keys()).filter(key => key.startsWith(PREFIX)).map(key => key.slice(PREFIX.length))

/** In the order in which they were requested. */
export async function readAssets(): Promise<Asset[]> {
  const found = await Promise.all((await readIds()).map(readAsset))
  return found.filter(asset => asset !== null).sort((a, b) => a.askedAt - b.askedAt)
}

/** Checks the file as well as the record, because browsers may evict files. */
export async function isStored(id: string): Promise<boolean> {
  const asset = await readAsset(id)
  if (!asset?.isComplete) return false
  return files.exists(asset.bitrate === null ? fileOf(asset) : playlistOf(id))
}

/** Removes damaged records with their files, and the files of deletions that were interrupted when the application closed. */
export async function removeLeftovers(): Promise<void> {
  const present = (await files.exists(folder())) ? await files.list(folder()) : []
  const ids = await readIds()
  const known = new Set((await readAssets()).map(({id}) => id))
  const knownFolders = new Set([...known].map(safeName))
  await Promise.all(ids.map(id => known.has(id) || removeAsset(id)))
  await Promise.all(present.map(({name, path}) => knownFolders.has(name) || files.remove(path)))
}
