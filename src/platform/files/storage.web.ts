const parts = (path: string) => path.split('/').filter(Boolean)

/** The origin private file system. Browsers support it on HTTPS and localhost only. */
async function root(): Promise<FileSystemDirectoryHandle> {
  if (!globalThis.navigator?.storage?.getDirectory) throw new Error('No files can be stored here')
  return navigator.storage.getDirectory()
}

export async function directory(path: string, create = false): Promise<FileSystemDirectoryHandle> {
  let found = await root()
  for (const name of parts(path)) found = await found.getDirectoryHandle(name, {create})
  return found
}

export async function within(path: string, create = false): Promise<{parent: FileSystemDirectoryHandle; name: string}> {
  const names = parts(path)
  const name = names.pop() ?? ''
  return {parent: await directory(names.join('/'), create), name}
}

export async function file(path: string): Promise<File> {
  const {parent, name} = await within(path)
  return (await parent.getFileHandle(name)).getFile()
}

export async function entries(parent: FileSystemDirectoryHandle): Promise<(FileSystemFileHandle | FileSystemDirectoryHandle)[]> {
  const found = []
  for await (const entry of parent.values()) found.push(entry)
  return found
}

export const isMissing = (failure: unknown) => failure instanceof DOMException && (failure.name === 'NotFoundError' || failure.name === 'TypeMismatchError')

export async function remove(path: string) {
  try {
    const {parent, name} = await within(path)
    await parent.removeEntry(name, {recursive: true})
  } catch (failure) {
    if (!isMissing(failure)) throw failure
  }
}
