/*
 * Lets tests put the server into a known state, inject faults, read logged requests and get
 * provider tokens. The service looks up a handler by method and path in one table, merged from the
 * routes here and those of the other control modules, and sends its result as JSON. It returns
 * false for a request that isTest rejects or that matches no route.
 */
import {seed} from '../seed/users.ts'
import {type Provider, signProviderToken, subjectOf} from './access.ts'
import {catalogue} from './catalogue.ts'
import {changeCatalogue} from './catalogueChanges.ts'
import {clockControls} from './clock.ts'
import {documentControls} from './documents.ts'
import {addFault, clearFaults, type Fault} from './faults.ts'
import {type Call, type Controls, type Service, sendJson} from './http.ts'
import {clearAllAttempts} from './passwordThrottle.ts'
import {poolControls} from './pool.ts'
import {clearRequests, requestsAfter} from './requestLog.ts'
import {serviceControls} from './services.ts'
import {settings} from './settings.ts'
import {store} from './store.ts'
import {userControls} from './userControls.ts'
import {seedUsers} from './users.ts'

// The API with which tests read and change the server's state at run time.

type ProviderTokenRequest = {provider: Provider; email: string; name?: string; kind?: 'good' | 'expired' | 'broken' | 'otherAudience'}

/**
 * The broken kind keeps everything up to the last dot and replaces only the signature, so the
 * claims still read as good ones.
 */
function providerToken({provider, email, name = 'Test Listener', kind = 'good'}: ProviderTokenRequest): string {
  const account = {email, name, sub: subjectOf(provider, email)}
  if (kind === 'expired') return signProviderToken(provider, account, {}, -60)
  if (kind === 'otherAudience') return signProviderToken(provider, account, {aud: 'somebody-else'})
  const token = signProviderToken(provider, account)
  return kind === 'broken' ? token.replace(/\.[^.]+$/, `.${'A'.repeat(342)}`) : token
}

/**
 * The catalogue is reset before seeding, because historyChange looks up episodes in it. The store
 * is cleared first too: seedUsers writes the full seed data only when no account is left.
 */
async function reset(): Promise<void> {
  catalogue.reset()
  clearFaults()
  clearRequests()
  clearAllAttempts()
  clockControls.reset()
  documentControls.reset()
  poolControls.reset()
  serviceControls.reset()
  store.clear(['signingKey', 'session']) // tokens in hand stay valid
  await seedUsers(seed)
}

const ownRoutes: Controls['routes'] = {
  'POST /test/reset': reset,
  'POST /test/faults': async call => addFault(await call.json<Fault>()),
  'DELETE /test/faults': clearFaults,
  'GET /test/requests': call => requestsAfter(Number(call.url.searchParams.get('after') ?? 0)),
  'POST /test/catalogue': async call => changeCatalogue(await call.json()),
  'POST /test/provider-token': async call => ({token: providerToken(await call.json())}),
}
const routes = Object.entries<Controls['routes'][string]>({
  ...ownRoutes,
  ...userControls,
  ...clockControls.routes,
  ...documentControls.routes,
  ...poolControls.routes,
  ...serviceControls.routes,
})

/** Rejects requests from browsers: a malicious page could send them, even though CORS hides the response from it. */
function isTest({request, headers}: Call): boolean {
  const local = /^(127\.|::1$|::ffff:127\.)/.test(request.socket.remoteAddress ?? '') && /^(localhost|127\.[\d.]+|\[::1\])(:\d+)?$/.test(headers.host ?? '')
  return settings.test && local && !headers.origin && !headers['sec-fetch-site']
}

export const testControls: Service = async call => {
  const target = `${call.method} ${call.url.pathname}`
  const route = isTest(call) && routes.find(([pattern]) => (pattern.endsWith('/') ? target.startsWith(pattern) : target === pattern))
  if (!route) return false
  const [pattern, handler] = route
  sendJson(call, 200, (await handler(call, target.slice(pattern.length))) ?? {})
  return true
}
