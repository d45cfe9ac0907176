// What the commands of package.json share. Plain Node: nothing is installed yet when this file runs first.
import {spawn} from 'node:child_process'
import {createHash} from 'node:crypto'
import {existsSync, mkdirSync, readFileSync, writeFileSync} from 'node:fs'
import {createServer} from 'node:net'
import {dirname, join} from 'node:path'
import {fileURLToPath} from 'node:url'

export const root = join(dirname(fileURLToPath(import.meta.url)), '..')
export const buildFolder = join(root, '.build')
const wide = process.stdout.isTTY && !process.env.CI

/** Ends the command with one sentence that says what to do. */
export function giveUp(sentence) {
  console.error(`\n${sentence}`)
  process.exit(1)
}

/** The build settings, as environment variables. */
export function loadSettings() {
  const file = join(root, '.env')
  if (!existsSync(file)) giveUp('The build settings are missing: bring back the file .env.')
  process.loadEnvFile(file)
}

const running = new Set()

/** Starts a program of its own process group, so that its children end with it. */
export function start(command, args, options = {}) {
  const child = spawn(command, args, {cwd: root, stdio: ['ignore', 'pipe', 'pipe'], detached: true, ...options})
  running.add(child)
  child.once('exit', () => running.delete(child))
  return child
}

function stopAll() {
  for (const child of running) {
    try {
      process.kill(-child.pid, 'SIGTERM')
    } catch {
      // It has ended by itself.
    }
  }
}
process.on('exit', stopAll)
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => process.exit(signal === 'SIGINT' ? 130 : 143))

/** Runs a program to its end: its exit code and all it printed. */
export function run(command, args, options) {
  return new Promise(resolve => {
    const child = start(command, args, options)
    let output = ''
    for (const stream of [child.stdout, child.stderr]) stream?.on('data', text => (output += text))
    child.once('error', failure => resolve({code: 1, output: String(failure.message)}))
    child.once('close', code => resolve({code: code ?? 1, output}))
  })
}

/** One line a step: its name while it runs, and how long it took. Its output is shown only when it fails. */
export async function step(name, work) {
  const from = Date.now()
  const seconds = () => `${((Date.now() - from) / 1000).toFixed(1)} s`
  const ticking = wide && setInterval(() => process.stdout.write(`\r  … ${name}  ${seconds()} `), 200)
  const {code, output} = await work()
  clearInterval(ticking)
  process.stdout.write(`${wide ? '\r' : ''}  ${code ? '✗' : '✓'} ${name}  ${seconds()}    \n`)
  if (code) console.error(`\n${output.trim()}\n`)
  return code === 0
}

/** Packages are installed when the lock file has changed since the last time. */
export async function install() {
  const [major, minor, patch] = process.versions.node.split('.').map(Number)
  if (major * 1e6 + minor * 1e3 + patch < 20_019_004) giveUp(`Brimola needs Node.js 20.19.4 or later; this is ${process.versions.node}.`)
  const lock = createHash('sha256')
    .update(readFileSync(join(root, 'package-lock.json')))
    .digest('hex')
  const mark = join(root, 'node_modules', '.installed-lock')
  if (existsSync(mark) && readFileSync(mark, 'utf8') === lock) return
  const done = await step('installing packages (a minute, the first time)', () => run('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error']))
  if (!done) giveUp('The packages could not be installed. Is the npm registry within reach?')
  writeFileSync(mark, lock)
}

/** The browser of the journeys: a setting, what is on the PATH, or Debian's package. */
export async function chromium() {
  const named = process.env.CHROMIUM
  if (named) return existsSync(named) ? named : giveUp(`CHROMIUM names ${named}, which does not exist.`)
  const find = async () => {
    for (const name of ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']) {
      const found = await run('sh', ['-c', `command -v ${name}`])
      if (found.code === 0) return found.output.trim()
    }
    return null
  }
  const there = await find()
  if (there) return there
  if (process.getuid?.() === 0 && (await run('sh', ['-c', 'command -v apt-get'])).code === 0) {
    const quiet = {env: {...process.env, DEBIAN_FRONTEND: 'noninteractive'}}
    await step('installing Chromium', async () => {
      await run('apt-get', ['update', '-qq'], quiet)
      return run('apt-get', ['install', '-y', '-qq', '--no-install-recommends', 'chromium'], quiet)
    })
  }
  return (await find()) ?? giveUp('The journeys need a browser: install Chromium (Debian: apt-get install chromium) or name one in the setting CHROMIUM.')
}

/** Whether nobody listens on this port of the machine. */
export function portIsFree(port) {
  const free = host =>
    new Promise(resolve => {
      const probe = createServer()
      probe.once('error', failure => resolve(failure.code !== 'EADDRINUSE'))
      probe.listen(port, host, () => probe.close(() => resolve(true)))
    })
  return free('127.0.0.1').then(first => first && free('::1'))
}

export const bin = name => join(root, 'node_modules', '.bin', name)
export const folder = name => {
  const path = join(buildFolder, name)
  mkdirSync(path, {recursive: true})
  return path
}
