import {files} from '../files/files'
import {keyValue} from '../keyValue/keyValue'

// Each asset has a record of its own, so that nothing is lost when two pages of one browser keep downloads.

export type Asset = {
  id: string
  url: string
  bitrate: number | null // a stream's, in bits per second; null for a file
  isComplete: boolean
  size: number
  askedAt: number
}

const PREFIX = 'downloadEngine/'
const folder = () => `${files.documentsDir}/downloadEngine`

// Ids come from outside: no character of theirs may mean anything in a path or an address.
const safeName = (id: string) => id.replace(/[^\w-]/g, character => `~${character.charCodeAt(0).toString(16)}`)

/** The documents folder moves with each update of the application, so paths are never stored. */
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

/** A damaged record counts as none, so that the others can still be read. */
export async function readAsset(id: string): Promise<Asset | null> {
  const asset = parse((await keyValue.read(PREFIX + id)) ?? '')
  return asset?.id === id && typeof asset.url === 'string' ? (asset as Asset) : null
}

export const writeAsset = (asset: Asset) => keyValue.write(PREFIX + asset.id, JSON.stringify(asset))
export const removeAsset = (id: string) => keyValue.remove(PREFIX + id)

const readIds = async () => (await keyValue.keys()).filter(key => key.startsWith(PREFIX)).map(key => key.slice(PREFIX.length))

/** In the order in which they were asked for. */
export async function readAssets(): Promise<Asset[]> {
  const found = await Promise.all((await readIds()).map(readAsset))
  return found.filter(asset => asset !== null).sort((a, b) => a.askedAt - b.askedAt)
}

/** The asset is on the device. Browsers may clear their files without asking. */
export async function isKept(id: string): Promise<boolean> {
  const asset = await readAsset(id)
  if (!asset?.isComplete) return false
  return files.exists(asset.bitrate === null ? fileOf(asset) : playlistOf(id))
}

/** Removes damaged records, and the files of those and of deletions that the end of the application cut short. */
export async function removeLeftovers(): Promise<void> {
  const present = (await files.exists(folder())) ? await files.list(folder()) : []
  const ids = await readIds()
  const known = new Set((await readAssets()).map(({id}) => id))
  const knownFolders = new Set([...known].map(safeName))
  await Promise.all(ids.map(id => known.has(id) || removeAsset(id)))
  await Promise.all(present.map(({name, path}) => knownFolders.has(name) || files.remove(path)))
}
