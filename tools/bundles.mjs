// Builds the production bundles, and the extra pages for the gallery and the benchmarks.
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

/** Compiles the phone bundles with Hermes, since the end-to-end tests run them in another engine. */
export async function compileWithHermes() {
  const compiled = await Promise.all(
    ['android', 'ios'].map(async platform => {
      const scripts = join(buildFolder, 'phones/_expo/static/js', platform)
      return run(compiler, ['-w', '-O0', '-emit-binary', '-out', join(buildFolder, `${platform}.hbc`), join(scripts, readdirSync(scripts)[0])])
    }),
  )
  return compiled.find(({code}) => code !== 0) ?? {code: 0, output: ''}
}

/** Builds a separate web page from its entry file and its HTML file. */
export async function exportPage(name, entry, html) {
  const to = folder(join('web', name))
  mkdirSync(to, {recursive: true})
  const result = await run(
    bin('expo'),
    ['export:embed', '--platform', 'web', '--entry-file', entry, '--bundle-output', join(to, `${name}.js`), '--assets-dest', folder('web'), '--dev', 'false'],
    quiet,
  )
  if (result.code === 0) cpSync(join(root, html), join(to, 'index.html'))
  return result
}

const SOURCES = ['src', 'gallery', 'public', 'index.ts', 'app.json', 'app.config.js', 'babel.config.js', 'metro.config.js', 'package-lock.json', '.env']

function* filesOf(path) {
  if (!existsSync(path)) return
  if (!statSync(path).isDirectory()) yield path
  else for (const name of readdirSync(path).sort()) yield* filesOf(join(path, name))
}

/** A hash of all source files of the bundles. */
function hashSources() {
  const hash = createHash('sha256')
  for (const source of SOURCES) {
    for (const file of filesOf(join(root, source))) if (!file.endsWith('.test.ts')) hash.update(file).update(readFileSync(file))
  }
  return hash.digest('hex')
}

/** Builds a folder, or reuses the last build when no source file has changed. Resolves to false when the build fails. */
async function buildIfChanged(name, build) {
  const mark = join(buildFolder, name, '.sources')
  const state = hashSources()
  if (existsSync(mark) && readFileSync(mark, 'utf8') === state) return true
  const done = await build()
  if (done) writeFileSync(mark, state)
  return done
}

/** The bundles for both phone systems, not minified, so that stack traces are readable. */
export const freshPhones = () =>
  buildIfChanged('phones', () => step('bundles for Android and iOS', () => exportBundles('phones', ['android', 'ios'], ['--no-bytecode', '--no-minify'])))

/** All web pages. */
export const freshPages = () => buildIfChanged('web', exportPages)

async function exportPages() {
  if (!(await step('bundle for the browser', () => exportBundles('web', ['web'])))) return false
  return step('gallery', () => exportPage('gallery', 'gallery/index.tsx', 'gallery/index.html'))
}
