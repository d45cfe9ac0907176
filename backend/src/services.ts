/*
 * Collects event records, serves content cards and feature flags, and keeps consent choices per
 * device. Records, open streams and test overrides live in memory, while dismissals and consent go
 * to the store. Clients read their current values by request and can hold a stream open; the test
 * controls change values and push them to the streams concerned. Cards and flags are worked out
 * per caller at the time of reading, so a push and a plain request give the same result.
 */
import {cards, type Flag, flags} from '../seed/marketing.ts'
import {assistant} from './assistant.ts'
import {type Call, type Controls, Refusal, type Service, sendJson} from './http.ts'
import {links} from './links.ts'
import {login} from './login.ts'
import {Recent} from './recent.ts'
import {store} from './store.ts'

// The services behind the analytics, marketing and consent SDKs: events, content cards, feature flags and consent choices.

type CollectorRecord = {service: string; kind: string; name: string; properties?: object; user: string | null; device?: string; time: number}
/**
 * Both are empty strings when the query parameters are absent.
 */
type Caller = {user: string; device: string}
type Choices = Record<string, number>

const HEARTBEAT = 25_000

/** Limited by size as well, because anyone can send records. */
const collected = new Recent<CollectorRecord>(20_000, 32_000_000)
/**
 * Keyed by response, because one device may have several streams open.
 */
const streams = new Map<Call['response'], Caller>()
/** Overrides that tests set, by user id. "" applies to all users. */
const overrides = {flags: new Map<string, Flag[]>(), cards: new Map<string, unknown[]>()}

const callerOf = ({url}: Call): Caller => ({user: url.searchParams.get('user') ?? '', device: url.searchParams.get('device') ?? ''})

async function collect(call: Call): Promise<void> {
  const {records} = (await call.json<{records?: CollectorRecord[]} | null>()) ?? {}
  // Refuses the whole batch before anything is stored. Only the service field is checked, so code
  // that uses other fields has to check them itself.
  if (!Array.isArray(records) || records.some(record => typeof record?.service !== 'string')) throw new Refusal(400, {message: 'There are no records.'})
  for (const record of records) {
    collected.add(record)
    if (record.service === 'marketing' && record.kind === 'dismissal') dismiss(record)
  }
  call.response.writeHead(204).end()
}

function dismiss({name, user, device}: CollectorRecord): void {
  // The user comes first, and the device stands in for a null or empty one. cardsFor builds its
  // key in the same way, "u1 card7" for example, and the two have to stay alike.
  const by = user || device
  if (typeof name === 'string' && typeof by === 'string') store.put('dismissal', `${by} ${name}`, name)
}

function flagsFor({user}: Caller): Flag[] {
  const changes = [...(overrides.flags.get('') ?? []), ...(overrides.flags.get(user) ?? [])]
  // A Map keeps the last value for each id, so changes for all users override the seed flags, and
  // those for one user override both.
  return [...new Map([...flags, ...changes].map(flag => [flag.id, flag])).values()]
}

function cardsFor({user, device}: Caller): unknown[] {
  // Unlike flags, cards aren't merged: a list for the user replaces the one for everybody, even if
  // it is empty.
  const offered = (overrides.cards.get(user) ?? overrides.cards.get('') ?? cards) as {id: string}[]
  return offered.filter(({id}) => !store.get('dismissal', `${user || device} ${id}`))
}

const choicesOf = (device: string) => store.get<Choices>('consent', device) ?? {}

async function choose(call: Call, device: string): Promise<void> {
  const choices = await call.json<Choices | null>()
  if (!choices || Object.values(choices).some(status => typeof status !== 'number')) throw new Refusal(400, {message: 'A choice is a number.'})
  // Merges, so services that aren't mentioned keep their status: {a: 1, b: 0} with {b: 1} becomes
  // {a: 1, b: 1}.
  store.put('consent', device, {...choicesOf(device), ...choices})
  sendJson(call, 200, choicesOf(device))
}

