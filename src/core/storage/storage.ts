import {error, errorText} from '#/core/logger/logger'
import {keyValue} from '#/platform/keyValue/keyValue'

// No storage failure reaches a caller: a read gives the caller's default, a write is lost after its log line.

export async function getAsyncStorageItem<Value>(key: string | null | undefined, defaultValue: Value, shouldParse?: boolean): Promise<Value>
export async function getAsyncStorageItem<Value = unknown>(key: string | null | undefined, defaultValue?: null, shouldParse?: boolean): Promise<Value | null>
export async function getAsyncStorageItem(key: string | null | undefined, defaultValue: unknown = null, shouldParse = true): Promise<unknown> {
  if (!key) return defaultValue
  try {
    const text = await keyValue.read(key)
    if (!text) return defaultValue
    return shouldParse ? JSON.parse(text) : text
  } catch (failure) {
    error(`getAsyncStorageItem ${key}`, {error: errorText(failure)})
    return defaultValue
  }
}

export async function setAsyncStorageItem(key: string | null | undefined, value: unknown, shouldStringify = true): Promise<void> {
  if (!key) return
  try {
    await keyValue.write(key, shouldStringify ? (JSON.stringify(value) ?? '') : (value as string))
  } catch (failure) {
    error(`setAsyncStorageItem ${key}`, {error: errorText(failure)})
  }
}

export async function removeAsyncStorageItem(key: string | null | undefined): Promise<void> {
  if (!key) return
  try {
    await keyValue.remove(key)
  } catch (failure) {
    error(`removeAsyncStorageItem ${key}`, {error: errorText(failure)})
  }
}

export async function getAllAsyncStorageKeys(): Promise<string[] | null> {
  try {
    return await keyValue.keys()
  } catch (failure) {
    error('getAllAsyncStorageKeys error', {error: errorText(failure)})
    return null
  }
}
