import {Directory, DownloadTask, File, FileMode, Paths} from 'expo-file-system'
import {Platform} from 'react-native'
import {type FileDownload, type Files, HEAD_BYTES} from './contract'

const toPath = (uri: string) => decodeURIComponent(uri.replace(/^file:\/\//, '')).replace(/\/$/, '')
const toUri = (path: string) => `file://${path.split('/').map(encodeURIComponent).join('/')}`

const fileAt = (path: string) => new File(toUri(path))
const folderAt = (path: string) => new Directory(toUri(path))
const partOf = (path: string) => fileAt(`${path}.part`)

const stops = new Map<number, (reason?: string) => void>()
let lastJob = 0

/** Resumes on Android only, where the ".part" file contains the received bytes. iOS keeps them elsewhere, and loses them when it ends the application. */
function createTask({fromUrl, toFile, version, onProgress}: FileDownload): DownloadTask {
  const part = partOf(toFile)
  const options = {onProgress: ({bytesWritten, totalBytes}: {bytesWritten: number; totalBytes: number}) => onProgress?.(bytesWritten, totalBytes)}
  if (Platform.OS === 'android' && version && part.exists && part.size > 0) {
    const headers = {'If-Range': version}
    return DownloadTask.fromSavable({url: fromUrl, fileUri: part.uri, isDirectory: false, resumeData: String(part.size), headers}, options)
  }
  if (part.exists) part.delete()
  return new DownloadTask(fromUrl, part, options)
}

async function run(task: DownloadTask, toFile: string) {
  try {
    const part = await (task.state === 'paused' ? task.resumeAsync() : task.downloadAsync())
    if (!part) throw new Error('Download stopped')
    await part.move(fileAt(toFile), {overwrite: true})
  } catch (error) {
    // Range not satisfiable: the server's file has changed. The next attempt starts from zero.
    if (String(error).includes('HTTP 416')) partOf(toFile).delete()
    throw error
  }
}

function start(jobId: number, o: FileDownload): Promise<void> {
  let connectionTimer: ReturnType<typeof setTimeout> | undefined
  const onProgress: FileDownload['onProgress'] = (done, total) => {
    clearTimeout(connectionTimer)
    o.onProgress?.(done, total)
  }
  return new Promise<void>((resolve, reject) => {
    const task = createTask({...o, onProgress})
    const stop = (reason = 'Download stopped') => {
      task.cancel()
      reject(new Error(reason)) // on Android a cancelled task may never settle
    }
    stops.set(jobId, stop)
    const {connectionTimeout} = o
    if (connectionTimeout) connectionTimer = setTimeout(() => stop(`No answer within ${connectionTimeout} ms`), connectionTimeout)
    run(task, o.toFile).then(resolve, reject)
  }).finally(() => {
    clearTimeout(connectionTimer)
    stops.delete(jobId)
  })
}

export const files: Files = {
  resumesDownloads: Platform.OS === 'ios',
  get documentsDir() {
    return toPath(Paths.document.uri)
  },
  get temporaryDir() {
    return toPath(Paths.cache.uri)
  },
  exists: async path => Paths.info(toUri(path)).exists,
  mkdir: async path => folderAt(path).create({intermediates: true, idempotent: true}),
  async remove(path) {
    for (const entry of [fileAt(path), folderAt(path), partOf(path)]) if (entry.exists) entry.delete()
  },
  list: async dir =>
    folderAt(dir)
      .list()
      .map(entry => ({name: entry.name, path: toPath(entry.uri), size: entry.size ?? 0}))
      .filter(({name}) => !name.endsWith('.part')),
  async stat(path) {
    const {exists, size = 0} = fileAt(path).info()
    if (!exists) throw new Error(`No file ${path}`)
    return {path, size}
  },
  async head(path) {
    const handle = fileAt(path).open(FileMode.ReadOnly)
    try {
      return await handle.readBytes(HEAD_BYTES)
    } finally {
      handle.close()
    }
  },
  download(o) {
    const jobId = ++lastJob
    return {jobId, promise: start(jobId, o)}
  },
  stopDownload: jobId => stops.get(jobId)?.(),
  resolveLocal: async uri => uri,
}
