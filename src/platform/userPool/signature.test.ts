import {Sha256} from '@smithy/core/checksum'
import {SignatureV4} from '@smithy/signature-v4'
import {afterEach, expect, test, vi} from 'vitest'
import {noteServerTime, steadyNow} from '../clock/clock'
import {signedHeaders} from './signature'

afterEach(() => vi.useRealTimers())

test('a guest request has the signature that the vendor’s own library creates, and the server’s date', async () => {
  vi.useFakeTimers({now: new Date('2027-01-02T08:04:05Z'), toFake: ['Date']})
  noteServerTime(Date.parse('2027-01-02T03:04:05Z'), steadyNow())
  const credentials = {accessKeyId: 'ASIAGUEST', secretAccessKey: 'not-a-secret', sessionToken: 'token/+='}
  const scope = {region: 'us-west-2', service: 'appsync'}
  const body = '{"query":"héllo"}'
  const headers = await signedHeaders('https://abc.appsync-api.us-west-2.amazonaws.com/graphql', body, {...credentials, ...scope})
  expect(headers['x-amz-date']).toMatch(/^20270102T03040\dZ$/)

  const hostname = 'abc.appsync-api.us-west-2.amazonaws.com'
  const request = {method: 'POST', protocol: 'https:', hostname, path: '/graphql', headers: {host: hostname, 'content-type': 'application/json'}, body}
  const signer = new SignatureV4({...scope, credentials, sha256: Sha256, applyChecksum: false})
  const signingDate = new Date(headers['x-amz-date'].replace(/^(....)(..)(.....)(..)/, '$1-$2-$3:$4:'))
  expect({host: hostname, ...headers}).toEqual((await signer.sign(request, {signingDate})).headers)
})
