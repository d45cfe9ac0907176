import {oncePromise} from '#/platform/async/oncePromise'
import {keyValue} from '../keyValue/keyValue'
import {isLogInPage} from '../network/logInPage'
import {randomId} from '../randomId'

const DEVICE_KEY = 'services.device'
const ANSWER_WITHIN_MS = 10_000

/** Where the services are, and who speaks to them. Without an address nothing is sent. */
export const connection = {address: '', user: null as string | null}

async function readDevice() {
  const known = await keyValue.read(DEVICE_KEY)
  if (known) return known
  const made = randomId()
  await keyValue.write(DEVICE_KEY, made).catch(() => undefined) // a full disk: the next start makes another one
  return made
}

export const device = oncePromise(readDevice)

/** Null when nobody answered. */
export async function request(path: string, body?: object): Promise<Response | null> {
  if (!connection.address) return null
  const ended = new AbortController()
  const timer = setTimeout(() => ended.abort(), ANSWER_WITHIN_MS)
  const post = body && {method: 'POST', headers: {'Content-Type': 'application/json'}, body: JSON.stringify(body)}
  try {
    const response = await fetch(connection.address + path, {...post, signal: ended.signal})
    return isLogInPage(response) ? null : response
  } catch {
    return null // no network, or too slow
  } finally {
    clearTimeout(timer)
  }
}

export async function ask<T>(path: string, body?: object): Promise<T | null> {
  const response = await request(path, body)
  return response?.ok && response.status !== 204 ? response.json().catch(() => null) : null
}
