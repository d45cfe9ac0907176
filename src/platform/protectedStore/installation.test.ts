import {expect, test} from 'vitest'
import {keyValue} from '../keyValue/keyValue'
import {emptyForNewInstallation} from './installation'

/** What iOS keeps when the application is deleted. */
function keptStore() {
  const texts = new Map<string, string>([['userPool.accessToken', 'ann’s']])
  return {
    read: async (name: string) => texts.get(name) ?? null,
    write: async (name: string, text: string) => void texts.set(name, text),
    remove: async (name: string) => void texts.delete(name),
  }
}

test.each([
  ['a new installation finds nothing of the former one', [], null],
  ['a later start finds everything', ['isInstalled'], 'ann’s'],
  ['an update finds everything', ['versionName'], 'ann’s'],
])('%s', async (_promise, marks, expected) => {
  for (const key of await keyValue.keys()) await keyValue.remove(key)
  for (const mark of marks) await keyValue.write(mark, '"1.0.0"')
  const kept = keptStore()
  expect(await emptyForNewInstallation(kept).read('userPool.accessToken')).toBe(expected)
  expect(await emptyForNewInstallation(kept).read('userPool.accessToken')).toBe(expected)
})
