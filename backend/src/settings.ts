import {existsSync, mkdtempSync} from 'node:fs'
import {tmpdir} from 'node:os'
import {join} from 'node:path'
import {fileURLToPath} from 'node:url'

const root = new URL('../../', import.meta.url)
const environmentFile = fileURLToPath(new URL('.env', root))
if (existsSync(environmentFile)) process.loadEnvFile(environmentFile)

const {env} = process
const host = env.HOST || '127.0.0.1'
const forJourneys = process.argv.includes('--for-journeys')
const reachableFromOutside = !/^(localhost|127\.[\d.]+|::1)$/.test(host)

export const settings = {
  port: Number(env.PORT || 4000),
  host,
  /** The base URL of this server in all records and links. Tests may map it to another port. */
  publicUrl: trimSlash(env.PUBLIC_URL || env.EXPO_PUBLIC_SERVICES_URL || 'http://localhost:4000'),
  appUrl: trimSlash(env.APP_URL || 'http://localhost:8081'),
  dataDir: forJourneys ? mkdtempSync(join(tmpdir(), 'brimola-')) : env.DATA_DIR || fileURLToPath(new URL('backend/data', root)),
  /** For the end-to-end tests: deletes its data on exit, has short episodes, and one row of the home page that fails to load. */
  forJourneys,
  /** There is no default when other machines can reach the server. It then refuses to start without one. */
  seedPassword: env.SEED_PASSWORD || (reachableFromOutside ? '' : 'Listen-1234'),
  seedNow: env.SEED_NOW ? new Date(env.SEED_NOW) : lastMorning(),
  test: process.argv.includes('--test'),
  /** The application's `EXPO_PUBLIC_` variables, without the prefix. */
  build: Object.fromEntries(
    Object.entries(env)
      .filter(([name]) => name.startsWith('EXPO_PUBLIC_'))
      .map(([name, value]) => [name.slice('EXPO_PUBLIC_'.length), value ?? '']),
  ) as Record<string, string>,
}

function trimSlash(address: string): string {
  return address.replace(/\/+$/, '')
}

/** The last 08:00 UTC in the past, so that no episode is dated in the future. */
function lastMorning(): Date {
  const morning = new Date()
  if (morning.getUTCHours() < 8) morning.setUTCDate(morning.getUTCDate() - 1)
  morning.setUTCHours(8, 0, 0, 0)
  return morning
}
