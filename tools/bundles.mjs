// Bundles as they ship, and the pages that only people and journeys open.
import {createHash} from 'node:crypto'
import {cpSync, existsSync, mkdirSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync} from 'node:fs'
import {join} from 'node:path'
import {bin, buildFolder, folder, root, run, step} from './steps.mjs'

const quiet = {env: {...process.env, CI: '1', EXPO_NO_TELEMETRY: '1'}}

export function exportBundles(name, platforms) {
  const to = join(buildFolder, name)
  rmSync(to, {recursive: true, force: true})
  return run(bin('expo'), ['export', ...platforms.flatMap(platform => ['--platform', platform]), '--output-dir', to], quiet)
}

/** A page with an entry of its own, beside the application's: its script and its HTML file. */
export async function exportPage(name, entry, html) {
  const to = folder(join('web', name))
  mkdirSync(to, {recursive: true})
  const made = await run(
    bin('expo'),
    ['export:embed', '--platform', 'web', '--entry-file', entry, '--bundle-output', join(to, `${name}.js`), '--assets-dest', folder('web'), '--dev', 'false'],
    quiet,
  )
  if (made.code === 0) cpSync(join(root, html), join(to, 'index.html'))
  return made
}

const SOURCES = ['src', 'gallery', 'public', 'index.ts', 'app.json', 'app.config.js', 'babel.config.js', 'metro.config.js', 'package-lock.json', '.env']

function* filesOf(path) {
  if (!existsSync(path)) return
  if (!statSync(path).isDirectory()) yield path
  else for (const name of readdirSync(path).sort()) yield* filesOf(join(path, name))
}

/** Changes with any file that the browser's pages are made from. */
function stateOfSources() {
  const hash = createHash('sha256')
  for (const source of SOURCES) {
    for (const file of filesOf(join(root, source))) hash.update(file).update(readFileSync(file))
  }
  return hash.digest('hex')
}

/** All pages that a browser opens, made anew when a source has changed. Resolves to whether they are there. */
export async function freshPages() {
  const mark = join(buildFolder, 'web', '.sources')
  const state = stateOfSources()
  if (existsSync(mark) && readFileSync(mark, 'utf8') === state) return true
  if (!(await step('bundle for the browser', () => exportBundles('web', ['web'])))) return false
  const pages = await Promise.all([
    step('gallery', () => exportPage('gallery', 'gallery/index.tsx', 'gallery/index.html')),
    step('page of the data layer', () => exportPage('data', 'gallery/data/index.tsx', 'gallery/data/index.html')),
  ])
  if (!pages.every(Boolean)) return false
  writeFileSync(mark, state)
  return true
}
