import {join} from 'node:path'

type Known = {httpServerLocation: string; name: string; type: string; fileHashes: string[]; scales: number[]}

/** Maps the asset names and URIs that the script uses on a phone to the files of the bundle. */
export function assetsOf(script: string, folder: string): Map<string, string> {
  const files = new Map<string, string>()
  for (const [, text = ''] of script.matchAll(/registerAsset\((\{[^}]*\})/g)) {
    const asset: Known = JSON.parse(text)
    asset.fileHashes.forEach((hash, at) => {
      const file = join(folder, hash)
      const scale = asset.scales[at]
      const path = `${asset.httpServerLocation}/${asset.name}`.slice(1)
      files.set(`file:///app/${path}${scale === 1 ? '' : `@${scale}x`}.${asset.type}`, file)
      files.set(
        path
          .toLowerCase()
          .replace(/\//g, '_')
          .replace(/[^a-z0-9_]/g, '')
          .replace(/^assets_/, ''),
        file,
      )
      files.set(hash, file)
    })
  }
  return files
}
