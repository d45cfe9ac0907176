import {appendFileSync, mkdirSync, renameSync, rmSync, truncateSync, writeFileSync} from 'node:fs'
import {dirname, join} from 'node:path'
import {setTimeout as sleep} from 'node:timers/promises'
import {fileURLToPath, pathToFileURL} from 'node:url'
import type {Loose} from '../engine'
import type {Phone} from '../phone'
import {ownRequest, request} from './network'

type Progress = (bytesWritten: number, totalBytes: number) => void

const RETRY_MS = 100
/** How long iOS lets a suspended application work on its finished downloads. */
const WAKE_MS = 300

const pathOf = (to: Loose): string => fileURLToPath(to.uri)

/** The process of iOS that downloads files for applications. It continues after a lost connection, and while the application is suspended or ended. */
class SystemDownloads {
  private running = 0
  private finished: (() => void)[] = []

  constructor(private readonly phone: Phone) {}

  /** Resolves with the response's status, once the application may move the file. */
  async load(url: string, headers: Record<string, string>, file: string, signal: AbortSignal, onProgress: Progress): Promise<number> {
    const {phone} = this
    // What an application starts in the background waits for a better moment.
    while (phone.appState === 'background' && !signal.aborted) await sleep(RETRY_MS)
    this.running++
    const status = await this.receive(url, headers, file, signal, onProgress).finally(() => this.running--)
    await new Promise<void>(resolve => {
      this.finished.push(resolve)
      this.deliver()
    })
    return status
  }

  private async receive(url: string, headers: Record<string, string>, file: string, signal: AbortSignal, onProgress: Progress): Promise<number> {
    let received = 0
    for (;;) {
      try {
        const response = await request(this.phone, url, {headers: {...headers, ...(received > 0 && {range: `bytes=${received}-`})}, signal})
        if (!response.ok) return response.status
        if (received === 0) writeFileSync(file, '')
        const total = received + Number(response.headers.get('content-length') ?? -1)
        for await (const part of response.body ?? []) {
          appendFileSync(file, part)
          received += part.length
          onProgress(received, total)
        }
        return response.status
      } catch {
        if (signal.aborted || this.phone.isDestroyed) throw new Error('Download was cancelled')
      }
      await sleep(RETRY_MS)
    }
  }

  /** Wakes a suspended application only when all of its downloads are over. */
  private deliver(): void {
    const {phone} = this
    const {engine} = phone
    if (engine.isSuspended && this.running > 0) return
    if (engine.isSuspended) {
      phone.wake()
      setTimeout(() => phone.appState === 'background' && phone.engine === engine && phone.stopRunning(), WAKE_MS)
    }
    for (const resolve of this.finished.splice(0)) resolve()
  }
}

const systems = new WeakMap<Phone, SystemDownloads>()

/** The class behind Expo's download tasks. */
export function downloadTask(phone: Phone): Loose {
  const {engine} = phone
  const {SharedObject} = engine.classes
  const system = systems.get(phone) ?? new SystemDownloads(phone)
  systems.set(phone, system)

  class Task extends SharedObject {
    readonly abortController = new AbortController()
    emitProgress: Progress = (bytesWritten, totalBytes) => {
      if (!engine.isSuspended) engine.enter(() => this.emit('progress', engine.own({bytesWritten, totalBytes})))
    }
  }

  class IosTask extends Task {
    start(url: string, to: Loose, o?: Loose) {
      return engine.promise(this.run(url, to, o))
    }
    cancel() {
      this.abortController.abort()
    }
    private async run(url: string, to: Loose, o: Loose): Promise<string> {
      const temporary = join(phone.disk, `CFNetworkDownload_${engine.uuid()}.tmp`)
      const status = await system.load(url, o?.headers ?? {}, temporary, this.abortController.signal, this.emitProgress)
      if (!engine.isRunning) throw new Error('Nobody waits for this file') // the process that started the download has ended
      if (status >= 300) throw new Error(`Unable to download a file: server returned HTTP ${status}`)
      const target = pathOf(to)
      rmSync(target, {force: true})
      mkdirSync(dirname(target), {recursive: true})
      renameSync(temporary, target)
      return pathToFileURL(target).href
    }
  }

  class AndroidTask extends Task {
    start(url: string, to: Loose, o?: Loose) {
      return engine.promise(this.run(url, to, o, 0))
    }
    resume(url: string, to: Loose, from: string, o?: Loose) {
      return engine.promise(this.run(url, to, o, Number(from)))
    }
    cancel() {
      this.abortController.abort()
    }
    private async run(url: string, to: Loose, o: Loose, offset: number): Promise<string> {
      const {signal} = this.abortController
      try {
        const response = await ownRequest(phone, url, {headers: {...o?.headers, ...(offset > 0 && {range: `bytes=${offset}-`})}, signal})
        if (!response.ok) throw new Error(`HTTP ${response.status}`)
        const file = pathOf(to)
        let written = response.status === 206 ? offset : 0
        const total = written + Number(response.headers.get('content-length') ?? -1)
        mkdirSync(dirname(file), {recursive: true})
        if (written > 0) truncateSync(file, written)
        else writeFileSync(file, '')
        for await (const part of response.body ?? []) {
          if (!engine.isRunning) break // the application has been killed
          appendFileSync(file, part)
          written += part.length
          this.emitProgress(written, total)
        }
        return to.uri
      } catch (failure) {
        if (signal.aborted) return new Promise(() => undefined) // a cancelled task may never settle
        throw new Error(`Unable to download a file: ${(failure as Error).message}`)
      }
    }
  }
  return phone.os === 'ios' ? IosTask : AndroidTask
}
