/** Stored streams are addressed as if the phone served them, on a port that nobody else uses. */
export const PLAYBACK_PORT = 48219

/** Enough to tell what kind of file it is. */
export const HEAD_BYTES = 1024

export type FileEntry = {name: string; path: string; size: number}
export type FileDownload = {
  fromUrl: string
  toFile: string
  version?: string // the server's name for the file's content; only with one does a download go on where an earlier try stopped
  connectionTimeout?: number
  onProgress?(done: number, total: number): void
}

export type Files = {
  documentsDir: string // "/..." without "file://"
  temporaryDir: string
  exists(path: string): Promise<boolean>
  mkdir(path: string): Promise<void> // with parents
  remove(path: string): Promise<void> // with content
  list(dir: string): Promise<FileEntry[]>
  stat(path: string): Promise<{path: string; size: number}>
  head(path: string): Promise<Uint8Array> // the first `HEAD_BYTES`
  download(o: FileDownload): {jobId: number; promise: Promise<void>}
  stopDownload(jobId: number): void
  resolveLocal(uri: string): Promise<string> // what a view or player can open
}
