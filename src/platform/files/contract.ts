/** Stored streams are addressed as if the phone served them, on a port that nobody else uses. */
export const PLAYBACK_PORT = 48219

export type FileEntry = {name: string; path: string; size: number}
export type FileDownload = {fromUrl: string; toFile: string; connectionTimeout?: number; onProgress?(done: number, total: number): void}

export type Files = {
  documentsDir: string // "/..." without "file://"
  temporaryDir: string
  exists(path: string): Promise<boolean>
  mkdir(path: string): Promise<void> // with parents
  remove(path: string): Promise<void> // with content
  list(dir: string): Promise<FileEntry[]>
  stat(path: string): Promise<{path: string; size: number}>
  download(o: FileDownload): {jobId: number; promise: Promise<void>}
  stopDownload(jobId: number): void
  resolveLocal(uri: string): Promise<string> // what a view or player can open
}
