import {sharedAttempt} from '#/core/order/sharedAttempt'
import {keyValue} from '../keyValue/keyValue'
import {PROTECTED_NAMES, type ProtectedStore} from './contract'

const MARK = 'isInstalled'
/** Written at every start for years: an installation that has it is not new, though the mark is missing. */
const EARLIER_MARK = 'versionName'

async function emptyIfNew({remove}: ProtectedStore): Promise<void> {
  // A store that cannot be read says nothing: better the listener stays.
  const marks = await Promise.all([MARK, EARLIER_MARK].map(keyValue.read)).catch(() => [MARK])
  if (marks[0]) return
  if (!marks[1]) await Promise.all(PROTECTED_NAMES.map(remove))
  await keyValue.write(MARK, 'true').catch(() => undefined) // a full disk: the next start marks it
}

/**
 * iOS keeps the protected texts when the application is deleted, and whoever installed it again would be the former listener. So the first
 * start of an installation empties the store before anybody reads it.
 */
export function emptyForNewInstallation(store: ProtectedStore): ProtectedStore {
  const ready = sharedAttempt(() => emptyIfNew(store))
  return {
    read: name => ready().then(() => store.read(name)),
    write: (name, text) => ready().then(() => store.write(name, text)),
    remove: name => ready().then(() => store.remove(name)),
  }
}
