import {type ChildProcess, fork} from 'node:child_process'
import {createHash} from 'node:crypto'
import {existsSync, mkdirSync} from 'node:fs'
import {dirname, join} from 'node:path'
import {fileURLToPath} from 'node:url'
import {fontFiles} from './artwork/typeface.ts'
import {settings} from './settings.ts'

// Renders SVG to PNG files, in child processes. The file name is a hash of the SVG, so a cached file is never stale.

type Job = {svg: string; width: number; file: string; resolve(): void; reject(failure: Error): void}

const RENDERERS = 2
const IDLE_TIMEOUT = 5000

const queue: Job[] = []
const pending = new Map<string, Promise<void>>()
/** The child processes, each with its current job. */
const renderers = new Map<ChildProcess, Job | undefined>()
let idleTimer: NodeJS.Timeout | undefined

function startRenderer(): ChildProcess {
  const file = fileURLToPath(new URL('./renderer.mjs', import.meta.url))
  const renderer = fork(file, {execArgv: [], stdio: ['ignore', 'ignore', 'ignore', 'ipc']})
  renderer.on('message', () => {
    renderers.get(renderer)?.resolve()
    renderers.set(renderer, undefined)
    startJobs()
  })
  renderer.on('exit', () => {
    renderers.get(renderer)?.reject(new Error('The picture can’t be drawn.'))
    renderers.delete(renderer)
    startJobs()
  })
  // A running renderer does not keep the server process alive.
  renderer.unref()
  renderer.channel?.unref()
  return renderer
}

function startJobs(): void {
  while (queue.length) {
    const free = [...renderers].find(([, job]) => !job)?.[0] ?? (renderers.size < RENDERERS ? startRenderer() : undefined)
    const job = free && queue.shift()
    if (!job) return
    renderers.set(free, job)
    free.send({svg: job.svg, width: job.width, file: job.file, fontFiles})
  }
  clearTimeout(idleTimer)
  idleTimer = setTimeout(stopIdleRenderers, IDLE_TIMEOUT).unref()
}

/** Stops idle renderers to free their memory. */
function stopIdleRenderers(): void {
  for (const [renderer, job] of renderers) {
    if (job) continue
    renderers.delete(renderer)
    renderer.disconnect()
  }
}

function enqueue(svg: string, width: number, file: string): Promise<void> {
  mkdirSync(dirname(file), {recursive: true})
  return new Promise((resolve, reject) => {
    queue.push({svg, width, file, resolve, reject})
    startJobs()
  })
}

/** Returns the path of the PNG file, rendering it on the first request. */
export async function renderPng(svg: string, width: number): Promise<string> {
  const name = `${createHash('sha256').update(svg).digest('base64url').slice(0, 24)}-${width}.png`
  const file = join(settings.dataDir, 'pictures', name)
  if (existsSync(file)) return file
  const rendering = pending.get(file) ?? enqueue(svg, width, file).finally(() => pending.delete(file))
  pending.set(file, rendering)
  await rendering
  return file
}
