/*
 * Records requests in test mode, in a bounded in-memory list that tests can read and clear. An
 * arrival is stripped of secret headers, parameters and fields before it is stored, and gets a
 * running number. The stored object itself is returned, so what the caller sets on it later shows
 * up in the list.
 */
import type {IncomingHttpHeaders} from 'node:http'
import type {Call} from './http.ts'
import {Recent} from './recent.ts'
import {settings} from './settings.ts'

// A log of all requests, for tests. Tokens, passwords, codes and credentials are removed.

type Arrival = {method: string; path: string; headers: IncomingHttpHeaders; operation?: string; variables?: unknown}
type LoggedRequest = Arrival & {number: number; time: string; status: number | null; duration: number | null}

/**
 * Matches whole names in lower case, the form in which Node delivers incoming headers. For
 * example, x-api-key is dropped.
 */
const SECRET_HEADER = /^(authorization|cookie|sec-websocket-protocol|.*(token|api-key))$/
const SECRET_FIELD = /password|secret|answer|^code$|token$/i
/**
 * An exception to SECRET_FIELD, whose token$ would otherwise remove the paging field nextToken as
 * well.
 */
const PAGE_TOKEN = /^nextToken/

const entries = new Recent<LoggedRequest>(20_000, 64_000_000)
let count = 0

/** Removes fields with secret names at any depth. */
function withoutSecrets(value: unknown): unknown {
  // Arrays are handled first, because Object.fromEntries below would turn them into plain objects.
  if (Array.isArray(value)) return value.map(withoutSecrets)
  if (typeof value !== 'object' || value === null) return value
  const harmless = Object.entries(value).filter(([name]) => PAGE_TOKEN.test(name) || !SECRET_FIELD.test(name))
  return Object.fromEntries(harmless.map(([name, entry]) => [name, withoutSecrets(entry)]))
}

function withoutSecretParameters(path: string): string {
  // The name stays and the value goes: ?code=123&limit=5 becomes ?code=...&limit=5.
  return path.replace(/([?&][^=&]*(?:code|token|key|password)[^=&]*=)[^&]*/gi, '$1...')
}

/** Returns the entry, whose status and duration the server sets after the response. */
export function logRequest({method, path, headers, operation, variables}: Arrival): LoggedRequest | undefined {
  if (!settings.test) return undefined
  const entry: LoggedRequest = {
    number: ++count,
    time: new Date().toISOString(),
    method,
    path: withoutSecretParameters(path),
    headers: Object.fromEntries(Object.entries(headers).filter(([name]) => !SECRET_HEADER.test(name))),
    operation,
    variables: withoutSecrets(variables),
    status: null,
    duration: null,
  }
  entries.add(entry)
  return entry
}

/**
 * Clearing doesn't reset the count, so a number remembered before clearRequests still separates
 * old requests from new ones.
 */
export const requestsAfter = (number: number) => entries.list().filter(entry => entry.number > number)
export const clearRequests = () => entries.clear()

/**
 * An explicit name wins over the first named operation in the query text. An anonymous query gives
 * undefined.
 */
export const operationName = ({query, operationName: name}: {query?: unknown; operationName?: unknown}) =>
  typeof name === 'string' && name ? name : /\b(?:query|mutation|subscription)\s+(\w+)/.exec(typeof query === 'string' ? query : '')?.[1]

/** The operation and the variables of requests that have them in the body. */
export async function operationOf(call: Call): Promise<{operation?: string; variables?: unknown}> {
  const service = call.method === 'POST' && /^\/(graphql$|userpool$|identitypool$|links$|search\/)/.exec(call.url.pathname)?.[1]
  if (!service) return {}
  const body = await call.json<Record<string, unknown> | null>()
  if (service === 'links' || service === 'search/') return {variables: body}
  if (service === 'graphql') return {operation: operationName(body ?? {}), variables: body?.variables}
  return {operation: `${service}.${String(call.headers['x-amz-target']).split('.')[1]}`, variables: body}
}
