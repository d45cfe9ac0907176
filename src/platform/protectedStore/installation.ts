import {oncePromise} from '#/platform/async/oncePromise'
import {keyValue} from '../keyValue/keyValue'
import {PROTECTED_NAMES, type ProtectedStore} from './contract'

const MARK = 'isInstalled'
/** Written at every start for years: an installation that has it is not new, though the mark is missing. */
const EARLIER_MARK = 'versionName'

type InstalledAt = () => Promise<Date>

async function emptyIfNew({read, write, remove}: ProtectedStore, installedAt: InstalledAt): Promise<void> {
  // A store that cannot be read says nothing: better the listener stays.
  const marks = await Promise.all([MARK, EARLIER_MARK].map(keyValue.read)).catch(() => [MARK])
  if (marks[0]) return
  const [installation, marked] = await Promise.all([installedAt().then(date => String(date.getTime())), read('installation')]).catch(() => [])
  if (!marks[1] && (!installation || installation !== marked)) await Promise.all(PROTECTED_NAMES.map(remove))
  // A full ordinary store cannot be marked. The protected one outlives the installation, so there the mark says which one it is.
  await keyValue
    .write(MARK, 'true')
    .catch(() => (installation ? write('installation', installation) : undefined))
    .catch(() => undefined)
}

/**
 * iOS keeps the protected texts when the application is deleted, and whoever installed it again would be the former listener. So the first
 * start of an installation empties the store before anybody reads it.
 */
export function emptyForNewInstallation(store: ProtectedStore, installedAt: InstalledAt): ProtectedStore {
  const ready = oncePromise(() => emptyIfNew(store, installedAt))
  return {
    read: name => ready().then(() => store.read(name)),
    write: (name, text) => ready().then(() => store.write(name, text)),
    remove: name => ready().then(() => store.remove(name)),
  }
}
