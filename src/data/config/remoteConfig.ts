import {type BrimolaConfig, defaultConfig} from '#/core/config/defaults'
import {trace} from '#/core/logger/logger'
import {CONFIG_KEY} from '#/core/storage/keys'
import {setAsyncStorageItem} from '#/core/storage/storage'
import {fetchRemoteConfig} from '#/data/api/rest'
import {configureImageService} from '#/data/content/artwork'
import type {AsyncAction} from '#/data/store/rootReducer'
import {type ConfigState, setConfig} from '#/data/store/slices/config'

type Members = Record<string, unknown>
const isRecord = (value: unknown): value is Members => typeof value === 'object' && value !== null && !Array.isArray(value)

/** Top-level keys whose numbers must be above 0: times and playback speeds. */
const ABOVE_ZERO = /^audioplayer_|_ms$|^ping_check$/
/** Pages, hosts and e-mail addresses. An empty picture address is allowed: screens then show no picture, or a built-in one. */
const ADDRESS = /^https?:\/\/(?!.*\.png$)|^\S+@\S+$/

// Readers tell a new value by its identity, so a list or record that is right stays the very same one.

function usableList(key: string, list: unknown[], example: unknown): unknown[] {
  const entries = list.map(entry => usable(key, entry, example)).filter(entry => entry !== undefined)
  return entries.length === list.length && entries.every((entry, index) => entry === list[index]) ? list : entries
}

function usableRecord(key: string, record: Members, builtIn: Members, fallback: Members): Members {
  const members = Object.entries(record).map(([name, value]): [string, unknown] => {
    const usableValue = usable(key, value, builtIn[name], fallback[name])
    return [name, usableValue === undefined ? fallback[name] : usableValue]
  })
  return members.every(([name, value]) => value === record[name]) ? record : Object.fromEntries(members.filter(([, value]) => value !== undefined))
}

function usableNumber(key: string, value: unknown): number | undefined {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value
  return typeof number === 'number' && Number.isFinite(number) && (number > 0 || !ABOVE_ZERO.test(key)) ? number : undefined
}

/** `value`, as far as it is of the built-in value's kind; undefined when it is of another. `key` is the top-level key that it belongs to. */
function usable(key: string, value: unknown, builtIn: unknown, fallback?: unknown): unknown {
  if (builtIn === undefined) return value
  if (builtIn === null) return isRecord(value) || Array.isArray(value) ? undefined : value
  if (Array.isArray(builtIn)) return Array.isArray(value) ? usableList(key, value, builtIn[0]) : undefined
  if (isRecord(builtIn)) return isRecord(value) ? usableRecord(key, value, builtIn, isRecord(fallback) ? fallback : {}) : undefined
  if (typeof builtIn === 'number') return usableNumber(key, value)
  if (typeof builtIn === 'string' && ADDRESS.test(builtIn) && value === '') return undefined
  return typeof value === typeof builtIn ? value : undefined
}

/**
 * The usable part of a configuration from outside. A value of the wrong kind would stop a screen and, once stored, every later start:
 * a key of the wrong kind is left out, a member of the wrong kind takes its built-in value. Times of 0 or less and empty addresses count as
 * the wrong kind. Unknown keys pass.
 */
export function getUsableConfig(config: unknown): Partial<BrimolaConfig> {
  if (!isRecord(config)) return {}
  const builtIn: Members = defaultConfig
  const values = Object.entries(config).map(([key, value]) => [key, usable(key, value, builtIn[key], builtIn[key])])
  const found: Partial<BrimolaConfig> = Object.fromEntries(values.filter(([, value]) => value !== undefined))
  // Without a page of that name in the list, Home would have nothing to ask for.
  if (found.wordmark_list?.some(({value}) => !value)) delete found.wordmark_list
  return found
}

/** Puts a configuration into effect. */
export const applyConfig =
  (config: ConfigState): AsyncAction<void> =>
  dispatch => {
    // Addresses of pictures are made outside the store.
    configureImageService({account: config.cloudinary_account_name, hasSpecificWidths: config.specific_cloudinary_widths})
    dispatch(setConfig(config))
  }

/** Lays the remote configuration over the given one and keeps the result for the next start. A failed fetch counts too: one try for each run. */
export const fetchAndPersistConfig =
  (config: ConfigState): AsyncAction<Promise<void>> =>
  async dispatch => {
    const remote = await fetchRemoteConfig()
    if (remote) trace('[Config] remote config response successful')
    const merged = {...config, ...getUsableConfig(remote?.settings), fetchedRemoteConfig: true}
    await setAsyncStorageItem(CONFIG_KEY, merged)
    dispatch(applyConfig(merged))
  }
