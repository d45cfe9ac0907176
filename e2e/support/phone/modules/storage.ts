import {closeSync, cpSync, existsSync, mkdirSync, openSync, readdirSync, readFileSync, readSync, renameSync, rmSync, statSync, writeFileSync} from 'node:fs'
import {basename, dirname, join} from 'node:path'
import {fileURLToPath, pathToFileURL} from 'node:url'
import type {Loose} from '../engine'
import type {Phone} from '../phone'
import type {StandIns} from '../standIns'
import {downloadTask} from './downloads'

const WRITE_MS = 1
const BYTES_PER_MS = 100_000 // of flash memory

/** Android can store longer values, but not read them: a row must fit into a cursor's window. */
const MAX_ROW_BYTES = 2_000_000

/** AsyncStorage: results arrive by callback. Both systems finish one request before they start the next. */
function records(phone: Phone) {
  const {engine, records: all} = phone
  // iOS has changed its copy in memory before a write fails.
  const unsaved = new Map<string, string | null>()
  let last = Promise.resolve()
  const respond = (callback: (failure: Loose, result?: Loose) => void, work: () => Loose, ms = 0) => {
    const run = (done: () => void) =>
      engine.later(() => {
        done()
        try {
          callback(null, engine.own(work()))
        } catch (failure) {
          const {message} = failure as Error
          callback(engine.own(phone.os === 'ios' ? [{message}] : {message}), null)
        }
      }, ms)
    last = last.then(() => new Promise<void>(run))
  }
  const read = (key: string) => {
    if (phone.failingReads.delete(key)) throw new Error('Could not allocate CursorWindow')
    const value = unsaved.has(key) ? unsaved.get(key) : all.get(key)
    if (phone.os === 'android' && value && value.length > MAX_ROW_BYTES) throw new Error('Row too big to fit into CursorWindow')
    return value ?? null
  }
  const change = (pairs: [string, string | null][]) => {
    if (phone.isDiskFull) {
      if (phone.os === 'ios') for (const [key, value] of pairs) unsaved.set(key, value)
      throw new Error(phone.os === 'ios' ? 'Failed to write manifest file.' : 'database or disk is full (code 13 SQLITE_FULL)')
    }
    for (const [key, value] of pairs) {
      unsaved.delete(key)
      if (value === null) all.delete(key)
      else all.set(key, value)
    }
  }
  return {
    multiGet: (keys: string[], callback: Loose) => respond(callback, () => keys.map(key => [key, read(key)])),
    multiSet(pairs: [string, string][], callback: Loose) {
      const bytes = pairs.reduce((sum, [key, value]) => sum + key.length + value.length, 0)
      const write = () => {
        phone.writtenBytes += bytes
        change(pairs)
      }
      respond(callback, write, WRITE_MS + bytes / BYTES_PER_MS)
    },
    multiRemove: (keys: string[], callback: Loose) => respond(callback, () => change(keys.map(key => [key, null])), WRITE_MS),
    getAllKeys: (callback: Loose) => respond(callback, () => [...all.keys()]),
  }
}

const NAME = /^[\w.-]+$/

function secrets(phone: Phone) {
  const {engine, secrets: all} = phone
  const settle = <T>(work: () => T) => engine.promise(new Promise(resolve => setTimeout(resolve, 1)).then(work))
  const checked = (key: string) => {
    if (!NAME.test(key)) phone.fault(`The protected store cannot take the key "${key}".`)
    return key
  }
  /** Android ignores that a write has failed, and keeps the value until the application ends. */
  const unsaved = new Map<string, string | null>()
  const change = (key: string, value: string | null) => {
    if (phone.isDiskFull && phone.os === 'ios') throw new Error('I/O error.')
    if (phone.isDiskFull) {
      unsaved.set(checked(key), value)
      if (value === null) throw new Error('Could not delete the item from SecureStore')
    } else if (value === null) all.delete(checked(key))
    else all.set(checked(key), value)
  }
  const kinds = [
    'AFTER_FIRST_UNLOCK',
    'AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY',
    'ALWAYS',
    'WHEN_PASSCODE_SET_THIS_DEVICE_ONLY',
    'ALWAYS_THIS_DEVICE_ONLY',
    'WHEN_UNLOCKED',
    'WHEN_UNLOCKED_THIS_DEVICE_ONLY',
  ]
  return {
    ...Object.fromEntries(kinds.map((kind, at) => [kind, at])),
    getValueWithKeyAsync: (key: string) =>
      settle(() => {
        if (phone.failingReads.delete(checked(key))) throw new Error('Could not decrypt the value')
        return (unsaved.has(key) ? unsaved.get(key) : all.get(key)) ?? null
      }),
    setValueWithKeyAsync: (value: string, key: string) => settle(() => change(key, value)),
    deleteValueWithKeyAsync: (key: string) => settle(() => change(key, null)),
  }
}

