import {vi} from 'vitest'

// An in-memory fake of the browser's file system API.

type Entry = {kind: 'directory' | 'file'; name: string}

const missing = () => new DOMException('Nothing there', 'NotFoundError')

function createFile(name: string) {
  const handle = {
    kind: 'file' as const,
    name,
    content: new Blob(),
    getFile: async () => handle.content,
    async createWritable() {
      const parts: BlobPart[] = []
      return {
        write: async (part: BlobPart) => void parts.push(part),
        close: async () => {
          handle.content = new Blob(parts)
        },
      }
    },
    async move(to: Folder, newName: string) {
      handle.name = newName
      to.entries.set(newName, handle)
    },
  }
  return handle
}

type Folder = Entry & {entries: Map<string, Entry>}
/** Listing a folder with this name waits for the promise. */
type Delay = (folderName: string) => Promise<void> | undefined

function createFolder(name: string, delay: Delay): Folder {
  const entries = new Map<string, Entry>()
  const getHandle = (kind: Entry['kind'], create: (name: string) => Entry) => async (entryName: string, options?: {create?: boolean}) => {
    const entry = entries.get(entryName) ?? (options?.create ? create(entryName) : undefined)
    if (entry?.kind !== kind) throw missing()
    entries.set(entryName, entry)
    return entry
  }
  return Object.assign(
    {kind: 'directory' as const, name, entries},
    {
      getDirectoryHandle: getHandle('directory', folderName => createFolder(folderName, delay)),
      getFileHandle: getHandle('file', createFile),
      values: async function* () {
        await delay(name)
        yield* [...entries.values()]
      },
      async removeEntry(entryName: string) {
        if (!entries.delete(entryName)) throw missing()
      },
    },
  )
}

export const emptyDisk = (delay: Delay = () => undefined) => createFolder('', delay)

export function fakeDisk() {
  const disk = {delay: (() => undefined) as Delay}
  const root = emptyDisk(name => disk.delay(name))
  vi.stubGlobal('navigator', {storage: {getDirectory: async () => root}})
  return disk
}
