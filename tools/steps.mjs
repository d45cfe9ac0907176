// Shared by the commands of package.json. It can't import packages, because it also installs them.
import {spawn} from 'node:child_process'
import {createHash} from 'node:crypto'
import {existsSync, mkdirSync, readFileSync, symlinkSync, writeFileSync} from 'node:fs'
import {createServer} from 'node:net'
import {dirname, join} from 'node:path'
import {fileURLToPath} from 'node:url'

export const root = join(dirname(fileURLToPath(import.meta.url)), '..')
export const buildFolder = join(root, '.build')
const isInteractive = process.stdout.isTTY && !process.env.CI

/** Prints a message that says what to do, and exits. */
export function exitWithError(message) {
  console.error(`\n${message}`)
  process.exit(1)
}

/** Loads the build settings into the environment variables. */
export function loadSettings() {
  const file = join(root, '.env')
  if (!existsSync(file)) exitWithError('The build settings are missing: restore the file .env.')
  process.loadEnvFile(file)
}

const running = new Set()

/** Starts a process in its own process group, so that its children can be stopped too. */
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
      // It has already exited.
    }
  }
}
process.on('exit', stopAll)
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => process.exit(signal === 'SIGINT' ? 130 : 143))

/** Runs a command. Resolves to its exit code and output. */
export function run(command, args, options) {
  return new Promise(resolve => {
    const child = start(command, args, options)
    let output = ''
    for (const stream of [child.stdout, child.stderr]) stream?.on('data', text => (output += text))
    child.once('error', failure => resolve({code: 1, output: String(failure.message)}))
    child.once('close', code => resolve({code: code ?? 1, output}))
  })
}

/** Runs a step and prints one line with its name and duration. Prints its output only when it fails. */
export async function step(name, work) {
  const from = Date.now()
  const seconds = () => `${((Date.now() - from) / 1000).toFixed(1)} s`
  const progress = isInteractive && setInterval(() => process.stdout.write(`\r  … ${name}  ${seconds()} `), 200)
  const {code, output} = await work()
  clearInterval(progress)
  process.stdout.write(`${isInteractive ? '\r' : ''}  ${code ? '✗' : '✓'} ${name}  ${seconds()}    \n`)
  if (code) console.error(`\n${output.trim()}\n`)
  return code === 0
}

/** npm 10 deletes the link to the installed Node.js again, because the packages for other systems have the same. */
function linkNode() {
  const link = join(root, 'node_modules', '.bin', 'node')
  const {optionalDependencies} = JSON.parse(readFileSync(join(root, 'package.json'), 'utf8'))
  const name = Object.keys(optionalDependencies).find(one => existsSync(join(root, 'node_modules', one)))
  if (name && !existsSync(link)) symlinkSync(join('..', name, 'bin', 'node'), link)
}

/** Installs the packages if the lock file has changed since the last time. */
export async function install() {
  const [major, minor, patch] = process.versions.node.split('.').map(Number)
  if (major * 1e6 + minor * 1e3 + patch < 20_019_004) exitWithError(`Brimola needs Node.js 20.19.4 or later; this is ${process.versions.node}.`)
  const lock = createHash('sha256')
    .update(readFileSync(join(root, 'package-lock.json')))
    .digest('hex')
  const mark = join(root, 'node_modules', '.installed-lock')
  if (existsSync(mark) && readFileSync(mark, 'utf8') === lock) return
  const done = await step('installing packages (a minute, the first time)', async () => {
    const {code, output} = await run('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error'])
    // Without a connection npm may end early, with the code 0. It writes this file last.
    return {code: code || Number(!existsSync(join(root, 'node_modules', '.package-lock.json'))), output}
  })
  if (!done) exitWithError('The packages could not be installed. Can this machine reach the npm registry?')
  linkNode()
  writeFileSync(mark, lock)
}

/** Finds Chromium for the end-to-end tests: in the variable CHROMIUM or on the PATH. Otherwise installs Debian's package. */
export async function chromium() {
  const named = process.env.CHROMIUM
  if (named) return existsSync(named) ? named : exitWithError(`CHROMIUM names ${named}, which does not exist.`)
  const find = async () => {
    for (const name of ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']) {
      const found = await run('sh', ['-c', `command -v ${name}`])
      if (found.code === 0) return found.output.trim()
    }
    return null
  }
  const installed = await find()
  if (installed) return installed
  if (process.getuid?.() === 0 && (await run('sh', ['-c', 'command -v apt-get'])).code === 0) {
    const quiet = {env: {...process.env, DEBIAN_FRONTEND: 'noninteractive'}}
    await step('installing Chromium', async () => {
      await run('apt-get', ['update', '-qq'], quiet)
      return run('apt-get', ['install', '-y', '-qq', '--no-install-recommends', 'chromium'], quiet)
    })
  }
  return (
    (await find()) ?? exitWithError('The end-to-end tests need a browser: install Chromium (Debian: apt-get install chromium) or set CHROMIUM to its path.')
  )
}

/** Whether no process listens on this port. */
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
