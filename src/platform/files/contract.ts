/** Stored streams have localhost URLs with this port, which nothing else uses. */
export const PLAYBACK_PORT = 48219

/** Enough to detect the type of a file. */
export const HEAD_BYTES = 1024

export type FileEntry = {name: string; path: string; size: number}
export type FileDownload = {
  fromUrl: string
  toFile: string
  version?: string // ETag or Last-Modified; without it a download can't be resumed
  connectionTimeout?: number
  onProgress?(done: number, total: number): void
}

export type Files = {
  /** The system continues downloads by itself, after a lost connection and while the application is suspended. */
  resumesDownloads: boolean
  documentsDir: string // "/..." without "file://"
  temporaryDir: string
  exists(path: string): Promise<boolean>
  mkdir(path: string): Promise<void> // creates parent folders too
  remove(path: string): Promise<void> // recursive
  list(dir: string): Promise<FileEntry[]>
  stat(path: string): Promise<{path: string; size: number}>
  head(path: string): Promise<Uint8Array> // the first `HEAD_BYTES`
  download(o: FileDownload): {jobId: number; promise: Promise<void>}
  stopDownload(jobId: number): void
  resolveLocal(uri: string): Promise<string> // returns a URL that views and players can open
}
