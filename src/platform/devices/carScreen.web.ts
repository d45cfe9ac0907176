import {files} from '../files/files'
import {connection} from '../services/connection'
import type {Line} from './contract'

const resolved = new Map<string, string>()

/** Cars load images only over HTTPS and from the phone itself. Our local back end is allowed too. */
export function carPicture(address: string | undefined, rerender: () => void): string | undefined {
  if (!address) return undefined
  if (/^(https|blob|data):/.test(address) || (connection.address && address.startsWith(`${connection.address}/`))) return address
  if (!/^(file:\/\/)?\//.test(address)) return undefined
  if (!resolved.has(address)) {
    resolved.set(address, '')
    files.resolveLocal(address).then(
      picture => {
        resolved.set(address, picture)
        rerender()
      },
      () => undefined, // the file was deleted: the row has no image
    )
  }
  return resolved.get(address) || undefined
}

/** Cars show the same metadata as the lock screen. */
export function nowPlaying(): Line {
  const shown = globalThis.navigator?.mediaSession?.metadata
  return shown ? {text: shown.title, detail: shown.artist, picture: shown.artwork[0]?.src} : {text: 'Nothing plays', look: 'message'}
}
