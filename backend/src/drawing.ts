import {type ChildProcess, fork} from 'node:child_process'
import {createHash} from 'node:crypto'
import {mkdir, readFile, rename, writeFile} from 'node:fs/promises'
import {join} from 'node:path'
import {fileURLToPath} from 'node:url'
import {fontFiles} from './artwork/typeface.ts'
import {settings} from './settings.ts'

// Turns vector pictures into PNG files. Each is drawn once and kept; its name comes from what it shows, so none is ever stale.

type Job = {svg: string; width: number; resolve(png: Buffer): void; reject(failure: Error): void}

const jobs: Job[] = []
const underWay = new Map<string, Promise<Buffer>>()
let renderer: ChildProcess | undefined

function startRenderer(): ChildProcess {
  const program = fork(fileURLToPath(new URL('./renderer.mjs', import.meta.url)), {
    serialization: 'advanced',
    execArgv: [],
    stdio: ['ignore', 'ignore', 'ignore', 'ipc'],
  })
  program.on('message', png => {
    jobs.shift()?.resolve(Buffer.from(png as Uint8Array))
    drawNext()
  })
  program.on('exit', () => {
    renderer = undefined
    jobs.shift()?.reject(new Error('The picture can’t be drawn.'))
    drawNext()
  })
  // It does not keep the server alive, and ends with it.
  program.unref()
  program.channel?.unref()
  return program
}

/** The first job is the one under way. */
function drawNext(): void {
  const job = jobs[0]
  if (!job) return
  renderer ??= startRenderer()
  renderer.send({svg: job.svg, width: job.width, fontFiles})
}

function render(svg: string, width: number): Promise<Buffer> {
  return new Promise((resolve, reject) => {
    jobs.push({svg, width, resolve, reject})
    if (jobs.length === 1) drawNext()
  })
}

async function drawAndKeep(svg: string, width: number, file: string): Promise<Buffer> {
  const png = await render(svg, width)
  await mkdir(join(file, '..'), {recursive: true})
  await writeFile(`${file}.part`, png)
  await rename(`${file}.part`, file)
  return png
}

export async function draw(svg: string, width: number): Promise<Buffer> {
  const name = `${createHash('sha256').update(svg).digest('base64url').slice(0, 24)}-${width}.png`
  const file = join(settings.dataDir, 'pictures', name)
  const kept = await readFile(file).catch(() => undefined)
  if (kept) return kept
  const drawing = underWay.get(name) ?? drawAndKeep(svg, width, file).finally(() => underWay.delete(name))
  underWay.set(name, drawing)
  return drawing
}
