import {runLatest} from '#/platform/async/runExclusive'
import {timer} from '#/platform/timer/timer'
import {keyValue} from '../keyValue/keyValue'

const WRITE_INTERVAL_MS = 250
/** Android can't read a stored value of more than 2 MB, which are the events of a few weeks offline. */
const MAX_EVENTS = 1000

/** The latest value of each key, including those that are still being written. Undefined: removed. */
const latest = new Map<string, unknown>()

function save(key: string, value: unknown): void {
  latest.set(key, value)
  const write = async () => {
    const stored = Array.isArray(value) ? value.slice(-MAX_EVENTS) : value
    await (value === undefined ? keyValue.remove(key) : keyValue.write(key, JSON.stringify(stored)))
    await timer.wait(WRITE_INTERVAL_MS)
  }
  runLatest(`analytics ${key}`, write).catch(error => console.warn(`Analytics can't save ${key}`, error))
}

/**
 * Storage for the analytics SDK. The SDK saves its whole list of unsent events whenever it adds or sends one. After hours offline it adds hundreds at
 * startup, and everything else that reads the storage would wait for all these writes. So only the latest value is written.
 */
export const sdkStorage = {
  isEnabled: async () => true,
  async get(key: string) {
    if (latest.has(key)) return latest.get(key)
    try {
      return JSON.parse((await keyValue.read(key)) ?? 'null') ?? undefined
    } catch (error) {
      console.warn(`Analytics can't read ${key}`, error)
      return undefined
    }
  },
  getRaw: async (key: string) => (await keyValue.read(key)) ?? undefined,
  set: async (key: string, value: unknown) => save(key, value),
  remove: async (key: string) => save(key, undefined),
  reset: async () => undefined,
}
