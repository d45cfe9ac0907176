import {localPath} from './localPath'
import {file} from './storage'

// Caches one object URL per file, because players and images compare URLs.
const cache = new Map<string, Promise<string>>()

async function open(path: string): Promise<string> {
  const content = await file(path)
  return URL.createObjectURL(path.endsWith('.m3u8') ? new Blob([await playlist(path, await content.text())], {type: 'application/vnd.apple.mpegurl'}) : content)
}

/** Replaces relative URLs in a playlist, because they can't be resolved against an object URL. */
async function playlist(path: string, text: string): Promise<string> {
  const resolve = (name: string) => objectUrl(path.slice(0, path.lastIndexOf('/') + 1) + name)
  const lines = text.split(/\r?\n/).map(async line => {
    if (line !== '' && !line.startsWith('#')) return resolve(line)
    const named = /URI="([^"]+)"/.exec(line)?.[1]
    return named ? line.replace(named, await resolve(named)) : line
  })
  return (await Promise.all(lines)).join('\n')
}

function objectUrl(path: string): Promise<string> {
  const cachedPath = cache.get(path)
  if (cachedPath) return cachedPath
  const opening = open(path)
  cache.set(path, opening)
  opening.catch(() => cache.delete(path)) // the next call retries
  return opening
}

export async function resolveLocal(uri: string): Promise<string> {
  const path = localPath(uri)
  return path ? objectUrl(path) : uri
}

/** Revokes the object URLs of a removed or replaced file, or of all files in a removed folder. */
export function forget(path: string) {
  for (const [cachedPath, opening] of cache) {
    if (cachedPath !== path && !cachedPath.startsWith(`${path}/`)) continue
    cache.delete(cachedPath)
    opening.then(URL.revokeObjectURL, () => undefined)
  }
}
