import {PLAYBACK_PORT} from './contract'

export const DOCUMENTS = '/documents'
export const TEMPORARY = '/temporary'

const PLAYBACK = new RegExp(`^http://(?:localhost|127\\.0\\.0\\.1):${PLAYBACK_PORT}(?=/)`)

/** Returns the path of a stored file, otherwise null: the URLs of bundled images also start with a slash. */
export function localPath(uri: string): string | null {
  const path = uri.replace(/^file:\/\/+/, '/').replace(PLAYBACK, '')
  return path.startsWith(`${DOCUMENTS}/`) || path.startsWith(`${TEMPORARY}/`) ? path : null
}
