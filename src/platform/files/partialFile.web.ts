import {directory, entries, remove, within} from './storage'

// Browsers save a file only when its stream is closed. So a download is stored in pieces, and closing the page loses one piece at most.
const PIECE_BYTES = 4 * 1024 * 1024

type Movable = FileSystemFileHandle & {move(to: FileSystemDirectoryHandle, name: string): Promise<void>}

export type PartialFile = {
  done: number
  total: number | null
  append(bytes: ReadableStream<Uint8Array<ArrayBuffer>>, total: number, onBytes: (done: number) => void): Promise<void>
  restart(): Promise<void>
  finish(): Promise<void>
}

/** The incomplete `toFile`: a folder "name.part" of pieces, each named by its start offset and the total length. */
export async function partialFile(toFile: string): Promise<PartialFile> {
  const folder = `${toFile}.part`
  const pieces = (await entries(await directory(folder, true)))
    .filter(entry => entry.kind === 'file')
    .map(entry => ({entry, start: Number(entry.name.split('-')[0]), total: Number(entry.name.split('-')[1])}))
    .sort((a, b) => a.start - b.start)

  let done = 0
  const kept: FileSystemFileHandle[] = []
  for (const {entry, start} of pieces) {
    const {size} = await entry.getFile()
    if (start !== done || size === 0) continue // never closed, or left from an aborted attempt
    kept.push(entry)
    done += size
  }

  const partial: PartialFile = {
    done,
    total: kept.length > 0 ? (pieces[0]?.total ?? null) : null,
    async append(bytes, total, onBytes) {
      const parent = await directory(folder, true)
      const reader = bytes.getReader()
      let piece: FileSystemWritableFileStream | undefined
      let room = 0
      try {
        for (let read = await reader.read(); !read.done; read = await reader.read()) {
          if (!piece) {
            const handle = await parent.getFileHandle(`${partial.done}-${total}`, {create: true})
            kept.push(handle)
            piece = await handle.createWritable()
            room = PIECE_BYTES
          }
          await piece.write(read.value)
          partial.done += read.value.length
          room -= read.value.length
          onBytes(partial.done)
          if (room > 0) continue
          await piece.close()
          piece = undefined
        }
      } finally {
        await piece?.close()
      }
    },
    async restart() {
      await remove(folder)
      kept.length = 0
      partial.done = 0
      partial.total = null
    },
    async finish() {
      const {parent, name} = await within(toFile, true)
      let whole = kept[0]
      if (!whole || kept.length > 1) {
        whole = await (await directory(folder, true)).getFileHandle('whole', {create: true})
        const joined = await whole.createWritable()
        for (const piece of kept) await joined.write(await piece.getFile())
        await joined.close()
      }
      await (whole as Movable).move(parent, name)
      await remove(folder)
    },
  }
  return partial
}
