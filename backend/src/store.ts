import {rmSync} from 'node:fs'
import {join} from 'node:path'
import sqlite from 'node-sqlite3-wasm'

// What has to outlive the program: small records by kind and key, all held in memory and written through to one SQLite file.
// A write is committed before it returns. Records are replaced, never changed in place.

export type Change = {kind: string; key: string; value: unknown}
type Database = InstanceType<typeof sqlite.Database>

const kinds = new Map<string, Map<string, unknown>>()
let database: Database | undefined

function tableOf(kind: string): Map<string, unknown> {
  const table = kinds.get(kind) ?? new Map()
  kinds.set(kind, table)
  return table
}

export const store = {
  /** No other process may have the folder open: see dataFolder.ts. */
  open(folder: string): void {
    const file = join(folder, 'listeners.sqlite')
    rmSync(`${file}.lock`, {recursive: true, force: true}) // left behind by a killed process
    database = new sqlite.Database(file)
    // This order, and this journal: with another one the whole file can be lost when the process is killed while it writes.
    database.exec('PRAGMA locking_mode=EXCLUSIVE')
    database.exec('PRAGMA journal_mode=WAL')
    database.exec('PRAGMA synchronous=NORMAL')
    database.exec('CREATE TABLE IF NOT EXISTS record (kind TEXT, key TEXT, value TEXT NOT NULL, PRIMARY KEY (kind, key)) WITHOUT ROWID')
    for (const row of database.all('SELECT kind, key, value FROM record')) {
      tableOf(String(row.kind)).set(String(row.key), JSON.parse(String(row.value)))
    }
  },

  close(): void {
    database?.close()
    database = undefined
    kinds.clear()
  },

  get<T>(kind: string, key: string): T | undefined {
    return kinds.get(kind)?.get(key) as T | undefined
  },

  /** All records of a kind whose key begins with the prefix. */
  list<T>(kind: string, prefix = ''): T[] {
    const found: T[] = []
    for (const [key, value] of kinds.get(kind) ?? []) if (key.startsWith(prefix)) found.push(value as T)
    return found
  },

  put<T>(kind: string, key: string, value: T): void {
    store.write([{kind, key, value}])
  },

  remove(kind: string, key: string): void {
    store.write([{kind, key, value: undefined}])
  },

  /** All of the changes or, when one fails, none. An undefined value removes the record. */
  write(changes: Change[]): void {
    if (!database) throw new Error('The store is closed.')
    database.exec('BEGIN')
    try {
      for (const {kind, key, value} of changes) {
        if (value === undefined) database.run('DELETE FROM record WHERE kind = ? AND key = ?', [kind, key])
        else database.run('INSERT OR REPLACE INTO record VALUES (?, ?, ?)', [kind, key, JSON.stringify(value)])
      }
      database.exec('COMMIT')
    } catch (failure) {
      database.exec('ROLLBACK')
      throw failure
    }
    for (const {kind, key, value} of changes) {
      if (value === undefined) kinds.get(kind)?.delete(key)
      else tableOf(kind).set(key, value)
    }
  },

  clear(keep: string[] = []): void {
    const changes: Change[] = []
    for (const [kind, records] of kinds) if (!keep.includes(kind)) for (const key of records.keys()) changes.push({kind, key, value: undefined})
    store.write(changes)
  },
}