function openStream(call: Call): void {
  const {response} = call
  response.writeHead(200, {'content-type': 'text/event-stream', 'cache-control': 'no-store'})
  // Sends the headers at once. Lines that start with a colon are comments, which clients ignore,
  // so the heartbeat uses them too.
  response.write(': open\n\n')
  streams.set(response, callerOf(call))
  const heartbeat = setInterval(() => response.write(':\n\n'), HEARTBEAT)
  // Without this the timer would go on writing to a closed response, and push would still find it.
  response.on('close', () => {
    clearInterval(heartbeat)
    streams.delete(response)
  })
}

function push(event: 'cards' | 'flags' | 'consent', valueFor: (caller: Caller) => unknown, to: (caller: Caller) => boolean): void {
  // JSON.stringify puts no line breaks in its output, so one data line is enough. The blank line
  // ends the event.
  for (const [response, caller] of streams) if (to(caller)) response.write(`event: ${event}\ndata: ${JSON.stringify(valueFor(caller))}\n\n`)
}

const ownRoutes: Service = async call => {
  const {pathname} = call.url
  const route = `${call.method} ${pathname}`
  // Stays undefined for an id that is empty, longer than 80 characters or has other characters.
  // Such a path falls through to the next service.
  const device = /^\/consent\/([\w-]{1,80})$/.exec(pathname)?.[1]
  if (route === 'POST /collect') await collect(call)
  else if (route === 'GET /marketing') sendJson(call, 200, {cards: cardsFor(callerOf(call)), flags: flagsFor(callerOf(call))})
  else if (route === 'GET /changes') openStream(call)
  else if (device && call.method === 'GET') sendJson(call, 200, choicesOf(device))
  else if (device && call.method === 'POST') await choose(call, device)
  else return false
  return true
}

export const services: Service = async call => {
  for (const service of [ownRoutes, links, login, assistant]) if (await service(call)) return true
  return false
}

/**
 * A field that isn't in the query accepts any record, so a query without fields lists all of them.
 */
const matches = (record: CollectorRecord, wanted: URLSearchParams) =>
  (['service', 'kind', 'name', 'user'] as const).every(field => !wanted.has(field) || record[field] === wanted.get(field))

export const serviceControls: Controls = {
  // Consent and dismissals in the store remain, and open streams aren't told.
  reset() {
    collected.clear()
    overrides.flags.clear()
    overrides.cards.clear()
  },
  routes: {
    'GET /test/records': ({url}) => collected.list().filter(record => matches(record, url.searchParams)),
    'DELETE /test/records': () => collected.clear(),
    /** `{flags: [{id, enabled}], user?}`: changes only these flags. */
    'PUT /test/flags': async call => {
      const {flags: changes, user = ''} = await call.json<{flags: Flag[]; user?: string}>()
      // Replaces the earlier changes for the same user, rather than adding to them.
      overrides.flags.set(user, changes)
      push('flags', flagsFor, caller => !user || caller.user === user)
    },
    /** `{cards: [...], user?}`: replaces the whole list. */
    'PUT /test/cards': async call => {
      const {cards: changed, user = ''} = await call.json<{cards: unknown[]; user?: string}>()
      overrides.cards.set(user, changed)
      // Sent to everyone when no user is given, but a caller with a list of their own gets that
      // one again.
      push('cards', cardsFor, caller => !user || caller.user === user)
    },
    /** `{consent: {<service id>: status}, device?}`: for one device, or for all connected ones. */
    'PUT /test/consent': async call => {
      const {consent, device} = await call.json<{consent: Choices; device?: string}>()
      const devices = device ? [device] : [...new Set([...streams.values()].map(caller => caller.device))]
      // Replaces all choices of the device, whereas a POST from the client merges them.
      for (const one of devices) store.put('consent', one, consent)
      push(
        'consent',
        () => consent,
        caller => devices.includes(caller.device),
      )
    },
  },
}
