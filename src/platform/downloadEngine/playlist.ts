// What a stored stream needs of HLS: one variant, its playlist, and every file that the playlist names.

/** The best variant within the bit rate, else the smallest, as the playlist names it. Null when it is a variant already. */
export function chooseVariant(playlist: string, bitsPerSecond: number): string | null {
  const variants = [...playlist.matchAll(/^#EXT-X-STREAM-INF:(.*)\r?\n(?:#.*\r?\n)*(.+?)\r?$/gm)]
    .map(([, attributes = '', address = '']) => ({address, bandwidth: Number(/(?:^|,)BANDWIDTH=(\d+)/.exec(attributes)?.[1] ?? 0)}))
    .sort((a, b) => a.bandwidth - b.bandwidth)
  return (variants.findLast(({bandwidth}) => bandwidth <= bitsPerSecond) ?? variants[0])?.address ?? null
}

/** Changes with what is listed. Signed addresses differ each time, but only behind their question marks. */
export function nameContent(playlist: string): string {
  let hash = 0
  for (const character of playlist.replace(/\?[^\s"]*/g, '')) hash = (Math.imul(hash, 31) + character.charCodeAt(0)) | 0
  return String(hash)
}

type StoredFile = {url: string; name: string; isKey?: boolean}

/** The playlist with names of our own for its files. Byte ranges of one file stay one file. */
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
