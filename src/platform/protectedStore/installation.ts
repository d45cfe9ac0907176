import {sharedAttempt} from '#/core/order/sharedAttempt'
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
  const installation = String((await installedAt()).getTime())
  if (!marks[1] && (await read('installation')) !== installation) await Promise.all(PROTECTED_NAMES.map(remove))
  // On a full phone the protected store may still have room for a mark. It outlives the installation, so it names it.
  await keyValue.write(MARK, 'true').catch(() => write('installation', installation).catch(() => undefined))
}

/**
 * iOS keeps the protected texts when the application is deleted, and whoever installed it again would be the former listener. So the first
 * start of an installation empties the store before anybody reads it.
 */
export function emptyForNewInstallation(store: ProtectedStore, installedAt: InstalledAt): ProtectedStore {
  const ready = sharedAttempt(() => emptyIfNew(store, installedAt))
  return {
    read: name => ready().then(() => store.read(name)),
    write: (name, text) => ready().then(() => store.write(name, text)),
    remove: name => ready().then(() => store.remove(name)),
  }
}
