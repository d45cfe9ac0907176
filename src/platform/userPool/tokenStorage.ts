import {inTurn} from '#/core/order/inTurn'
import {protectedStore} from '../protectedStore/protectedStore'

// The library's keys hold pool, client and e-mail address. A device has one session, so the last word is enough, and no address shows in a key.
const ownKey = (key: string) => `userPool.${key.slice(key.lastIndexOf('.') + 1)}`

// Each request asks for the tokens, which is a dozen reads: only the first of each key reaches the store.
const known = new Map<string, string | null>()

/** A removal is quicker than the encryption of a text: out of turn it would overtake the write before it, and a token would stay. */
const inOrder = (write: () => Promise<void>): Promise<void> => inTurn('userPool', write)

export const tokenStorage = {
  async getItem(key: string): Promise<string | null> {
    const name = ownKey(key)
    if (!known.has(name)) {
      const text = await protectedStore.read(name)
      // A write may have come first.
      if (!known.has(name)) known.set(name, text)
    }
    return known.get(name) ?? null
  },
  setItem(key: string, text: string): Promise<void> {
    known.set(ownKey(key), text)
    return inOrder(() => protectedStore.write(ownKey(key), text))
  },
  removeItem(key: string): Promise<void> {
    known.set(ownKey(key), null)
    return inOrder(() => protectedStore.remove(ownKey(key)))
  },
  async clear(): Promise<void> {
    await Promise.all([...known.keys()].map(name => tokenStorage.removeItem(name)))
  },
}
