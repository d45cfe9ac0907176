import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {keyValue} from '../keyValue/keyValue'
import {clearForNewInstallation} from './installation'

/** The Keychain, which iOS keeps when the application is deleted. */
function fakeKeychain() {
  const texts = new Map<string, string>([['userPool.accessToken', 'ann’s']])
  return {
    read: async (name: string) => texts.get(name) ?? null,
    write: async (name: string, text: string) => void texts.set(name, text),
    remove: async (name: string) => void texts.delete(name),
  }
}

const installedAt = async () => new Date('2027-01-01')

beforeEach(async () => {
  for (const key of await keyValue.keys()) await keyValue.remove(key)
})
afterEach(() => vi.restoreAllMocks())

test.each([
  ['a new installation finds no data of the previous one', [], null],
  ['a later start finds everything', ['isInstalled'], 'ann’s'],
  ['an update finds everything', ['versionName'], 'ann’s'],
])('%s', async (_title, marks, expected) => {
  for (const mark of marks) await keyValue.write(mark, '"1.0.0"')
  const keychain = fakeKeychain()
  expect(await clearForNewInstallation(keychain, installedAt).read('userPool.accessToken')).toBe(expected)
  expect(await clearForNewInstallation(keychain, installedAt).read('userPool.accessToken')).toBe(expected)
})

test('on a full disk the user stays signed in until the application is installed again', async () => {
  vi.spyOn(keyValue, 'write').mockRejectedValue(new Error('The disk is full'))
  const keychain = fakeKeychain()
  await clearForNewInstallation(keychain, installedAt).write('userPool.accessToken', 'ben’s')
  expect(await clearForNewInstallation(keychain, installedAt).read('userPool.accessToken')).toBe('ben’s')
  expect(await clearForNewInstallation(keychain, async () => new Date('2027-02-01')).read('userPool.accessToken')).toBeNull()
})
