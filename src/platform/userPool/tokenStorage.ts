import {runExclusive} from '#/platform/async/runExclusive'
import type {ProtectedName} from '../protectedStore/contract'
import {protectedStore} from '../protectedStore/protectedStore'
import {tell} from './authEvents'

export type TokenName = ProtectedName extends infer Name ? (Name extends `userPool.${infer Own}` ? Own : never) : never

const storedName = (name: TokenName) => `userPool.${name}` as const

// Each request asks for the tokens: only the first question of each reaches the store.
const known = new Map<TokenName, string | null>()

/**
 * A removal is quicker than the encryption of a text: out of turn it would overtake the write before it, and a token would stay.
 * What the store refuses still holds until the end of this run: listeners can sign in and out on a full phone.
 */
const inOrder = (write: () => Promise<void>): Promise<void> => runExclusive('userPool', write).catch(() => tell('tokenStorage_failure'))

/** Whoever reads sees a change at once, also while it is still being written. */
export const tokenStorage = {
  async getItem(name: TokenName): Promise<string | null> {
    if (!known.has(name)) {
      const text = await protectedStore.read(storedName(name))
      // A write may have come first.
      if (!known.has(name)) known.set(name, text)
    }
    return known.get(name) ?? null
  },
  setItem(name: TokenName, text: string): Promise<void> {
    known.set(name, text)
    return inOrder(() => protectedStore.write(storedName(name), text))
  },
  removeItem(name: TokenName): Promise<void> {
    known.set(name, null)
    return inOrder(() => protectedStore.remove(storedName(name)))
  },
}
