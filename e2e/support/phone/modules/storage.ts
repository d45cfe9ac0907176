import {closeSync, cpSync, existsSync, mkdirSync, openSync, readdirSync, readFileSync, readSync, renameSync, rmSync, statSync, writeFileSync} from 'node:fs'
import {basename, dirname, join} from 'node:path'
import {fileURLToPath, pathToFileURL} from 'node:url'
import type {Loose} from '../engine'
import type {Phone} from '../phone'
import type {StandIns} from '../standIns'
import {downloadTask} from './downloads'

const WRITE_MS = 1
const BYTES_PER_MS = 100_000 // of flash memory

/** AsyncStorage: results arrive by callback. Both systems finish one request before they start the next. */
function records(phone: Phone) {
  const {engine, records: all} = phone
  let last = Promise.resolve()
  const respond = (callback: (failure: null, result?: Loose) => void, work: () => Loose, ms = 0) => {
    const run = (done: () => void) =>
      engine.later(() => {
        done()
        callback(null, engine.own(work()))
      }, ms)
    last = last.then(() => new Promise<void>(run))
  }
  return {
    multiGet: (keys: string[], callback: Loose) => respond(callback, () => keys.map(key => [key, all.get(key) ?? null])),
    multiSet(pairs: [string, string][], callback: Loose) {
      const bytes = pairs.reduce((sum, [key, value]) => sum + key.length + value.length, 0)
      const write = () => {
        phone.writtenBytes += bytes
        for (const [key, value] of pairs) all.set(key, value)
      }
      respond(callback, write, WRITE_MS + bytes / BYTES_PER_MS)
    },
    multiRemove: (keys: string[], callback: Loose) =>
      respond(
        callback,
        () => {
          for (const key of keys) all.delete(key)
        },
        WRITE_MS,
      ),
    getAllKeys: (callback: Loose) => respond(callback, () => [...all.keys()]),
    clear: (callback: Loose) => respond(callback, () => all.clear()),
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
        if (phone.lockedSecrets.delete(checked(key))) throw new Error('Could not decrypt the value')
        return all.get(key) ?? null
      }),
    setValueWithKeyAsync: (value: string, key: string) => settle(() => void all.set(checked(key), value)),
    deleteValueWithKeyAsync: (key: string) => settle(() => void all.delete(checked(key))),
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
  return Object.assign(new NativeModule(), {
    FileSystemFile: File,
    FileSystemDirectory: Folder,
    FileSystemDownloadTask: downloadTask(phone),
    FileSystemUploadTask: UploadTask,
    documentDirectory: folder('documents'),
    cacheDirectory: folder('cache'),
    bundleDirectory: folder('bundle'),
    appleSharedContainers: {},
    totalDiskSpace: 128e9,
    availableDiskSpace: 64e9,
    info: (uri: string) => engine.own({exists: existsSync(pathOf(uri)), isDirectory: existsSync(pathOf(uri)) ? statSync(pathOf(uri)).isDirectory() : null}),
  })
}

export const storage: StandIns = {RNCAsyncStorage: records, ExpoSecureStore: secrets, FileSystem: files}
