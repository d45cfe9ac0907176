import {rmSync} from 'node:fs'
import {join} from 'node:path'
import sqlite from 'node-sqlite3-wasm'

// A persistent key-value store: records by kind and key, all cached in memory and written through to one SQLite file.
// A write is committed before it returns. Never mutate a record, put a new one.

export type Change = {kind: string; key: string; value: unknown}
type Database = InstanceType<typeof sqlite.Database>
type Table = Map<string, {value: unknown; size: number}>

/** Kinds that can be written without signing in. Each is limited to this many characters; then the oldest records are deleted. */
const ANONYMOUS = new Set(['link', 'consent', 'dismissal'])
const ANONYMOUS_LIMIT = 8_000_000

const kinds = new Map<string, Table>()
let database: Database | undefined

function tableOf(kind: string): Table {
  const table: Table = kinds.get(kind) ?? new Map()
  kinds.set(kind, table)
  return table
}

const sizes = new Map<string, number>()

/** Updates the in-memory copy after a write to the database. */
function updateMemory({kind, key, value}: Change, text = ''): void {
  const table = tableOf(kind)
  const size = value === undefined ? 0 : key.length + text.length
  sizes.set(kind, (sizes.get(kind) ?? 0) + size - (table.get(key)?.size ?? 0))
  table.delete(key) // moves the key to the end, so that the oldest comes first
  if (value !== undefined) table.set(key, {value, size})
}

function deleteOldest(kind: string): void {
  const removed: Change[] = []
  let excess = (sizes.get(kind) ?? 0) - ANONYMOUS_LIMIT
  for (const [key, {size}] of tableOf(kind)) {
    if (excess <= 0) break
    removed.push({kind, key, value: undefined})
    excess -= size
  }
  if (removed.length) store.write(removed)
}

export const store = {
  /** No other process may have the folder open, see dataFolder.ts. */
  open(folder: string): void {
    const file = join(folder, 'listeners.sqlite')
    rmSync(`${file}.lock`, {recursive: true, force: true}) // left behind by a killed process
    database = new sqlite.Database(file)
    // Keep this order and journal mode: with others, the whole file can be corrupted when the process is killed during a write.
    database.exec('PRAGMA locking_mode=EXCLUSIVE')
    database.exec('PRAGMA journal_mode=WAL')
    database.exec('PRAGMA synchronous=NORMAL')
    // Replacing a row gives it a new rowid, so `ORDER BY rowid` restores the order of the writes after a restart.
    database.exec('CREATE TABLE IF NOT EXISTS entry (kind TEXT, key TEXT, value TEXT NOT NULL, PRIMARY KEY (kind, key))')
    if (database.get("SELECT name FROM sqlite_master WHERE name = 'record'")) {
      // Migrates the former table, which did not store that order.
      database.exec('BEGIN; INSERT INTO entry SELECT kind, key, value FROM record; DROP TABLE record; COMMIT')
    }
    for (const row of database.all('SELECT kind, key, value FROM entry ORDER BY rowid')) {
      const text = String(row.value)
      updateMemory({kind: String(row.kind), key: String(row.key), value: JSON.parse(text)}, text)
    }
  },

  close(): void {
    database?.close()
    database = undefined
    kinds.clear()
    sizes.clear()
  },

  get<T>(kind: string, key: string): T | undefined {
    return kinds.get(kind)?.get(key)?.value as T | undefined
  },

  /** All records of a kind whose key begins with the prefix. */
  list<T>(kind: string, prefix = ''): T[] {
    const found: T[] = []
    for (const [key, {value}] of kinds.get(kind) ?? []) if (key.startsWith(prefix)) found.push(value as T)
    return found
  },

  put<T>(kind: string, key: string, value: T): void {
    store.write([{kind, key, value}])
  },

  remove(kind: string, key: string): void {
    store.write([{kind, key, value: undefined}])
  },

  /** Writes all changes in one transaction. An undefined value deletes the record. */
  write(changes: Change[]): void {
    if (!database) throw new Error('The store is closed.')
    const texts = changes.map(({value}) => (value === undefined ? undefined : JSON.stringify(value)))
    database.exec('BEGIN')
    try {
      for (const [index, {kind, key}] of changes.entries()) {
        const text = texts[index]
        if (text === undefined) database.run('DELETE FROM entry WHERE kind = ? AND key = ?', [kind, key])
        else database.run('INSERT OR REPLACE INTO entry VALUES (?, ?, ?)', [kind, key, text])
      }
      database.exec('COMMIT')
    } catch (failure) {
      database.exec('ROLLBACK')
      throw failure
    }
    for (const [index, change] of changes.entries()) updateMemory(change, texts[index])
    for (const kind of new Set(changes.map(change => change.kind))) if (ANONYMOUS.has(kind)) deleteOldest(kind)
  },

  clear(keep: string[] = []): void {
    const changes: Change[] = []
    for (const [kind, records] of kinds) if (!keep.includes(kind)) for (const key of records.keys()) changes.push({kind, key, value: undefined})
    store.write(changes)
  },
}
