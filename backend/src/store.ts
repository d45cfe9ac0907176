import {rmSync} from 'node:fs'
import {join} from 'node:path'
import sqlite from 'node-sqlite3-wasm'

// What has to outlive the program: small records by kind and key, all held in memory and written through to one SQLite file.
// A write is committed before it returns. Records are replaced, never changed in place.

export type Change = {kind: string; key: string; value: unknown}
type Database = InstanceType<typeof sqlite.Database>
type Table = Map<string, {value: unknown; size: number}>

/** Kinds that anybody may write without signing in. Each has this much room, in characters; beyond it the oldest records go. */
const ANONYMOUS = new Set(['link', 'consent', 'dismissal'])
const ANONYMOUS_ROOM = 8_000_000

const kinds = new Map<string, Table>()
let database: Database | undefined

function tableOf(kind: string): Table {
  const table: Table = kinds.get(kind) ?? new Map()
  kinds.set(kind, table)
  return table
}

const roomTaken = new Map<string, number>()

/** Changes what is held in memory, after the file. */
function hold({kind, key, value}: Change, text = ''): void {
  const table = tableOf(kind)
  const size = value === undefined ? 0 : key.length + text.length
  roomTaken.set(kind, (roomTaken.get(kind) ?? 0) + size - (table.get(key)?.size ?? 0))
  table.delete(key) // the latest stand last
  if (value !== undefined) table.set(key, {value, size})
}

function makeRoom(kind: string): void {
  const removed: Change[] = []
  let excess = (roomTaken.get(kind) ?? 0) - ANONYMOUS_ROOM
  for (const [key, {size}] of tableOf(kind)) {
    if (excess <= 0) break
    removed.push({kind, key, value: undefined})
    excess -= size
  }
  if (removed.length) store.write(removed)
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
    // Its rows are numbered as they are written: the latest stand last after a restart too.
    database.exec('CREATE TABLE IF NOT EXISTS entry (kind TEXT, key TEXT, value TEXT NOT NULL, PRIMARY KEY (kind, key))')
    if (database.get("SELECT name FROM sqlite_master WHERE name = 'record'")) {
      // Written before there was an order.
      database.exec('BEGIN; INSERT INTO entry SELECT kind, key, value FROM record; DROP TABLE record; COMMIT')
    }
    for (const row of database.all('SELECT kind, key, value FROM entry ORDER BY rowid')) {
      const text = String(row.value)
      hold({kind: String(row.kind), key: String(row.key), value: JSON.parse(text)}, text)
    }
  },

  close(): void {
    database?.close()
    database = undefined
    kinds.clear()
    roomTaken.clear()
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

  /** All of the changes or, when one fails, none. An undefined value removes the record. */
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
    for (const [index, change] of changes.entries()) hold(change, texts[index])
    for (const kind of new Set(changes.map(change => change.kind))) if (ANONYMOUS.has(kind)) makeRoom(kind)
  },

  clear(keep: string[] = []): void {
    const changes: Change[] = []
    for (const [kind, records] of kinds) if (!keep.includes(kind)) for (const key of records.keys()) changes.push({kind, key, value: undefined})
    store.write(changes)
  },
}
