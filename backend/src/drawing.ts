import {createHash} from 'node:crypto'
import {mkdir, readFile, rename, writeFile} from 'node:fs/promises'
import {join} from 'node:path'
import {Worker} from 'node:worker_threads'
import {fontFiles} from './artwork/typeface.ts'
import {settings} from './settings.ts'

// Turns vector pictures into PNG files. Each is drawn once and kept; its name comes from what it shows, so none is ever stale.

type Waiting = {resolve(png: Buffer): void; reject(failure: Error): void}
type Answer = {id: number; png?: Uint8Array; failure?: string}

const waiting = new Map<number, Waiting>()
const underWay = new Map<string, Promise<Buffer>>()
let renderer: Worker | undefined
let lastId = 0

function startRenderer(): Worker {
  const worker = new Worker(new URL('./renderer.mjs', import.meta.url), {workerData: {fontFiles}, execArgv: []})
  worker.unref() // it does not keep the program alive
  worker.on('message', ({id, png, failure}: Answer) => {
    const {resolve, reject} = waiting.get(id) ?? {}
    waiting.delete(id)
    if (png) resolve?.(Buffer.from(png.buffer, png.byteOffset, png.byteLength))
    else reject?.(new Error(`The picture can't be drawn: ${failure}`))
  })
  worker.on('error', failure => {
    renderer = undefined // the next picture starts another one
    for (const {reject} of waiting.values()) reject(failure)
    waiting.clear()
  })
  return worker
}

function render(svg: string, width: number): Promise<Buffer> {
  renderer ??= startRenderer()
  const id = ++lastId
  renderer.postMessage({id, svg, width})
  return new Promise((resolve, reject) => waiting.set(id, {resolve, reject}))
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
