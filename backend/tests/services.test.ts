/*
 * Covers the smaller HTTP services of the back end: collected events and dismissals, pushed flags,
 * short links, the provider's log-in and the voice assistant's callback. The tests share one
 * server but use their own records, users and links. Several first create something through one
 * route and then check it through another, such as a dismissal that is collected and then missing
 * from the marketing cards.
 */
import {afterAll, beforeAll, expect, test} from 'vitest'
import {Backend} from './support.ts'

const backend = new Backend()
beforeAll(() => backend.start())
afterAll(() => backend.end())

type Offer = {cards: {id: string}[]; flags: {id: string; enabled: boolean}[]}
/**
 * Without a body this is a GET request, with one a POST request. The caller names the type of the
 * response, which isn't checked at run time.
 */
const json = async <Data>(path: string, body?: unknown, init = {}) => (await (await backend.send(path, {body, ...init})).json()) as Data
const cardsOf = async (user: string) => (await json<Offer>(`/marketing?user=${user}&device=d`)).cards.map(card => card.id)

test('a dismissed card stays hidden for that user, even after a restart', async () => {
  const record = {service: 'marketing', kind: 'dismissal', name: 'take-it-with-you', user: 'ann', device: 'd', time: 1}
  expect((await backend.send('/collect', {body: {records: [record]}})).status).toBe(204)
  await backend.stop()
  await backend.start()
  // The user and the device are the same as in the record. The check for the other user shows that
  // the card still exists; without it, a card that was never offered would pass too.
  expect(await cardsOf('ann')).not.toContain('take-it-with-you')
  expect(await cardsOf('bob')).toContain('take-it-with-you')
})

test('the collected events can be read in order', async () => {
  const names = ['Home-Loading', 'Home-Loaded']
  await backend.send('/collect', {body: {records: names.map(name => ({service: 'analytics', kind: 'event', name, user: null, time: 1}))}})
  // A record of another service makes sure that the query below really filters by service.
  await backend.send('/collect', {body: {records: [{service: 'video', kind: 'event', name: 'start', user: null, time: 1}]}})
  expect((await json<{name: string}[]>('/test/records?service=analytics')).map(record => record.name)).toEqual(names)
  expect((await backend.send('/collect', {body: {records: 'none'}})).status).toBe(400)
})

test('a changed flag is pushed to the users it applies to', async () => {
  const stop = new AbortController()
  const stream = await backend.send('/changes?user=ann&device=d', {signal: stop.signal})
  const reader = (stream.body as ReadableStream<Uint8Array>).getReader()
  // Reads the next chunk of the stream as text, or an empty string once the stream has ended.
  const next = async () => Buffer.from((await reader.read()).value ?? []).toString()
  await next() // the stream is open
  // This change comes first and is for somebody else. If it were pushed to this stream, the next
  // chunk would contain it and the check of the enabled flags would fail.
  await backend.send('/test/flags', {method: 'PUT', body: {flags: [{id: 'autoplay-hero', enabled: true}], user: 'bob'}})
  await backend.send('/test/flags', {method: 'PUT', body: {flags: [{id: 'hero-update-v2', enabled: true}], user: 'ann'}})
  const [event, data] = (await next()).split('\n')
  // The stream is closed before the assertions, so a failing one doesn't leave it open.
  stop.abort()
  expect(event).toBe('event: flags')
  expect((JSON.parse(data?.slice('data: '.length) ?? '') as Offer['flags']).filter(flag => flag.enabled).map(flag => flag.id)).toEqual(['hero-update-v2'])
})

test('a short link redirects to the application and returns its data', async () => {
  const {url} = await json<{url: string}>('/links', {feature: 'share', channel: 'app', data: {$deeplink_path: '/series/1001'}})
  // The test server listens on a port chosen at each start, so only the path of the link is kept
  // and sent to the current address.
  const path = new URL(url).pathname
  const code = path.split('/').at(-1)
  expect((await json<{data: object}>(`/links/${code}`)).data).toMatchObject({$deeplink_path: '/series/1001'})
  // Following the redirect would lead to the application on port 8081, which this test doesn't
  // start. With "manual" the header can be read instead.
  const response = await backend.send(path, {redirect: 'manual'})
  expect(response.headers.get('location')).toBe(`http://localhost:8081/?link=${code}`)
})

test('a shared link opened on a computer shows a preview without injected markup or foreign URLs', async () => {
  // Each field tests a different rule: the title must be escaped, where &#60; stands for "<",
  // while the image from another host and the script URL must not appear at all.
  const shared = {$og_title: 'Kiln <script>', $og_image_url: 'http://example.com/x.png', $desktop_url: 'javascript:alert(1)'}
  const {url} = await json<{url: string}>('/links', {data: shared})
  const {pathname} = new URL(url)
  const page = await (await backend.send(pathname)).text()
  expect(page).toContain('Kiln &#60;script&#62;')
  expect(page).toContain(`href="http://localhost:8081/?link=${pathname.split('/').at(-1)}"`)
  expect(page).not.toMatch(/example\.com|javascript:/)
  // The same link opened on a phone redirects instead of showing the preview.
  expect((await backend.send(pathname, {headers: {'user-agent': 'Android'}, redirect: 'manual'})).status).toBe(302)
})

const LOGIN = '/login/google?client_id=google-web-local&nonce=n1'
// The origin is a function because this table is built when the file loads, before beforeAll has
// started the server and set the address.
test.each([
  ['the log-in page itself', LOGIN, () => backend.address, 200],
  ['another page', LOGIN, () => 'http://localhost:9999', 403],
  ['another client', '/login/google?client_id=somebody', () => backend.address, 400],
])('a provider token requested by %s returns the right status', async (_who, path, origin, status) => {
  const response = await backend.send(path, {body: {email: 'google@example.com'}, headers: {origin: origin()}})
  expect(response.status).toBe(status)
  // A refused request must not contain a token next to its error.
  expect('token' in ((await response.json()) as object)).toBe(status === 200)
})

test('the voice assistant gets its state back unchanged, and a code works only once', async () => {
  const {IdToken} = await backend.signIn('free@example.com')
  const page = await (await backend.send('/assistant')).text()
  const link = /\/l\/(\w+)/.exec(page)?.[1]
  const {data} = await json<{data: Record<string, string>}>(`/links/${link}`)
  // These values come from the link that the assistant page has just created, so the form repeats
  // what the assistant asked for.
  const form = new URLSearchParams({client_id: data.client_id ?? '', redirect_uri: data.redirect_uri ?? '', state: data.state ?? '', scope: data.scope ?? ''})
  const response = await fetch(`${backend.address}/rest/oauth2/auth`, {method: 'POST', headers: {authorization: `Bearer ${IdToken}`}, body: form})
  const {authCode} = (await response.json()) as {authCode: string}
  // URLSearchParams encodes the state once. It contains "&", "+" and "%20" as plain text, so
  // encoding it too rarely or decoding it twice would change it.
  const callback = `/assistant/callback?${new URLSearchParams({code: authCode, state: data.state ?? '', source: 'app'})}`
  const visit = async () => /id="genuine">(\w+)/.exec(await (await backend.send(callback)).text())?.[1]
  expect(await (await backend.send(`/assistant/callback?state=${encodeURIComponent(data.state ?? '')}`)).text()).toContain('kitchen&#38;speaker=1+1%20%')
  // The array evaluates its elements in order, so the second visit starts after the first has used
  // up the code.
  expect([await visit(), await visit()]).toEqual(['yes', 'no'])
})
