import {expect, test, vi} from 'vitest'
import {signedHeaders} from './signature'

test('a guest’s question carries the signature that the service computes for it', async () => {
  vi.useFakeTimers({now: new Date('2027-01-02T03:04:05.678Z'), toFake: ['Date']})
  const signer = {accessKeyId: 'ASIAGUEST', secretAccessKey: 'not-a-secret', sessionToken: 'token/+=', region: 'us-west-2', service: 'appsync'}
  const headers = await signedHeaders('https://abc.appsync-api.us-west-2.amazonaws.com/graphql', '{"query":"héllo"}', signer)
  vi.useRealTimers()
  // As the service's own kit signs it.
  expect(headers).toEqual({
    'content-type': 'application/json',
    'x-amz-date': '20270102T030405Z',
    'x-amz-security-token': 'token/+=',
    authorization:
      'AWS4-HMAC-SHA256 Credential=ASIAGUEST/20270102/us-west-2/appsync/aws4_request, ' +
      'SignedHeaders=content-type;host;x-amz-date;x-amz-security-token, ' +
      'Signature=ea17caf7f8067cda7f052f73597c9ac7fd7315fc242348dd19caa1cfa6fec3fa',
  })
})
