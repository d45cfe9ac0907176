import {error, errorText} from '#/core/logger/logger'
import {keyValue} from '#/platform/keyValue/keyValue'
import {getLoggedName, type StoredKey, userKeys} from './keys'

// Callers never see a storage error. A failed read returns the caller's default. A failed write or removal is logged, and kept in memory until the
// app ends.

/** Writes that are in progress or have failed, for example because the disk is full. Null: removed. */
const pending = new Map<string, string | null>()

async function change(key: StoredKey, text: string | null): Promise<void> {
  pending.set(key, text)
  await (text === null ? keyValue.remove(key) : keyValue.write(key, text))
  if (pending.get(key) === text) pending.delete(key)
}

export async function getAsyncStorageItem<Value>(key: StoredKey | null | undefined, defaultValue: Value, shouldParse?: boolean): Promise<Value>
export async function getAsyncStorageItem<Value = unknown>(key: StoredKey | null | undefined, defaultValue?: null, shouldParse?: boolean): Promise<Value | null>
export async function getAsyncStorageItem(key: StoredKey | null | undefined, defaultValue: unknown = null, shouldParse = true): Promise<unknown> {
  if (!key) return defaultValue
  try {
    const text = pending.has(key) ? pending.get(key) : await keyValue.read(key)
    if (!text) return defaultValue
    return shouldParse ? JSON.parse(text) : text
  } catch (failure) {
    error(`getAsyncStorageItem ${getLoggedName(key)}`, {error: errorText(failure)})
    return defaultValue
  }
}

export async function setAsyncStorageItem(key: StoredKey | null | undefined, value: unknown, shouldStringify = true): Promise<void> {
  if (!key) return
  try {
    await change(key, shouldStringify ? (JSON.stringify(value) ?? '') : (value as string))
  } catch (failure) {
    error(`setAsyncStorageItem ${getLoggedName(key)}`, {error: errorText(failure)})
  }
}

/** Unlike `setAsyncStorageItem`, rejects when the write fails, for example because the disk is full. */
export function writeStoredText(key: StoredKey, text: string): Promise<void> {
  pending.delete(key)
  return keyValue.write(key, text)
}

export async function removeAsyncStorageItem(key: StoredKey | null | undefined): Promise<void> {
  if (!key) return
  try {
    await change(key, null)
  } catch (failure) {
    error(`removeAsyncStorageItem ${getLoggedName(key)}`, {error: errorText(failure)})
  }
}

export const clearUserEntries = () =>
  Promise.all([...userKeys.removed.map(removeAsyncStorageItem), ...userKeys.setToNull.map(key => setAsyncStorageItem(key, null))])

export async function getAllAsyncStorageKeys(): Promise<StoredKey[] | null> {
  try {
    const keys = new Set([...(await keyValue.keys()), ...pending.keys()])
    return [...keys].filter(key => pending.get(key) !== null) as StoredKey[]
  } catch (failure) {
    error('getAllAsyncStorageKeys error', {error: errorText(failure)})
    return null
  }
}

/** Removes all entries of all users. Rejects on failure, because only the developer menu calls it. */
export async function clearAsyncStorage(): Promise<void> {
  pending.clear()
  await Promise.all((await keyValue.keys()).map(key => keyValue.remove(key)))
}
