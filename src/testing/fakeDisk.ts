import {vi} from 'vitest'

// For tests: the files of a browser, kept in memory.

type Place = {kind: 'directory' | 'file'; name: string}

const missing = () => new DOMException('Nothing there', 'NotFoundError')

function createFile(name: string) {
  const handle = {
    kind: 'file' as const,
    name,
    content: new Blob(),
    getFile: async () => handle.content,
    async createWritable() {
      const written: BlobPart[] = []
      return {
        write: async (part: BlobPart) => void written.push(part),
        close: async () => {
          handle.content = new Blob(written)
        },
      }
    },
    async move(to: Folder, newName: string) {
      handle.name = newName
      to.places.set(newName, handle)
    },
  }
  return handle
}

type Folder = Place & {places: Map<string, Place>}
/** Resolves once a folder of this name may be listed. */
type Delay = (folderName: string) => Promise<void> | undefined

function createFolder(name: string, delay: Delay): Folder {
  const places = new Map<string, Place>()
  const take = (kind: Place['kind'], create: (name: string) => Place) => async (wanted: string, options?: {create?: boolean}) => {
    const place = places.get(wanted) ?? (options?.create ? create(wanted) : undefined)
    if (place?.kind !== kind) throw missing()
    places.set(wanted, place)
    return place
  }
  return Object.assign(
    {kind: 'directory' as const, name, places},
    {
      getDirectoryHandle: take('directory', wanted => createFolder(wanted, delay)),
      getFileHandle: take('file', createFile),
      values: async function* () {
        await delay(name)
        yield* [...places.values()]
      },
      async removeEntry(wanted: string) {
        if (!places.delete(wanted)) throw missing()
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
