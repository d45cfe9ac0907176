import {localPath} from './localPath'
import {file} from './storage'

// One address for each file: players and pictures compare them.
const opened = new Map<string, Promise<string>>()

async function open(path: string): Promise<string> {
  const content = await file(path)
  return URL.createObjectURL(path.endsWith('.m3u8') ? new Blob([await playlist(path, await content.text())], {type: 'application/vnd.apple.mpegurl'}) : content)
}

/** A playlist names its segments relative to itself, which an object address cannot express. */
async function playlist(path: string, text: string): Promise<string> {
  const beside = (name: string) => objectUrl(path.slice(0, path.lastIndexOf('/') + 1) + name)
  const lines = text.split(/\r?\n/).map(async line => {
    if (line !== '' && !line.startsWith('#')) return beside(line)
    const named = /URI="([^"]+)"/.exec(line)?.[1]
    return named ? line.replace(named, await beside(named)) : line
  })
  return (await Promise.all(lines)).join('\n')
}

function objectUrl(path: string): Promise<string> {
  const known = opened.get(path)
  if (known) return known
  const opening = open(path)
  opened.set(path, opening)
  opening.catch(() => opened.delete(path)) // it may be there next time
  return opening
}

export async function resolveLocal(uri: string): Promise<string> {
  const path = localPath(uri)
  return path ? objectUrl(path) : uri
}

/** Forgets the addresses of a removed or replaced file, or of all files in a removed folder. */
export function forget(path: string) {
  for (const [known, opening] of opened) {
    if (known !== path && !known.startsWith(`${path}/`)) continue
    opened.delete(known)
    opening.then(URL.revokeObjectURL, () => undefined)
  }
}
