import type {KeyValue} from './contract'

// Unit tests have no localStorage: they keep their texts for as long as they run.
const remembered = new Map<string, string>()
const memory = {
  getItem: (key: string) => remembered.get(key) ?? null,
  setItem: (key: string, text: string) => void remembered.set(key, text),
  removeItem: (key: string) => void remembered.delete(key),
}
const store = () => (typeof window === 'undefined' ? memory : window.localStorage)

export const keyValue: KeyValue = {
  read: async key => store().getItem(key),
  write: async (key, text) => store().setItem(key, text),
  remove: async key => store().removeItem(key),
  keys: async () => (typeof window === 'undefined' ? [...remembered.keys()] : Object.keys(window.localStorage)),
}
