import {sharedAttempt} from '#/core/order/sharedAttempt'
import type {ProtectedStore} from './contract'
import {emptyForNewInstallation} from './installation'

type SealedText = {iv: Uint8Array<ArrayBuffer>; data: ArrayBuffer}

// Unit tests and pages on a plain http address have no encryption: nothing is written there, texts last as long as the page.
const remembered = new Map<string, string>()
const sealed = () => typeof indexedDB !== 'undefined' && globalThis.crypto?.subtle !== undefined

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

const store = sharedAttempt(open)

export const protectedStore: ProtectedStore = emptyForNewInstallation({
  async read(name) {
    if (!sealed()) return remembered.get(name) ?? null
    return (await store()).texts.get(name) ?? null
  },
  async write(name, text) {
    if (!sealed()) return void remembered.set(name, text)
    const {db, key, texts} = await store()
    const iv = crypto.getRandomValues(new Uint8Array(12))
    const data = await crypto.subtle.encrypt({name: 'AES-GCM', iv}, key, new TextEncoder().encode(text))
    await answer(objects(db, 'texts', 'readwrite').put({iv, data} satisfies SealedText, name))
    texts.set(name, text)
  },
  async remove(name) {
    if (!sealed()) return void remembered.delete(name)
    const {db, texts} = await store()
    await answer(objects(db, 'texts', 'readwrite').delete(name))
    texts.delete(name)
  },
})
