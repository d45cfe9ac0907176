import {files} from '../files/files'
import {connection} from '../services/connection'
import type {Line} from './contract'

const found = new Map<string, string>()

/** A car loads pictures over secure connections and from the phone itself; our own back end counts as secure. */
export function carPicture(address: string | undefined, redraw: () => void): string | undefined {
  if (!address) return undefined
  if (/^(https|blob|data):/.test(address) || (connection.address && address.startsWith(`${connection.address}/`))) return address
  if (!/^(file:\/\/)?\//.test(address)) return undefined
  if (!found.has(address)) {
    found.set(address, '')
    files.resolveLocal(address).then(
      picture => {
        found.set(address, picture)
        redraw()
      },
      () => undefined, // deleted meanwhile: a row without a picture
    )
  }
  return found.get(address) || undefined
}

/** Cars show what plays as the lock screen does. */
export function nowPlaying(): Line {
  const shown = globalThis.navigator?.mediaSession?.metadata
  return shown ? {text: shown.title, detail: shown.artist, picture: shown.artwork[0]?.src} : {text: 'Nothing plays', look: 'message'}
}
