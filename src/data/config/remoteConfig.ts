import {type BrimolaConfig, defaultConfig} from '#/core/config/defaults'
import {trace} from '#/core/logger/logger'
import {CONFIG_KEY} from '#/core/storage/keys'
import {setAsyncStorageItem} from '#/core/storage/storage'
import {fetchRemoteConfig} from '#/data/api/rest'
import {configureImageService} from '#/data/content/artwork'
import type {AppThunk} from '#/data/store/rootReducer'
import {type ConfigState, setConfig} from '#/data/store/slices/config'

type Fields = Record<string, unknown>
const isRecord = (value: unknown): value is Fields => typeof value === 'object' && value !== null && !Array.isArray(value)

/** Top-level keys whose numbers must be above 0: times and playback speeds. */
const ABOVE_ZERO = /^audioplayer_|_ms$|^ping_check$/
/** URLs and e-mail addresses, which must not be empty. URLs of pictures may be: screens then show no picture, or a default. */
const ADDRESS = /^https?:\/\/(?!.*\.png$)|^\S+@\S+$/

// Valid arrays and objects are returned as they are, not copied: a new identity would make components re-render.

function usableList(key: string, list: unknown[], example: unknown): unknown[] {
  const entries = list.map(entry => usable(key, entry, example)).filter(entry => entry !== undefined)
  return entries.length === list.length && entries.every((entry, index) => entry === list[index]) ? list : entries
}

function usableRecord(key: string, record: Fields, builtIn: Fields, fallback: Fields): Fields {
  const fields = Object.entries(record).map(([name, value]): [string, unknown] => {
    const usableValue = usable(key, value, builtIn[name], fallback[name])
    return [name, usableValue === undefined ? fallback[name] : usableValue]
  })
  return fields.every(([name, value]) => value === record[name]) ? record : Object.fromEntries(fields.filter(([, value]) => value !== undefined))
}

function usableNumber(key: string, value: unknown): number | undefined {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value
  return typeof number === 'number' && Number.isFinite(number) && (number > 0 || !ABOVE_ZERO.test(key)) ? number : undefined
}

/** Returns the valid part of `value`, or undefined if its type differs from the default's (`builtIn`). `key` is the top-level key that contains it. */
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
 * Returns the valid part of a remote configuration. A value of the wrong type could crash a screen and, because the configuration is stored,
 * every later start. So a top-level key of the wrong type is left out, and a nested property gets its default. Times of 0 or less and empty
 * URLs are invalid too. Unknown keys pass.
 */
export function getUsableConfig(config: unknown): Partial<BrimolaConfig> {
  if (!isRecord(config)) return {}
  const builtIn: Fields = defaultConfig
  const values = Object.entries(config).map(([key, value]) => [key, usable(key, value, builtIn[key], builtIn[key])])
  const found: Partial<BrimolaConfig> = Object.fromEntries(values.filter(([, value]) => value !== undefined))
  // Home requests its page by this value.
  if (found.wordmark_list?.some(({value}) => !value)) delete found.wordmark_list
  return found
}

export const applyConfig =
  (config: ConfigState): AppThunk =>
  dispatch => {
    // Image URLs are built without access to the store.
    configureImageService({account: config.cloudinary_account_name, hasSpecificWidths: config.specific_cloudinary_widths})
    dispatch(setConfig(config))
  }

/** Applies the remote configuration on top of `config`, and stores the result for the next start. Sets `fetchedRemoteConfig` even if the fetch fails. */
export const fetchAndPersistConfig =
  (config: ConfigState): AppThunk<Promise<void>> =>
  async dispatch => {
    const remote = await fetchRemoteConfig()
    if (remote) trace('[Config] remote config response successful')
    const merged = {...config, ...getUsableConfig(remote?.settings), fetchedRemoteConfig: true}
    await setAsyncStorageItem(CONFIG_KEY, merged)
    dispatch(applyConfig(merged))
  }
