import {type ChildProcess, fork} from 'node:child_process'
import {createHash} from 'node:crypto'
import {existsSync, mkdirSync} from 'node:fs'
import {dirname, join} from 'node:path'
import {fileURLToPath} from 'node:url'
import {fontFiles} from './artwork/typeface.ts'
import {settings} from './settings.ts'

// Turns vector pictures into PNG files. Each is drawn once and kept; its name comes from what it shows, so none is ever stale.

type Job = {svg: string; width: number; file: string; resolve(): void; reject(failure: Error): void}

const RENDERERS = 2
const LEAVE_AFTER = 5000

const queue: Job[] = []
const underWay = new Map<string, Promise<void>>()
/** What each renderer is drawing. */
const renderers = new Map<ChildProcess, Job | undefined>()
let leaving: NodeJS.Timeout | undefined

function startRenderer(): ChildProcess {
  const file = fileURLToPath(new URL('./renderer.mjs', import.meta.url))
  const renderer = fork(file, {execArgv: [], stdio: ['ignore', 'ignore', 'ignore', 'ipc']})
  renderer.on('message', () => {
    renderers.get(renderer)?.resolve()
    renderers.set(renderer, undefined)
    drawNext()
  })
  renderer.on('exit', () => {
    renderers.get(renderer)?.reject(new Error('The picture can’t be drawn.'))
    renderers.delete(renderer)
    drawNext()
  })
  // It does not keep the server alive, and ends with it.
  renderer.unref()
  renderer.channel?.unref()
  return renderer
}

function drawNext(): void {
  while (queue.length) {
    const free = [...renderers].find(([, job]) => !job)?.[0] ?? (renderers.size < RENDERERS ? startRenderer() : undefined)
    const job = free && queue.shift()
    if (!job) return
    renderers.set(free, job)
    free.send({svg: job.svg, width: job.width, file: job.file, fontFiles})
  }
  clearTimeout(leaving)
  leaving = setTimeout(dismiss, LEAVE_AFTER).unref()
}

/** Renderers without work give their memory back. */
function dismiss(): void {
  for (const [renderer, job] of renderers) {
    if (job) continue
    renderers.delete(renderer)
    renderer.disconnect()
  }
}

function render(svg: string, width: number, file: string): Promise<void> {
  mkdirSync(dirname(file), {recursive: true})
  return new Promise((resolve, reject) => {
    queue.push({svg, width, file, resolve, reject})
    drawNext()
  })
}

/** The PNG file of a vector picture. */
export async function draw(svg: string, width: number): Promise<string> {
  const name = `${createHash('sha256').update(svg).digest('base64url').slice(0, 24)}-${width}.png`
  const file = join(settings.dataDir, 'pictures', name)
  if (existsSync(file)) return file
  const drawing = underWay.get(file) ?? render(svg, width, file).finally(() => underWay.delete(file))
  underWay.set(file, drawing)
  await drawing
  return file
}
