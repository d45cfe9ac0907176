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
  /** Start of every address inside the records: what the application believes, also where a test maps it to another port. */
  publicUrl: trimSlash(env.PUBLIC_URL || env.EXPO_PUBLIC_SERVICES_URL || 'http://localhost:4000'),
  appUrl: trimSlash(env.APP_URL || 'http://localhost:8081'),
  dataDir: forJourneys ? mkdtempSync(join(tmpdir(), 'brimola-')) : env.DATA_DIR || fileURLToPath(new URL('backend/data', root)),
  /** Its data goes when the program ends, its episodes are over soon, and a row of its home page can't be had. */
  forJourneys,
  /** Empty when the server is open to a network and nobody chose one: it then refuses to start. */
  seedPassword: env.SEED_PASSWORD || (reachableFromOutside ? '' : 'Listen-1234'),
  seedNow: env.SEED_NOW ? new Date(env.SEED_NOW) : lastMorning(),
  test: process.argv.includes('--test'),
  /** The application's build settings, without their prefix. */
  build: Object.fromEntries(
    Object.entries(env)
      .filter(([name]) => name.startsWith('EXPO_PUBLIC_'))
      .map(([name, value]) => [name.slice('EXPO_PUBLIC_'.length), value ?? '']),
  ) as Record<string, string>,
}

function trimSlash(address: string): string {
  return address.replace(/\/+$/, '')
}

/** The newest 08:00 UTC that has passed, so that no episode comes from the future. */
function lastMorning(): Date {
  const morning = new Date()
  if (morning.getUTCHours() < 8) morning.setUTCDate(morning.getUTCDate() - 1)
  morning.setUTCHours(8, 0, 0, 0)
  return morning
}
