import {existsSync, mkdirSync, readFileSync, writeFileSync} from 'node:fs'
import {join} from 'node:path'

// Two programs must not write one database: the second would take the first one's lock away.

export class FolderInUse extends Error {}

/** Makes the folder, readable by its owner only, and marks it as this program's. `port` is the one this program has taken. */
export async function claimFolder(folder: string, port: number): Promise<void> {
  process.umask(0o077)
  mkdirSync(folder, {recursive: true})
  const file = join(folder, 'running')
  const [pid = 0, formerPort = 0] = existsSync(file) ? readFileSync(file, 'utf8').split(' ').map(Number) : []
  if (formerPort !== port && isAlive(pid) && (await answers(formerPort))) {
    throw new FolderInUse(`${folder} is in use by the back end on port ${formerPort}. Choose another folder with DATA_DIR.`)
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

async function answers(port: number): Promise<boolean> {
  try {
    return (await fetch(`http://localhost:${port}/ping`, {signal: AbortSignal.timeout(500)})).status === 204
  } catch {
    return false // nobody listens there any more
  }
}
