import {runExclusive} from '#/platform/async/runExclusive'
import type {ProtectedName} from '../protectedStore/contract'
import {protectedStore} from '../protectedStore/protectedStore'
import {emitAuthEvent} from './authEvents'

export type TokenName = ProtectedName extends infer Name ? (Name extends `userPool.${infer Own}` ? Own : never) : never

const storedName = (name: TokenName) => `userPool.${name}` as const

// In-memory cache, because each request reads the tokens.
const cache = new Map<TokenName, string | null>()

/**
 * Writes one at a time: a removal is faster than an encrypted write, and would otherwise overtake it and leave the token behind. If the store
 * fails, the cache still has the new value, so users can sign in and out on a full disk.
 */
const inOrder = (write: () => Promise<void>): Promise<void> => runExclusive('userPool', write).catch(() => emitAuthEvent('tokenStorage_failure'))

/** Reads return a new value immediately, even while it is still being written. */
export const tokenStorage = {
  async getItem(name: TokenName): Promise<string | null> {
    if (!cache.has(name)) {
      const text = await protectedStore.read(storedName(name))
      // A write may have happened during the read.
      if (!cache.has(name)) cache.set(name, text)
    }
    return cache.get(name) ?? null
  },
  setItem(name: TokenName, text: string): Promise<void> {
    cache.set(name, text)
    return inOrder(() => protectedStore.write(storedName(name), text))
  },
  removeItem(name: TokenName): Promise<void> {
    cache.set(name, null)
    return inOrder(() => protectedStore.remove(storedName(name)))
  },
}
