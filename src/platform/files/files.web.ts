import {type Files, HEAD_BYTES} from './contract'
import {download} from './download'
import {DOCUMENTS, TEMPORARY} from './localPath'
import {forget, resolveLocal} from './objectUrls'
import {directory, entries, file, isMissing, remove} from './storage'

const running = new Map<number, AbortController>()
let lastJob = 0

export const files: Files = {
  resumesDownloads: false,
  documentsDir: DOCUMENTS,
  temporaryDir: TEMPORARY,
  exists: path =>
    Promise.any([file(path), directory(path)]).then(
      () => true,
      () => false,
    ),
  async mkdir(path) {
    await directory(path, true)
  },
  async remove(path) {
    forget(path)
    await Promise.all([remove(path), remove(`${path}.part`)])
  },
  async list(dir) {
    const found = (await entries(await directory(dir))).filter(({name}) => !name.endsWith('.part'))
    return Promise.all(
      found.map(async entry => ({name: entry.name, path: `${dir}/${entry.name}`, size: entry.kind === 'file' ? (await entry.getFile()).size : 0})),
    )
  },
  async stat(path) {
    try {
      return {path, size: (await file(path)).size}
    } catch (failure) {
      throw isMissing(failure) ? new Error(`No file ${path}`) : failure
    }
  },
  head: async path => new Uint8Array(await (await file(path)).slice(0, HEAD_BYTES).arrayBuffer()),
  download(o) {
    const jobId = ++lastJob
    const stopped = new AbortController()
    running.set(jobId, stopped)
    return {jobId, promise: download(o, stopped).finally(() => running.delete(jobId))}
  },
  stopDownload: jobId => running.get(jobId)?.abort(new Error('Download stopped')),
  resolveLocal,
}
