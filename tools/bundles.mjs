// Bundles as they ship, and the pages that only people and journeys open.
import {createHash} from 'node:crypto'
import {cpSync, existsSync, mkdirSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync} from 'node:fs'
import {join} from 'node:path'
import {bin, buildFolder, folder, root, run, step} from './steps.mjs'

const quiet = {env: {...process.env, CI: '1', EXPO_NO_TELEMETRY: '1'}}

export function exportBundles(name, platforms, more = []) {
  const to = join(buildFolder, name)
  rmSync(to, {recursive: true, force: true})
  return run(bin('expo'), ['export', ...platforms.flatMap(platform => ['--platform', platform]), '--output-dir', to, ...more], quiet)
}

const compiler = join(root, 'node_modules/hermes-compiler/hermesc', {darwin: 'osx-bin', win32: 'win64-bin'}[process.platform] ?? 'linux64-bin', 'hermesc')

/** Whether the phones' own engine takes the scripts, which the journeys run in another one. */
export async function compilePhones() {
  const compiled = await Promise.all(
    ['android', 'ios'].map(async platform => {
      const scripts = join(buildFolder, 'phones/_expo/static/js', platform)
      return run(compiler, ['-w', '-O0', '-emit-binary', '-out', join(buildFolder, `${platform}.hbc`), join(scripts, readdirSync(scripts)[0])])
    }),
  )
  return compiled.find(({code}) => code !== 0) ?? {code: 0, output: ''}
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
    for (const file of filesOf(join(root, source))) if (!file.endsWith('.test.ts')) hash.update(file).update(readFileSync(file))
  }
  return hash.digest('hex')
}

/** Builds what stands in this folder when a source has changed since the last time. Resolves to whether it is there. */
async function fresh(name, build) {
  const mark = join(buildFolder, name, '.sources')
  const state = stateOfSources()
  if (existsSync(mark) && readFileSync(mark, 'utf8') === state) return true
  const done = await build()
  if (done) writeFileSync(mark, state)
  return done
}

/** What runs on both phones: as text, with readable names for whoever looks for a fault. */
export const freshPhones = () =>
  fresh('phones', () => step('bundles for Android and iOS', () => exportBundles('phones', ['android', 'ios'], ['--no-bytecode', '--no-minify'])))

/** All pages that a browser opens. */
export const freshPages = () => fresh('web', exportPages)

async function exportPages() {
  if (!(await step('bundle for the browser', () => exportBundles('web', ['web'])))) return false
  return step('gallery', () => exportPage('gallery', 'gallery/index.tsx', 'gallery/index.html'))
}
