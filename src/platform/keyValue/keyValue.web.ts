import type {KeyValue} from './contract'

// Unit tests have no localStorage and use memory instead.
const values = new Map<string, string>()
const memory = {
  getItem: (key: string) => values.get(key) ?? null,
  setItem: (key: string, text: string) => void values.set(key, text),
  removeItem: (key: string) => void values.delete(key),
}
const store = () => (typeof window === 'undefined' ? memory : window.localStorage)

export const keyValue: KeyValue = {
  read: async key => store().getItem(key),
  write: async (key, text) => store().setItem(key, text),
  remove: async key => store().removeItem(key),
  keys: async () => (typeof window === 'undefined' ? [...values.keys()] : Object.keys(window.localStorage)),
}
