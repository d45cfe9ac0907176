// HLS playlists of stored streams: selects one variant and lists the files to download.

/** Returns the URL of the best variant within the bit rate, otherwise of the smallest. Null if the playlist is itself a variant. */
export function chooseVariant(playlist: string, bitsPerSecond: number): string | null {
  const variants = [...playlist.matchAll(/^#EXT-X-STREAM-INF:(.*)\r?\n(?:#.*\r?\n)*(.+?)\r?$/gm)]
    .map(([, attributes = '', address = '']) => ({address, bandwidth: Number(/(?:^|,)BANDWIDTH=(\d+)/.exec(attributes)?.[1] ?? 0)}))
    .sort((a, b) => a.bandwidth - b.bandwidth)
  return (variants.findLast(({bandwidth}) => bandwidth <= bitsPerSecond) ?? variants[0])?.address ?? null
}

/** Hashes the listed URLs without their queries, because those contain a new signature each time. */
export function hashPlaylist(playlist: string): string {
  let hash = 0
  for (const character of playlist.replace(/\?[^\s"]*/g, '')) hash = (Math.imul(hash, 31) + character.charCodeAt(0)) | 0
  return String(hash)
}

type StoredFile = {url: string; name: string; isKey?: boolean}

/** Replaces the playlist's URLs by local file names. Byte ranges of one file share its name. */
export function localise(playlist: string, address: string): {text: string; files: StoredFile[]} {
  const files = new Map<string, StoredFile>()
  const nameOf = (named: string, isKey?: boolean) => {
    const url = new URL(named, address).href
    const ending = /\.\w{1,5}$/.exec(new URL(url).pathname)?.[0] ?? ''
    const file = files.get(url) ?? {url, name: `${files.size}${ending}`, isKey}
    files.set(url, file)
    return file.name
  }
  const lines = playlist.split(/\r?\n/).map(line => {
    if (line !== '' && !line.startsWith('#')) return nameOf(line)
    return line.replace(/^(#EXT-X-(?:MAP|KEY):.*URI=")([^"]+)/, (_, before, named) => before + nameOf(named, before.startsWith('#EXT-X-KEY')))
  })
  return {text: lines.join('\n'), files: [...files.values()]}
}
