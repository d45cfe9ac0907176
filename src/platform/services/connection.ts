import {oncePromise} from '#/platform/async/oncePromise'
import {keyValue} from '../keyValue/keyValue'
import {isLogInPage} from '../network/logInPage'
import {randomId} from '../randomId'
import {timer} from '../timer/timer'

const DEVICE_KEY = 'services.device'
const TIMEOUT_MS = 10_000

/** The URL of the services and the current user. Without a URL nothing is sent. */
export const connection = {address: '', user: null as string | null}

async function readDevice() {
  const known = await keyValue.read(DEVICE_KEY)
  if (known) return known
  const created = randomId()
  await keyValue.write(DEVICE_KEY, created).catch(() => undefined) // on a full disk the next start creates another id
  return created
}

export const device = oncePromise(readDevice)

/** Returns null without a URL, on a network error and on a timeout. */
export async function request(path: string, body?: object): Promise<Response | null> {
  if (!connection.address) return null
  const controller = new AbortController()
  const timeout = timer.setTimeout(() => controller.abort(), TIMEOUT_MS)
  const post = body && {method: 'POST', headers: {'Content-Type': 'application/json'}, body: JSON.stringify(body)}
  try {
    const response = await fetch(connection.address + path, {...post, signal: controller.signal})
    return isLogInPage(response) ? null : response
  } catch {
    return null // no network, or too slow
  } finally {
    timer.clearTimeout(timeout)
  }
}

export async function fetchJson<T>(path: string, body?: object): Promise<T | null> {
  const response = await request(path, body)
  return response?.ok && response.status !== 204 ? response.json().catch(() => null) : null
}
