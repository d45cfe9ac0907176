import {oncePromise} from '#/platform/async/oncePromise'
import type {ProtectedStore} from './contract'

type SealedText = {iv: Uint8Array<ArrayBuffer>; data: ArrayBuffer}

// Unit tests and pages on a plain http address have no encryption, some private windows no database: there, texts last as long as the page.
const remembered = new Map<string, string>()
const canSeal = () => typeof indexedDB !== 'undefined' && globalThis.crypto?.subtle !== undefined

const answer = <T>(request: IDBRequest<T>) =>
  new Promise<T>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

const objects = (db: IDBDatabase, store: 'keys' | 'texts', mode: IDBTransactionMode) => db.transaction(store, mode).objectStore(store)

async function readKey(db: IDBDatabase): Promise<CryptoKey> {
  const key: CryptoKey | undefined = await answer(objects(db, 'keys', 'readonly').get('key'))
  if (key) return key
  const made = await crypto.subtle.generateKey({name: 'AES-GCM', length: 256}, false, ['encrypt', 'decrypt'])
  // Another tab may have been quicker: its key stays, and both use that one.
  await answer(objects(db, 'keys', 'readwrite').add(made, 'key')).catch(() => undefined)
  return answer(objects(db, 'keys', 'readonly').get('key'))
}

type Opened = {db: IDBDatabase; key: CryptoKey; texts: Map<string, string>}

/** Reads the few texts at once: the start asks for each of them, and every question of its own would cost it a turn of the browser. */
async function open(): Promise<Opened> {
  const opening = indexedDB.open('protected', 1)
  opening.onupgradeneeded = () => {
    opening.result.createObjectStore('keys')
    opening.result.createObjectStore('texts')
  }
  const db = await answer(opening)
  const stored = objects(db, 'texts', 'readonly')
  const [key, names, sealedTexts] = await Promise.all([readKey(db), answer(stored.getAllKeys()), answer<SealedText[]>(stored.getAll())])
  const texts = await Promise.all(
    sealedTexts.map(async ({iv, data}) => new TextDecoder().decode(await crypto.subtle.decrypt({name: 'AES-GCM', iv}, key, data))),
  )
  return {db, key, texts: new Map(texts.map((text, index) => [String(names[index]), text]))}
}

const store = oncePromise(open)
const opened = async () => (canSeal() ? store().catch(() => undefined) : undefined)

export const protectedStore: ProtectedStore = {
  async read(name) {
    const texts = (await opened())?.texts ?? remembered
    return texts.get(name) ?? null
  },
  async write(name, text) {
    const to = await opened()
    if (!to) return void remembered.set(name, text)
    const iv = crypto.getRandomValues(new Uint8Array(12))
    const data = await crypto.subtle.encrypt({name: 'AES-GCM', iv}, to.key, new TextEncoder().encode(text))
    await answer(objects(to.db, 'texts', 'readwrite').put({iv, data} satisfies SealedText, name))
    to.texts.set(name, text)
  },
  async remove(name) {
    const from = await opened()
    if (!from) return void remembered.delete(name)
    await answer(objects(from.db, 'texts', 'readwrite').delete(name))
    from.texts.delete(name)
  },
}
