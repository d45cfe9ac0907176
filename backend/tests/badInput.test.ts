import {request} from 'node:http'
import {afterAll, beforeAll, expect, it} from 'vitest'
import {Backend} from './support.ts'

const backend = new Backend()
let authorization = ''
beforeAll(async () => {
  await backend.start()
  authorization = (await backend.signIn('free@example.com')).IdToken
})
afterAll(() => backend.end())

type Sent = {method?: string; path: string; headers?: Record<string, string>; body?: string}

/** As it stands: `fetch` would tidy the path. */
const send = ({body, ...options}: Sent) =>
  new Promise<number | undefined>((resolve, reject) => {
    const {hostname, port} = new URL(backend.address)
    const sent = request({hostname, port, method: body === undefined ? 'GET' : 'POST', ...options}, answer => {
      answer.resume()
      resolve(answer.statusCode)
    })
    sent.on('error', reject)
    sent.end(body)
  })

const outside = encodeURIComponent('http://example.com/secret.png')

it.each<[string, number, Sent]>([
  ['a malformed body', 400, {path: '/graphql', body: '{"query":'}],
  ['a body that is no record', 400, {path: '/graphql', body: 'null'}],
  ['a huge body', 413, {path: '/graphql', body: `{"query": "${'x'.repeat(5_000_000)}"}`}],
  ['a pool operation that does not exist', 400, {path: '/userpool', headers: {'x-amz-target': 'AWSCognitoIdentityProviderService.constructor'}, body: '{}'}],
  [
    'a pool call with values of the wrong kind',
    400,
    {path: '/userpool', headers: {'x-amz-target': 'AWSCognitoIdentityProviderService.SignUp'}, body: '{"Username": 1, "Password": {}}'},
  ],
  ['an unknown path', 404, {path: '/nothing/here'}],
  ['a path that climbs', 404, {path: '/media/free/../../../etc/passwd'}],
  ['a picture with a name from the programming language', 404, {path: '/art/constructor/1/300.png'}],
  ['an encoded path that climbs', 404, {path: '/media/video/..%2f..%2f..%2fpackage.json/low.mp4'}],
  ['a path that cannot be decoded', 400, {path: '/art/series/%E0%A4%A/300.png'}],
  ['a range beyond the end', 416, {path: '/media/free/1001001.mp3', headers: {range: 'bytes=999999999-'}}],
  ['a picture of an outside address', 400, {path: '/local/image/fetch/w_300,h_300/http://example.com/secret.png'}],
  ['an encoded outside address', 400, {path: `/local/image/fetch/w_300,h_300/${outside}`}],
  ['an unknown time zone', 401, {path: '/rest/saveCustomerTimezone', body: '{"timezone": "Atlantis"}'}],
  ['an unknown collection', 404, {path: '/rest/dynamicContentCollection/nothing'}],
  ['a search that is no record', 400, {path: '/search/1/indexes/*/queries?x-algolia-application-id=local&x-algolia-api-key=local-search-key', body: '[1'}],
])('answers %s with %i and lives on', async (_, status, sent) => {
  expect(await send({...sent, headers: {authorization, ...sent.headers}})).toBe(status)
  expect(await send({path: '/ping'})).toBe(204)
})
