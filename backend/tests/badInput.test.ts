/*
 * Sends malformed HTTP requests, WebSocket handshakes and raw socket lines to a running backend,
 * and checks that it still answers afterwards. Both tests share one `Backend` and the ID token of
 * one signed-in user, which `beforeAll` must set before a request is sent. The table test expects
 * an exact status for single requests. The last test derives its messages from valid ones with
 * `corrupt` and looks only at survival and at the output that the backend has collected. A 204
 * from `/ping` is the sign of life in both.
 */
import {once} from 'node:events'
import {request} from 'node:http'
import {connect} from 'node:net'
import {afterAll, beforeAll, expect, it} from 'vitest'
import {WebSocket} from 'ws'
import {Backend} from './support.ts'

const backend = new Backend()
/**
 * Still empty while the table below is built, because `beforeAll` runs later. The header is
 * therefore added in the test body and not in the rows.
 */
let authorization = ''
beforeAll(async () => {
  await backend.start()
  authorization = (await backend.signIn('free@example.com')).IdToken
})
afterAll(() => backend.end())

type RawRequest = {method?: string; path: string; headers?: Record<string, string>; body?: string}

/** Sends the path unchanged, while `fetch` would normalize it. */
const send = ({body, ...options}: RawRequest) =>
  new Promise<number | undefined>((resolve, reject) => {
    const {hostname, port} = new URL(backend.address)
    // Only an `undefined` body means GET; an empty string would still be sent as POST. The options
    // are spread last, so a `method` given by the caller wins over the derived one.
    const sent = request({hostname, port, method: body === undefined ? 'GET' : 'POST', ...options}, response => {
      // The body is irrelevant here but has to be consumed, or the response would never end and
      // would hold on to its connection.
      response.resume()
      resolve(response.statusCode)
    })
    // Once the status has arrived the promise is settled, so a later error, such as a reset while
    // a huge body is still being written, no longer fails the test. Without any response the error
    // rejects it.
    sent.on('error', reject)
    sent.end(body)
  })

/**
 * One repetition opens three braces and closes three. Episodes lead back to their show, so the
 * records multiply at each of the four levels: with 250 episodes in a show, 250 to the fourth
 * power is about 3.9 billion.
 */
const nested = `{getSeries(id: "1009") ${'{episodes {items {series '.repeat(4)} {id} ${'}}}'.repeat(4)}}`
const outside = encodeURIComponent('http://example.com/secret.png')

it.each<[string, number, RawRequest]>([
  ['a malformed body', 400, {path: '/graphql', body: '{"query":'}],
  ['a body that is not an object', 400, {path: '/graphql', body: 'null'}],
  ['a huge body', 413, {path: '/graphql', body: `{"query": "${'x'.repeat(5_000_000)}"}`}],
  ['a few nested lists that request a billion records', 200, {path: '/graphql', body: JSON.stringify({query: nested})}],
  ['a pool operation that does not exist', 400, {path: '/userpool', headers: {'x-amz-target': 'AWSCognitoIdentityProviderService.constructor'}, body: '{}'}],
  [
    'a user pool request with values of the wrong type',
    400,
    {path: '/userpool', headers: {'x-amz-target': 'AWSCognitoIdentityProviderService.SignUp'}, body: '{"Username": 1, "Password": {}}'},
  ],
  ['an unknown path', 404, {path: '/nothing/here'}],
  ['a path with ".."', 404, {path: '/media/free/../../../etc/passwd'}],
  ['a picture named like an inherited property', 404, {path: '/art/constructor/1/300.png'}],
  ['a path with encoded ".."', 404, {path: '/media/video/..%2f..%2f..%2fpackage.json/low.mp4'}],
  ['a path that cannot be decoded', 400, {path: '/art/series/%E0%A4%A/300.png'}],
  ['a range beyond the end', 416, {path: '/media/free/1001001.mp3', headers: {range: 'bytes=999999999-'}}],
  ['a picture from another server', 400, {path: '/local/image/fetch/w_300,h_300/http://example.com/secret.png'}],
  ['an encoded URL of another server', 400, {path: `/local/image/fetch/w_300,h_300/${outside}`}],
  ['an unknown time zone', 401, {path: '/rest/saveCustomerTimezone', body: '{"timezone": "Atlantis"}'}],
  ['an unknown collection', 404, {path: '/rest/dynamicContentCollection/nothing'}],
  ['a search with malformed JSON', 400, {path: '/search/1/indexes/*/queries?x-algolia-application-id=local&x-algolia-api-key=local-search-key', body: '[1'}],
])('responds to %s with %i and keeps running', async (_, status, sent) => {
  // The headers are merged separately, because spreading `sent` alone would lose `authorization`
  // in rows that bring headers of their own.
  expect(await send({...sent, headers: {authorization, ...sent.headers}})).toBe(status)
  // A crash that follows the response would not show in the status above, only in this second
  // request.
  expect(await send({path: '/ping'})).toBe(204)
})

/**
 * `{toString: 5, valueOf: 5}` throws a TypeError as soon as code converts it to a string or
 * number, since neither property can be called. The lone surrogate survives `JSON.stringify` as an
 * escape, so it reaches the server inside valid JSON.
 */
