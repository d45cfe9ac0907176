import type {ProtectedStore} from './contract'

type SealedText = {iv: Uint8Array<ArrayBuffer>; data: ArrayBuffer}

// Unit tests and pages on a plain http address have no encryption: nothing is written there, texts last as long as the page.
const remembered = new Map<string, string>()
const sealed = () => typeof indexedDB !== 'undefined' && globalThis.crypto?.subtle !== undefined

const answer = <T>(request: IDBRequest<T>) =>
  new Promise<T>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

async function open(): Promise<{db: IDBDatabase; key: CryptoKey}> {
  const opening = indexedDB.open('protected', 1)
  opening.onupgradeneeded = () => {
    opening.result.createObjectStore('keys')
    opening.result.createObjectStore('texts')
  }
  const db = await answer(opening)
  const keys = (mode: IDBTransactionMode) => db.transaction('keys', mode).objectStore('keys')
  let key: CryptoKey | undefined = await answer(keys('readonly').get('key'))
  if (!key) {
    const made = await crypto.subtle.generateKey({name: 'AES-GCM', length: 256}, false, ['encrypt', 'decrypt'])
    // Another tab may have been quicker: its key stays, and both use that one.
    await answer(keys('readwrite').add(made, 'key')).catch(() => undefined)
    key = (await answer(keys('readonly').get('key'))) as CryptoKey
  }
  return {db, key}
}

let opened: ReturnType<typeof open> | undefined
const store = () => {
  opened ??= open()
  opened.catch(() => (opened = undefined)) // the next call tries again
  return opened
}
const texts = (db: IDBDatabase, mode: IDBTransactionMode) => db.transaction('texts', mode).objectStore('texts')

export const protectedStore: ProtectedStore = {
  async read(key) {
    if (!sealed()) return remembered.get(key) ?? null
    const {db, key: secret} = await store()
    const found: SealedText | undefined = await answer(texts(db, 'readonly').get(key))
    return found ? new TextDecoder().decode(await crypto.subtle.decrypt({name: 'AES-GCM', iv: found.iv}, secret, found.data)) : null
  },
  async write(key, text) {
    if (!sealed()) return void remembered.set(key, text)
    const {db, key: secret} = await store()
    const iv = crypto.getRandomValues(new Uint8Array(12))
    const data = await crypto.subtle.encrypt({name: 'AES-GCM', iv}, secret, new TextEncoder().encode(text))
    await answer(texts(db, 'readwrite').put({iv, data} satisfies SealedText, key))
  },
  async remove(key) {
    if (!sealed()) return void remembered.delete(key)
    const {db} = await store()
    await answer(texts(db, 'readwrite').delete(key))
  },
}
