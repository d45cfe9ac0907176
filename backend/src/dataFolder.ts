import {existsSync, mkdirSync, readFileSync, writeFileSync} from 'node:fs'
import {join} from 'node:path'

// Only one process may use a database: a second one would delete the first one's lock file (see store.ts).

export class FolderInUse extends Error {}

/** Creates the folder, readable by its owner only, and records that the process on `port` uses it. */
export async function claimFolder(folder: string, port: number): Promise<void> {
  process.umask(0o077)
  mkdirSync(folder, {recursive: true})
  const file = join(folder, 'running')
  const [pid = 0, otherPort = 0] = existsSync(file) ? readFileSync(file, 'utf8').split(' ').map(Number) : []
  if (otherPort !== port && isAlive(pid) && (await respondsToPing(otherPort))) {
    throw new FolderInUse(`${folder} is in use by the back end on port ${otherPort}. Choose another folder with DATA_DIR.`)
  }
  writeFileSync(file, `${process.pid} ${port}`)
}

function isAlive(pid: number): boolean {
  try {
    return pid > 0 && process.kill(pid, 0)
  } catch {
    return false // no such process
  }
}

async function respondsToPing(port: number): Promise<boolean> {
  try {
    return (await fetch(`http://localhost:${port}/ping`, {signal: AbortSignal.timeout(500)})).status === 204
  } catch {
    return false // no server on that port any more
  }
}
