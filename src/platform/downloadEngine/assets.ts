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
export const fileOf = ({id, url}: Asset) => `${folderOf(id)}/media.${/\.mp4$/i.test(new URL(url).pathname) ? 'mp4' : 'mp3'}`
export const playlistOf = (id: string) => `${folderOf(id)}/index.m3u8`

export async function readAsset(id: string): Promise<Asset | null> {
  const text = await keyValue.read(PREFIX + id)
  return text ? JSON.parse(text) : null
}

export const writeAsset = (asset: Asset) => keyValue.write(PREFIX + asset.id, JSON.stringify(asset))
export const removeAsset = (id: string) => keyValue.remove(PREFIX + id)

/** In the order in which they were asked for. */
export async function readAssets(): Promise<Asset[]> {
  const keys = (await keyValue.keys()).filter(key => key.startsWith(PREFIX))
  const found = await Promise.all(keys.map(key => readAsset(key.slice(PREFIX.length))))
  return found.filter(asset => asset !== null).sort((a, b) => a.askedAt - b.askedAt)
}

/** Removes what an application that was closed in the middle of a deletion left behind. */
export async function removeLeftovers(): Promise<void> {
  if (!(await files.exists(folder()))) return
  const present = await files.list(folder())
  const known = new Set((await readAssets()).map(({id}) => safeName(id)))
  await Promise.all(present.map(({name, path}) => known.has(name) || files.remove(path)))
}
