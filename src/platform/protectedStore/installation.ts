import {oncePromise} from '#/platform/async/oncePromise'
import {keyValue} from '../keyValue/keyValue'
import {PROTECTED_NAMES, type ProtectedStore} from './contract'

const MARK = 'isInstalled'
/** Written at each start by earlier versions too: an installation that has it is not new, even without `MARK`. */
const EARLIER_MARK = 'versionName'

type InstalledAt = () => Promise<Date>

async function clearIfNew({read, write, remove}: ProtectedStore, installedAt: InstalledAt): Promise<void> {
  // If the store can't be read, the user stays signed in.
  const marks = await Promise.all([MARK, EARLIER_MARK].map(keyValue.read)).catch(() => [MARK])
  if (marks[0]) return
  const [installation, marked] = await Promise.all([installedAt().then(date => String(date.getTime())), read('installation')]).catch(() => [])
  if (!marks[1] && (!installation || installation !== marked)) await Promise.all(PROTECTED_NAMES.map(remove))
  // On a full disk the mark goes to the protected store. That outlives the installation, so the mark contains the installation's date.
  await keyValue
    .write(MARK, 'true')
    .catch(() => (installation ? write('installation', installation) : undefined))
    .catch(() => undefined)
}

/**
 * iOS keeps the Keychain when the application is deleted, so the previous user would still be signed in after a new installation. To prevent
 * that, the first start of an installation clears the store before the first read.
 */
export function clearForNewInstallation(store: ProtectedStore, installedAt: InstalledAt): ProtectedStore {
  const ready = oncePromise(() => clearIfNew(store, installedAt))
  return {
    read: name => ready().then(() => store.read(name)),
    write: (name, text) => ready().then(() => store.write(name, text)),
    remove: name => ready().then(() => store.remove(name)),
  }
}