const WRONG: unknown[] = [null, 5, true, '', 'x', [], [null], {}, {toString: 5, valueOf: 5}, '\u0000\ud800', 'x'.repeat(20_000)]

/** Returns variants of a message: each value replaced by invalid ones, and the JSON truncated. */
function corrupt(message: unknown): string[] {
  const text = JSON.stringify(message)
  const variants = WRONG.map(wrong => JSON.stringify(wrong))
  // Walks the message depth first. `wrap` rebuilds everything around the value being changed, so a
  // variant differs from the valid message in one place only. Strings and numbers end the descent.
  const visit = (value: unknown, wrap: (changed: unknown) => unknown) => {
    if (typeof value !== 'object' || value === null) return
    for (const [key, inner] of Object.entries(value)) {
      // Builds copies, as assigning would leave earlier damage in the message for later variants.
      // `Object.entries` gives array indexes as strings, hence `Number`. In `{a: [1, 2]}`,
      // replacing the 2 by null gives `{a: [1, null]}`.
      const replace = (changed: unknown) => wrap(Array.isArray(value) ? value.with(Number(key), changed) : {...value, [key]: changed})
      variants.push(...WRONG.map(wrong => JSON.stringify(replace(wrong))))
      visit(inner, replace)
    }
  }
  visit(message, changed => changed)
  // For `{"a":1}`, with 7 characters, these are `{"a` and `{"a":1}}`; neither can be parsed.
  return [...variants, text.slice(0, text.length / 2), `${text}}`]
}

it('survives a thousand malformed messages without an internal error', async () => {
  const {hostname, port} = new URL(backend.address)
  const variables = {input: {items: [{id: '1', episodeID: '1', percentageCompleted: 1}]}}
  const query = 'mutation Save($input: SetListeningHistoriesInput!) {setListeningHistories(input: $input) {nextToken}}'
  const posts: [path: string, message: object][] = [
    ['/graphql', {query, operationName: 'Save', variables}],
    ['/userpool', {AuthFlow: 'USER_PASSWORD_AUTH', AuthParameters: {USERNAME: 'nobody', PASSWORD: 'x'}}],
    [
      '/search/1/indexes/*/queries?x-algolia-application-id=local&x-algolia-api-key=local-search-key',
      {requests: [{indexName: 'production_contents', query: 'a', params: {page: 1}}]},
    ],
    ['/collect', {records: [{service: 'marketing', kind: 'dismissal', name: 'a', user: 'u', device: 'd'}]}],
    ['/consent/device', {C0002: 1}],
    ['/links', {feature: 'share', channel: 'app', data: {a: 1}}],
    ['/login/google?client_id=google-web-local', {email: 'a'}],
  ]
  const headers = {authorization, 'x-amz-target': 'AWSCognitoIdentityProviderService.InitiateAuth', origin: backend.address}
  const calls = posts.flatMap(([path, message]) => corrupt(message).map(body => ({path, body, headers})))
  // Written to a bare socket, because `request` would always form a request line of its own.
  const lines = [
    'GET',
    'GET /ping',
    'GET /ping HTTP/9.9',
    'POST /graphql HTTP/1.1\r\nContent-Length: -1',
    'GET //%%/ HTTP/1.1\r\nHost: x',
    '\u0000'.repeat(99),
    'GET / HTTP/1.1\r\nHost: x\r\nUpgrade: websocket\r\nConnection: Upgrade',
  ]
  // `data` is JSON inside a string, so `corrupt` replaces it as a whole and does not descend into
  // the query.
  const message = {id: 'a', type: 'start', payload: {data: JSON.stringify({query, variables}), extensions: {authorization: {Authorization: authorization}}}}
  const handshakes = corrupt({Authorization: authorization, host: 'localhost'})
  const openSocket = (handshake: string) => {
    // The handshake travels as the name of a subprotocol, where braces and quotes are not allowed;
    // base64url yields only permitted characters.
    const protocols = ['graphql-ws', `header-${Buffer.from(handshake).toString('base64url')}`]
    const socket = new WebSocket(`ws://${hostname}:${port}/graphql/realtime`, protocols)
    socket.on('error', () => {}) // the server may reject it
    socket.on('open', () => {
      for (const text of ['{"type": "connection_init"}', ...corrupt(message)]) socket.send(text)
      socket.close()
    })
    // `close` also follows a rejected handshake, so such a socket settles the promise too and
    // `Promise.all` does not wait forever.
    return new Promise(resolve => socket.on('close', resolve))
  }
  const sendRaw = async (line: string) => {
    const socket = connect(Number(port), hostname).on('error', () => {})
    socket.end(`${line}\r\n\r\n`)
    // `resume` discards what the server answers; with unread data the socket would not reach its
    // `close` event.
    await once(socket.resume(), 'close')
  }
  for (const call of calls) await send(call)
  await Promise.all([...lines.map(sendRaw), ...handshakes.map(openSocket)])
  // Guards against passing with too few variants. `corrupt` makes 35 handshakes from two values
  // (11 + 2 × 11 + 2) and 90 messages from seven (11 + 7 × 11 + 2), so the product alone is 3150.
  // These messages are sent only where the socket opens.
  expect(calls.length + handshakes.length * corrupt(message).length).toBeGreaterThan(1000)
  expect(await send({path: '/ping'})).toBe(204)
  expect(backend.output).not.toContain('Error')
})