/** Expo's file system, with real files in the phone's temporary folder. */
function files(phone: Phone) {
  const {engine, disk} = phone
  const {SharedObject, NativeModule} = engine.classes
  const pathOf = (to: Loose): string => fileURLToPath(typeof to === 'string' ? to : to.uri).replace(/\/$/, '')
  const folder = (name: string) => {
    mkdirSync(join(disk, name), {recursive: true})
    return `${pathToFileURL(join(disk, name)).href}/`
  }
  const rethrow = <T>(work: () => T): T => {
    try {
      return work()
    } catch (failure) {
      throw engine.error((failure as Error).message)
    }
  }
  const later = <T>(work: () => T) => engine.promise(Promise.resolve().then(work))
  class Entry extends SharedObject {
    uri: string
    constructor(uri: string) {
      super()
      this.uri = uri.startsWith('file:') ? uri : pathToFileURL(uri).href
    }
    get path() {
      return pathOf(this.uri)
    }
    validatePath() {}
    delete() {
      rethrow(() => rmSync(this.path, {recursive: true}))
    }
    moveSync(to: Loose, o?: Loose) {
      rethrow(() => {
        const target = to instanceof Folder ? join(to.path, basename(this.path)) : pathOf(to)
        if (existsSync(target) && !o?.overwrite) throw new Error(`${target} exists already`)
        renameSync(this.path, target)
        this.uri = pathToFileURL(target).href
      })
    }
    copySync(to: Loose) {
      rethrow(() => cpSync(this.path, to instanceof Folder ? join(to.path, basename(this.path)) : pathOf(to), {recursive: true}))
    }
    move(to: Loose, o?: Loose) {
      return later(() => this.moveSync(to, o))
    }
    copy(to: Loose) {
      return later(() => this.copySync(to))
    }
    rename(name: string) {
      this.moveSync(pathToFileURL(join(dirname(this.path), name)).href)
    }
  }
  class File extends Entry {
    get exists() {
      return existsSync(this.path) && statSync(this.path).isFile()
    }
    get size() {
      return this.exists ? statSync(this.path).size : 0
    }
    info() {
      return engine.own(this.exists ? {exists: true, uri: this.uri, size: this.size} : {exists: false, uri: this.uri})
    }
    create(o?: Loose) {
      rethrow(() => {
        if (o?.intermediates) mkdirSync(dirname(this.path), {recursive: true})
        writeFileSync(this.path, '')
      })
    }
    write(content: Loose, o?: Loose) {
      if (phone.isDiskFull) return later(() => Promise.reject(new Error('write failed: ENOSPC (No space left on device)')))
      return later(() => writeFileSync(this.path, typeof content === 'string' ? Buffer.from(content, o?.encoding) : Buffer.from(content)))
    }
    open() {
      return new FileHandle(rethrow(() => openSync(this.path, 'r')))
    }
    textSync() {
      return rethrow(() => readFileSync(this.path, 'utf8'))
    }
    text() {
      return later(() => this.textSync())
    }
    base64Sync() {
      return rethrow(() => readFileSync(this.path, 'base64'))
    }
    base64() {
      return later(() => this.base64Sync())
    }
  }
  class FileHandle extends SharedObject {
    private descriptor: number | null
    constructor(descriptor: number) {
      super()
      this.descriptor = descriptor
    }
    readBytes(length: number) {
      return later(() => {
        if (this.descriptor === null) throw new Error('Unable to read from a file handle: file handle is closed')
        const content = Buffer.alloc(length)
        return engine.bytes(content.subarray(0, readSync(this.descriptor, content)))
      })
    }
    close() {
      if (this.descriptor !== null) closeSync(this.descriptor)
      this.descriptor = null
    }
  }
  class Folder extends Entry {
    get exists() {
      return existsSync(this.path) && statSync(this.path).isDirectory()
    }
    get size() {
      return this.exists ? 0 : null
    }
    info() {
      return engine.own({exists: this.exists, uri: this.uri})
    }
    create(o?: Loose) {
      rethrow(() => mkdirSync(this.path, {recursive: Boolean(o?.intermediates || o?.idempotent)}))
    }
    listAsRecords() {
      return rethrow(() =>
        engine.own(
          readdirSync(this.path, {withFileTypes: true}).map(entry => ({
            isDirectory: entry.isDirectory(),
            uri: pathToFileURL(join(this.path, entry.name)).href,
          })),
        ),
      )
    }
  }
  class UploadTask extends SharedObject {}
  const module = Object.assign(new NativeModule(), {
    FileSystemFile: File,
    FileSystemDirectory: Folder,
    FileSystemDownloadTask: downloadTask(phone),
    FileSystemUploadTask: UploadTask,
    documentDirectory: folder('documents'),
    cacheDirectory: folder('cache'),
    bundleDirectory: folder('bundle'),
    appleSharedContainers: {},
    totalDiskSpace: 128e9,
    info: (uri: string) => engine.own({exists: existsSync(pathOf(uri)), isDirectory: existsSync(pathOf(uri)) ? statSync(pathOf(uri)).isDirectory() : null}),
  })
  return Object.defineProperty(module, 'availableDiskSpace', {get: () => (phone.isDiskFull ? 0 : 64e9)})
}

export const storage: StandIns = {RNCAsyncStorage: records, ExpoSecureStore: secrets, FileSystem: files}
