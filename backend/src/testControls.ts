import {seed} from '../seed/listeners.ts'
import type {SeedListener} from '../seed/types.ts'
import {type Provider, signProviderToken, subjectOf} from './access.ts'
import {releaseBrake} from './brake.ts'
import {catalogue} from './catalogue.ts'
import {changeCatalogue} from './catalogueChanges.ts'
import {documentControls} from './documents.ts'
import {addFault, clearFaults, type Fault} from './faults.ts'
import {countSubscriptions} from './graphql/realtime.ts'
import {type Call, type Controls, decoded, Refusal, type Service, sendJson} from './http.ts'
import {type Account, accountByEmail, changeAccount, changeCustomer, changeSetting, identitiesOf, OWN_KINDS, seedListeners} from './listeners.ts'
import {revokeSessions} from './pool.ts'
import {clearRequests, requestsAfter} from './requestLog.ts'
import {serviceControls} from './services.ts'
import {settings} from './settings.ts'
import {store} from './store.ts'

// What tests may look at and change while the program runs. No page in a browser gets here.

type ListenerChange = {
  entitlement?: 'free' | 'brimolaPlus'
  superfan?: boolean
  resetPassword?: boolean
  deletion?: Account['deletion']
  statistics?: SeedListener['statistics']
  tokenSeconds?: number
  revoke?: boolean
}
type ProviderTokenRequest = {provider: Provider; email: string; name?: string; kind?: 'good' | 'expired' | 'broken' | 'otherAudience'}

function listenerAt(path: string): Account {
  const account = accountByEmail(decoded(path))
  if (!account) throw new Refusal(404, {message: 'There is no such listener.'})
  return account
}

function describeListener({id, password, ...account}: Account) {
  const records = OWN_KINDS.slice(1).map(kind => [kind, store.list(kind, id)])
  return {...account, id, hasPassword: password !== null, ...Object.fromEntries(records), subscriptions: countSubscriptions(id)}
}

function changeListener({id}: Account, {entitlement, superfan, resetPassword, revoke, ...changes}: ListenerChange) {
  if (entitlement) changeCustomer(id, {entitlement})
  if (superfan !== undefined) changeSetting(id, {superfan})
  if (revoke) revokeSessions(id)
  // A deleted account leaves its address and its providers to others.
  if (changes.deletion === 'deleted') store.write(identitiesOf(id).map(identity => ({kind: 'identity', key: identity.id, value: undefined})))
  changeAccount(id, {...changes, ...(resetPassword !== undefined && {mustResetPassword: resetPassword})})
}

function providerToken({provider, email, name = 'Test Listener', kind = 'good'}: ProviderTokenRequest): string {
  const account = {email, name, sub: subjectOf(provider, email)}
  if (kind === 'expired') return signProviderToken(provider, account, {}, -60)
  if (kind === 'otherAudience') return signProviderToken(provider, account, {aud: 'somebody-else'})
  const token = signProviderToken(provider, account)
  return kind === 'broken' ? token.replace(/\.[^.]+$/, `.${'A'.repeat(342)}`) : token
}

async function reset(): Promise<void> {
  catalogue.reset()
  clearFaults()
  clearRequests()
  releaseBrake()
  documentControls.reset()
  serviceControls.reset()
  store.clear(['signingKey', 'session']) // tokens in hand stay valid
  await seedListeners(seed)
}

const ownRoutes: Controls['routes'] = {
  'POST /test/reset': reset,
  'GET /test/listeners/': (_, email) => describeListener(listenerAt(email)),
  'PATCH /test/listeners/': async (call, email) => changeListener(listenerAt(email), await call.json()),
  'POST /test/faults': async call => addFault(await call.json<Fault>()),
  'DELETE /test/faults': clearFaults,
  'GET /test/requests': call => requestsAfter(Number(call.url.searchParams.get('after') ?? 0)),
  'POST /test/catalogue': async call => changeCatalogue(await call.json()),
  'POST /test/provider-token': async call => ({token: providerToken(await call.json())}),
}
const routes = Object.entries<Controls['routes'][string]>({...ownRoutes, ...documentControls.routes, ...serviceControls.routes})

/** A page can send requests without reading the answer, so whatever comes from a browser is turned away. */
function isTest({request, headers}: Call): boolean {
  const local = /^(127\.|::1$|::ffff:127\.)/.test(request.socket.remoteAddress ?? '') && /^(localhost|127\.[\d.]+|\[::1\])(:\d+)?$/.test(headers.host ?? '')
  return settings.test && local && !headers.origin && !headers['sec-fetch-site']
}

export const testControls: Service = async call => {
  const target = `${call.method} ${call.url.pathname}`
  const route = isTest(call) && routes.find(([pattern]) => (pattern.endsWith('/') ? target.startsWith(pattern) : target === pattern))
  if (!route) return false
  const [pattern, answer] = route
  sendJson(call, 200, (await answer(call, target.slice(pattern.length))) ?? {})
  return true
}
