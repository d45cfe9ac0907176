import {oncePromise} from '#/platform/async/oncePromise'
import type {ProtectedStore} from './contract'

type EncryptedText = {iv: Uint8Array<ArrayBuffer>; data: ArrayBuffer}

// Fallback to memory: unit tests and plain HTTP pages have no WebCrypto, and some private windows have no IndexedDB.
const memory = new Map<string, string>()
const canEncrypt = () => typeof indexedDB !== 'undefined' && globalThis.crypto?.subtle !== undefined

const toPromise = <T>(request: IDBRequest<T>) =>
  new Promise<T>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

const objects = (db: IDBDatabase, store: 'keys' | 'texts', mode: IDBTransactionMode) => db.transaction(store, mode).objectStore(store)

async function readKey(db: IDBDatabase): Promise<CryptoKey> {
  const key: CryptoKey | undefined = await toPromise(objects(db, 'keys', 'readonly').get('key'))
  if (key) return key
  const newKey = await crypto.subtle.generateKey({name: 'AES-GCM', length: 256}, false, ['encrypt', 'decrypt'])
  // Race condition: if another tab has added a key first, `add` fails and both tabs use that key.
  await toPromise(objects(db, 'keys', 'readwrite').add(newKey, 'key')).catch(() => undefined)
  return toPromise(objects(db, 'keys', 'readonly').get('key'))
}

type Opened = {db: IDBDatabase; key: CryptoKey; texts: Map<string, string>}

/** Reads and decrypts all values at once. Startup needs each of them, and a separate IndexedDB request for each would delay it. */
async function open(): Promise<Opened> {
  const opening = indexedDB.open('protected', 1)
  opening.onupgradeneeded = () => {
    opening.result.createObjectStore('keys')
    opening.result.createObjectStore('texts')
  }
  const db = await toPromise(opening)
  const stored = objects(db, 'texts', 'readonly')
  const [key, names, encryptedTexts] = await Promise.all([readKey(db), toPromise(stored.getAllKeys()), toPromise<EncryptedText[]>(stored.getAll())])
  const texts = await Promise.all(
    encryptedTexts.map(async ({iv, data}) => new TextDecoder().decode(await crypto.subtle.decrypt({name: 'AES-GCM', iv}, key, data))),
  )
  return {db, key, texts: new Map(texts.map((text, index) => [String(names[index]), text]))}
}

const store = oncePromise(open)
const opened = async () => (canEncrypt() ? store().catch(() => undefined) : undefined)

export const protectedStore: ProtectedStore = {
  async read(name) {
    const texts = (await opened())?.texts ?? memory
    return texts.get(name) ?? null
  },
  async write(name, text) {
    const to = await opened()
    if (!to) return void memory.set(name, text)
    const iv = crypto.getRandomValues(new Uint8Array(12))
    const data = await crypto.subtle.encrypt({name: 'AES-GCM', iv}, to.key, new TextEncoder().encode(text))
    await toPromise(objects(to.db, 'texts', 'readwrite').put({iv, data} satisfies EncryptedText, name))
    to.texts.set(name, text)
  },
  async remove(name) {
    const from = await opened()
    if (!from) return void memory.delete(name)
    await toPromise(objects(from.db, 'texts', 'readwrite').delete(name))
    from.texts.delete(name)
  },
}
